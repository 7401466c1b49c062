#pragma once

#include "battle/board/view/marks/BattleCounterIcon.h"

class BoardView;
class Label;
class LevelRun;
class WrestlerItem;

/// The wrestler's plate with the gauge of his power. Gems of its colour fly here and fill it. A tap fires a full
/// power, and explains one that is not.
class BattlePowerChargeMeter : public BattleCounterIcon {
public:
    void Describe(Fields& f) override;
    void OnLateFrame() override;

    /// The meter hides when the run has no power.
    void Setup(std::shared_ptr<LevelRun> newRun, const WrestlerItem* wrestler);

private:
    void OnTriggerAbility();
    void ExplainPower();
    void ShowCharge(int charge, int cost);
    void ShowAbilityTriggerButton(bool isShown);

    Ref<BoardView> view;
    Ref<Image> portrait;
    Ref<Image> abilityIconImage;
    Ref<Image> powerChargeSlider;
    Ref<Label> powerChargeCounter;
    Ref<SceneObject> abilityButtonRoot;
    Ref<SceneObject> preReadyVFX;
    Ref<SceneObject> readyVFX;
    AudioClip readySound;

    std::shared_ptr<LevelRun> run;
    int shownCharge = 0;
    int shownCost = 0;
    /// The charge is spent when the power fires, but the gauge stays full until the power has done its work.
    bool isFiring = false;
};
