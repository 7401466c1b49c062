#pragma once

#include "battle/board/core/PZGameBlock.h"

/// A gem of a battle: plain, or a power gem that goes off when it is hit.
class DWGameBlock final : public PZGameBlock {
public:
    /// What goes off in place of the gem's own effect: that of its whole match for the gem that leads it, none for
    /// the others.
    struct Combination {
        PowerEffectType effect = PowerEffectType::None;
        GemType clearedColor = GemType::None;
    };

    /// The end of turn, counted from the start of the level, after which it was made.
    int madeAfterTurn = 0;

    /// Null for an obstacle, an item or no piece.
    static DWGameBlock* From(PZGameBlock* block);
    static PowerEffectType GetPowerEffectType(GemType gemType);

    Combination GetPower() const;
    void SetPower(Combination combination);

    void OnPlaced() override;
    /// A line gem that has lain for two turns points the other way in every turn.
    void OnBeginTurn() override;

private:
    bool isCombined = false;
    Combination combination;
};
