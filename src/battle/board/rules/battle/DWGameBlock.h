#pragma once

#include <optional>

#include "battle/board/rules/core/PZGameBlock.h"

/// A gem of a battle: plain, or a power gem that goes off when it is hit.
class DWGameBlock final : public PZGameBlock {
public:
    /// What goes off in place of the gem's own effect: that of its whole match for the gem that leads it, none for
    /// the others.
    struct Combination {
        PowerEffectType effect = PowerEffectType::None;
        GemType clearedColor = GemType::None;
    };

    /// How many turns had ended when it was made.
    int madeAfterTurn = 0;
    bool isPowerGemTriggered = false;

    /// Null for an obstacle, an item or no piece.
    static DWGameBlock* From(PZGameBlock* block);
    static PowerEffectType GetPowerEffectType(GemType gemType);

    Combination GetPower() const;
    void SetPower(Combination power) { combination = power; }

    /// Matches beside it do not hurt it.
    bool CanBeDestroyed(const Hit& hit) const override;
    void CancelDestruction() override;
    void OnPlaced() override;
    /// A line gem that has lain for two turns points the other way in every turn.
    void OnBeginTurn() override;

private:
    std::optional<Combination> combination;
};
