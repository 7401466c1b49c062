#pragma once

#include <utility>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class BattleCharInfoPopupController;
class UITweenController;

/// Shows one wrestler of a line-up over the screen before a match, points at his slot, and steps through the others.
/// Its caller makes it from "frontEnd_ssinfopopup", and it destroys itself when it is closed.
class BattleSuperstarInfoPopupController : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Places of the line-up may be empty. `positions` are those of its slots in the world. In a fight the popup is
    /// smaller, has no veil, slides in from its team's side and keeps the health up to date.
    void ShowList(std::vector<WrestlerPtr> wrestlers, std::vector<Vec3> positions, bool isOpponent, int startingIndex,
                  bool inBattle);
    void Show(WrestlerPtr wrestler, bool isOpponent) { ShowList({std::move(wrestler)}, {}, isOpponent, 0, false); }
    /// Returns null before the popup is shown.
    WrestlerPtr GetWrestler() const;

    void CycleToIndex(int newIndex);
    void OnClickNext() { Cycle(1); }
    void OnClickPrevious() { Cycle(-1); }
    void HideAndDestroy();

private:
    void Cycle(int step);
    void UpdateWrestlerInfo();

    Ref<RectTransform> Offset, PointerRoot;
    Ref<SceneObject> NextPrevButtonsRoot, FlatBackground;
    Ref<BattleCharInfoPopupController> CharInfoScript;
    Ref<UITweenController> ShowTweens, HideTweens;

    std::vector<WrestlerPtr> Wrestlers;
    std::vector<Vec3> WrestlerPositions;
    int cycleIndex = 0;
    bool isOpp = false;
    bool isInBattle = false;
    bool isClosing = false;
    /// The present and the full health as a fight showed them last.
    std::pair<int, int> shownHealth;
};
