#pragma once

#include "profile/StackCountType.h"
#include "ui/framework/menus/MenuBaseScript.h"

class CanvasGroup;
class StackBubbleSpawner;

/// Stands beside a button that leads to a menu: a tab, a plate at the side of the home screen, a plus on a counter.
/// While that menu cannot be opened, the button is locked, shakes and says why. Otherwise it wears its badge.
class MenuButton : public MenuButtonObject {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;

    /// A locked menu shows no badge; the count is kept until it opens.
    void SetCount(int newCount);
    /// The badge shows "!" while there is nothing to count.
    void DrawAttention(bool draws);
    void SetChosen(bool isChosen);

private:
    void Refresh();
    void OnRefused();

    /// The badge shows the sum of these.
    std::vector<StackCountType> badgeCounts;
    /// The badge shows "!" in place of a number.
    bool onlyDrawsAttention = false;
    // Any of these may be left out.
    Ref<StackBubbleSpawner> badge;
    Ref<SceneObject> lockMark;
    Ref<CanvasGroup> dimmedWhileLocked;
    Ref<UITweenController> refusalTween;
    /// A tab shows the first while its menu is the current one, and otherwise the second.
    Ref<SceneObject> chosenLook;
    Ref<SceneObject> restingLook;

    std::vector<int> counts;
    int count = 0;
    bool drawsAttention = false;
};
