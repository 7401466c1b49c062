#pragma once

#include "core/Singleton.h"
#include "ui/framework/overlays/UIToolTipController.h"

class Image;
class Label;
class UITweenController;

/// One reward of the loot counter: a trunk that fills as loot gems arrive, and is checked once it is earned.
class LootGemIcon : public Component {
public:
    void Describe(Fields& f) override;
    /// `progress` runs from 0 to 1.
    void Show(float progress);

private:
    Ref<Image> lootGemFill;
    Ref<SceneObject> check;
    Ref<UITweenController> checkTween;
};

/// Shows on a fight's HUD how many loot gems the player's side has destroyed, and the rewards that they earn.
/// `LootTiers` has the rules.
class LootGemCounter : public Singleton<LootGemCounter> {
public:
    void Describe(Fields& f) override;

    /// The label counts the gems that were destroyed, and the trunks those of them that have flown here.
    void Show(int lootGemCount, int displayedLootGemCount);
    /// The trunk to which a gem flies after so many have flown. It is empty once all rewards are earned.
    Ref<LootGemIcon> GetNextLootGemTarget(int lootGemCount) const;

private:
    void OnTapLoot();

    std::vector<Ref<LootGemIcon>> lootGemIcons;
    Ref<Label> counterLabel;
    /// It shines from the second reward on.
    Ref<SceneObject> countGlow;
    UIToolTipController::Config tooltipConfig;
};
