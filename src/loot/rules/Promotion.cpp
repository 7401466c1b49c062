/*
 * Moves a wrestler up one rarity by switching his form, rebuilding his moves for it and then
 * carrying over what he had. The preview runs the same steps on a copy, so it shows what the real
 * promotion gives.
 */
#include "loot/rules/Promotion.h"

#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"

const WrestlerData* Promotion::GetNextForm(const WrestlerItem& wrestler) {
    if (!wrestler.CanPromote()) return nullptr;
    return WrestlerDataManager::Instance().GetForm(wrestler.Form->SSGroupID, wrestler.Form->Rarity + 1);
}

void Promotion::Apply(WrestlerItem& wrestler, const WrestlerData& next) {
    // Taken before Populate, because the old levels and the old loadout are read from it
    // afterwards.
    const WrestlerMoves before = wrestler.moves;
    wrestler.Form = &next;
    WrestlerMoves& moves = wrestler.moves;
    moves.Populate(next, wrestler.Level());
    for (const AbilityPtr& move : moves.InnateCards) {
        if (const AbilityPtr known = move ? before.GetAbility(move->Form->ID) : nullptr)
            move->storedLevel = known->storedLevel;
    }

    // A slot that the new form adds is filled with one of its usual moves.
    const std::vector<AbilityPtr> usual = moves.AbilitySet;
    moves.Equip(next, before.Loadout());
    for (const AbilityPtr& move : usual) {
        if (std::ranges::count(moves.AbilitySet, move) == 0) moves.EquipNext(next, move);
    }
    wrestler.RestoreFullHealth();
}

WrestlerPtr Promotion::Preview(const WrestlerItem& wrestler) {
    const WrestlerData* next = GetNextForm(wrestler);
    if (!next) return nullptr;
    // The copy is made from saved data and has the same owner; Apply then changes the copy alone.
    const auto copy = std::make_shared<WrestlerItem>(wrestler.SaveToDict(), &wrestler.Owner());
    Apply(*copy, *next);
    return copy;
}
