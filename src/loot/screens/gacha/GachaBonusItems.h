#pragma once

#include "engine/templates/TemplateRef.h"

class CanvasGroup;
class GachaEventData;
class Label;
class RectTransform;
struct GachaDetailInfo;

/// The bonus that comes on top of some pulls from a gacha event. Several items take turns in one place. A tap shows
/// them side by side for a moment.
class GachaBonusItems : public Component {
public:
    void Describe(Fields& f) override;

    /// Switches itself off for an event whose bonus is not on offer.
    void Populate(const GachaEventData& event, const GachaDetailInfo& info);

private:
    void Clear();
    void StartBonusCycle();
    Routine CycleBonus();
    void OnClickBonusButton();
    Routine ExpandBonusSequence(bool isExpanding);
    void SetOpacity(float alpha);
    /// At 0 the tiles lie on each other, and at 1 they stand side by side.
    void SpreadTiles(float spread);

    /// An item tile with a "groupAlpha", as wide as one place.
    TemplateRef<CanvasGroup> tileTemplate;
    /// It grows with the number of items that stand side by side.
    Ref<RectTransform> tray;
    /// It lies over the items while they take turns.
    Ref<SceneObject> bonusButton;
    Ref<Label> conditionText;
    /// The player's pulls towards the bonus.
    Ref<Label> progress;
    float autoHideTime = 3;

    std::vector<Ref<CanvasGroup>> tiles;
    int activeIndex = 0;
    bool isOpen = false;
    RoutineHandle cycle, expanding, autoHide;
};
