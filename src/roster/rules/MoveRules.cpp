/*
 * Answers what a wrestler can equip and what a further move level costs and brings, without
 * changing him. Loadouts are handled as lists of move ids: `GetLoadoutAfterSwap` builds one, and
 * `IsLegalLoadout` judges one.
 */
#include "roster/rules/MoveRules.h"

#include <algorithm>

#include "battle/rules/tables/AbilityData.h"
#include "profile/rules/MoveSlots.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"

std::vector<WrestlerItem::AbilityResult> MoveRules::GetOtherMoves(const WrestlerItem& wrestler, int upToRarity) {
    // The bound never falls below his own rarity, so a low `upToRarity` does not hide moves of his
    // present form.
    auto moves = wrestler.GetAllAbilities(std::max(upToRarity, wrestler.Form->Rarity));
    std::erase_if(moves, [&](const auto& move) { return MoveSlots::IsCardEquiped(wrestler.moves, move.ability); });
    return moves;
}

std::vector<std::string> MoveRules::GetLoadoutAfterSwap(const WrestlerItem& wrestler, const AbilityItem& replaced,
                                                        const AbilityItem& move) {
    std::vector<std::string> ids;
    for (const AbilityPtr& equipped : wrestler.moves.AbilitySet) {
        // Moves are matched by their form, and the order is kept: A, B, C with D for B gives A, D,
        // C. Empty slots are skipped, and if `replaced` is not equipped, the list stays as it was.
        if (equipped) ids.push_back((equipped->Form == replaced.Form ? move : *equipped).Form->ID);
    }
    return ids;
}

bool MoveRules::IsLegalLoadout(const WrestlerItem& wrestler, std::span<const std::string> moveIds) {
    if (moveIds.empty() || std::ssize(moveIds) > wrestler.Form->AbilitySlot) return false;
    // An id that the wrestler does not have fails, and so does a move that his level has not
    // unlocked. Each id must occur exactly once, so A, A is refused even if two slots are free.
    return std::ranges::all_of(moveIds, [&](const std::string& id) {
        const AbilityPtr move = wrestler.moves.GetAbility(id);
        return move && wrestler.Level() >= wrestler.GetInnateCardUnlockLevel(*move) &&
               std::ranges::count(moveIds, id) == 1;
    });
}

const AbilityUpgradeCostData* MoveRules::GetUpgradeCost(const AbilityItem& move) {
    if (move.IsAtMaxLevel()) return nullptr;
    // The row is looked up by the present level and not by the one to be reached.
    return AbilityUpgradeCostDataManager::Instance().GetEntry(move.Form->Pattern, move.AbilityLevel());
}

int MoveRules::GetTalentGain(const WrestlerItem& wrestler, const AbilityItem& move) {
    // The maximum level is not checked here; `GetUpgradeCost` tells whether the move can rise at
    // all.
    const int rarity = wrestler.Form->Rarity;
    return WrestlerDataManager::GetMovePower(rarity, move.AbilityLevel() + 1) -
           WrestlerDataManager::GetMovePower(rarity, move.AbilityLevel());
}
