#pragma once

#include <span>
#include <string>
#include <vector>

#include "superstars/rules/WrestlerItem.h"

class AbilityUpgradeCostData;

/// Which moves a wrestler may take into a fight, and what their levels cost.
namespace MoveRules {

/// The moves that are not equipped, and those that promotions up to a rarity would bring.
std::vector<WrestlerItem::AbilityResult> GetOtherMoves(const WrestlerItem& wrestler, int upToRarity);

/// The ids of the equipped moves, with `move` in the place of `replaced`.
std::vector<std::string> GetLoadoutAfterSwap(const WrestlerItem& wrestler, const AbilityItem& replaced,
                                             const AbilityItem& move);
/// Whether these moves are unlocked, fit into the slots and differ from each other. An empty loadout is none.
bool IsLegalLoadout(const WrestlerItem& wrestler, std::span<const std::string> moveIds);

/// This is null for a move that can rise no further.
const AbilityUpgradeCostData* GetUpgradeCost(const AbilityItem& move);
/// The talent that the next level adds to the wrestler while the move is equipped.
int GetTalentGain(const WrestlerItem& wrestler, const AbilityItem& move);

}  // namespace MoveRules
