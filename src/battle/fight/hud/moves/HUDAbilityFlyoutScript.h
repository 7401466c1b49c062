#pragma once

#include "battle/fight/hud/moves/AbilityFillTileScript.h"

class FightDirector;
class PlayerState;

/// The words about one move: its name and level, what it does in this fight, its charge, and either the plate that uses
/// it or why it cannot be used. It is battle/move-card, whose plate calls `OnClickUseButton` of what lies around it.
class HUDAbilityFlyoutScript : public Component {
public:
    void Describe(Fields& f) override;

    /// `slot` must hold a move.
    void Populate(const FightDirector& fight, const PlayerState& owner, int slot, MoveMeter meter);

private:
    Ref<Label> abilityNameText, abilityDescText, MoveCost, tabText;
    Ref<Image> chargeBar, GemIcon;
    Ref<SceneObject> chargeGroup, UseButton, finisherMark;
};
