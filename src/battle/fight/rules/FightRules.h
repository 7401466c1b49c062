#pragma once

#include <array>
#include <vector>

#include "battle/fight/rules/records/HealthRecords.h"

class PZGameBlock;
class PZGameBoard;
struct Hit;

/// The gems that a tap or a move has cleared, with all that it has set off.
struct GemHaul {
    /// Gems that deal damage alike. Multipliers count.
    struct Gems {
        GemType color = GemType::None;
        GemModifier modifier = GemModifier::None;
        int count = 0;
    };
    /// At the colour's `GetGemSlot`.
    using PerColor = std::array<int, gemColors.size()>;

    std::vector<Gems> damaging;
    PerColor gemsByColor = {};
    PerColor chargeByColor = {};
    int gemCount = 0;
    int lootGemCount = 0;
    int healing = 0;
    int stolenHealth = 0;
    /// The matches that the tap has made, and the size of the largest.
    int comboCount = 0;
    int largestMatch = 0;

    /// Counts a piece that the player of this index has destroyed.
    void Add(const PZGameBlock& block, const Hit& hit, int playerIndex);
    bool IsEmpty() const { return gemCount < 1; }
};

/// What gems are worth in a fight: each deals the attacker's stat for its colour, and charges the moves of its colour.
namespace FightRules {

/// A group of this many gems earns an extra turn.
inline constexpr int extraTurnMatchSize = 5;

/// What one gem deals, after the attacker's buffs and status effects.
int GetGemDamage(const PlayerState& attacker, GemType color, GemModifier modifier = GemModifier::None);
/// What the gems deal together, before strike gems, block gems and the combo.
int GetTotalGemDamage(const PlayerState& attacker, const GemHaul& haul);
float GetComboMultiplier(const GemHaul& haul);
/// The blow that the attacker strikes with these gems. Its damage is in `target.amount`, and is not dealt yet.
BlowRecord CalculateDamage(const PlayerState& attacker, const PlayerState& target, const GemHaul& haul,
                           const PZGameBoard& board);

}  // namespace FightRules
