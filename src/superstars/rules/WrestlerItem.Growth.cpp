// How a wrestler can still grow: move levels, higher forms, and the presets at the ends of that range.

#include "superstars/rules/WrestlerItem.h"
#include "core/params/MiscParams.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/upgrades/VornGearData.h"

int WrestlerItem::GetInnateCardUnlockLevel(const AbilityItem& move) const {
    for (size_t slot = 0; slot < moves.InnateCards.size(); ++slot) {
        const AbilityPtr& innate = moves.InnateCards[slot];
        if (innate && innate->Form == move.Form) return Form->InnateCardUnlockLevels[slot];
    }
    return -1;
}

bool WrestlerItem::IsInnateCardUnlocked(const AbilityItem& move) const {
    const int unlockLevel = GetInnateCardUnlockLevel(move);
    return unlockLevel != -1 && Level() >= unlockLevel;
}

bool WrestlerItem::IsMoveUpgradeAvailable(const AbilityItem& move) const {
    return !move.IsAtMaxLevel() && move.isUpgradeAvailable(*this);
}

int WrestlerItem::GetAvailableMoveUpgrades() const {
    return static_cast<int>(std::ranges::count_if(
        moves.InnateCards, [this](const AbilityPtr& move) { return move && IsMoveUpgradeAvailable(*move); }));
}

int WrestlerItem::CanUpgradeAbilityNow() const {
    const auto found = std::ranges::find_if(
        moves.AbilitySet, [this](const AbilityPtr& move) { return move && IsMoveUpgradeAvailable(*move); });
    return found == moves.AbilitySet.end() ? -1 : static_cast<int>(found - moves.AbilitySet.begin());
}

std::vector<WrestlerItem::AbilityResult> WrestlerItem::GetAllAbilities(int rarityToGet) const {
    if (rarityToGet == -1) rarityToGet = std::max(MiscParams::WrestlerRarityMax(), Form->Rarity);
    std::vector<AbilityResult> results;
    // Each rarity brings its new moves in the slots behind those of the rarities below it.
    size_t firstNewSlot = 0;
    for (int rarity = Form->Rarity; rarity <= rarityToGet; ++rarity) {
        WrestlerPtr higher;
        if (rarity > Form->Rarity) {
            const WrestlerData* form = WrestlerDataManager::Instance().GetForm(Form->SSGroupID, rarity);
            if (!form) continue;
            higher = std::make_shared<WrestlerItem>(*form);
        }
        const auto& innate = (higher ? higher->moves : moves).InnateCards;
        for (size_t slot = firstNewSlot; slot < innate.size(); ++slot) {
            if (!innate[slot]) continue;
            results.push_back({innate[slot], higher, !higher, rarity});
            firstNewSlot = slot + 1;
        }
    }
    return results;
}

const WrestlerData* WrestlerItem::GetOriginalForm() const {
    if (Form->Rarity == StartedRarity) return Form;
    return WrestlerDataManager::Instance().GetForm(Form->SSGroupID, StartedRarity);
}

bool WrestlerItem::CanPromote() const {
    const WrestlerData* original = GetOriginalForm();
    return original && Form->Rarity < original->EvoMaxRarity;
}

WrestlerPtr WrestlerItem::CreateNextSS(bool maxTalent) const {
    const WrestlerData* nextForm = WrestlerDataManager::Instance().GetForm(Form->SSGroupID, Form->Rarity + 1);
    if (!nextForm) return nullptr;
    auto next = std::make_shared<WrestlerItem>(*nextForm);
    next->StartedRarity = StartedRarity;
    if (maxTalent) {
        next->SetMaxTalentOnWrestler();
        return next;
    }

    const std::vector<AbilityPtr>& nextMoves = next->moves.AbilitySet;
    for (size_t slot = 0; slot < std::min(nextMoves.size(), moves.AbilitySet.size()); ++slot) {
        if (moves.AbilitySet[slot]) nextMoves[slot]->storedLevel = moves.AbilitySet[slot]->storedLevel;
    }
    next->SetLevel(Level());
    return next;
}

int WrestlerItem::MaxOutWrestler() {
    SetLevel(MaxLevel());
    for (const AbilityPtr& move : moves.AbilitySet) {
        if (move) move->storedLevel = AbilityItem::levelCap;
    }
    health = {.CurrentHP = HP(), .HPInjuredTime = health.HPInjuredTime};
    return Talent();
}

void WrestlerItem::SetMaxTalentOnWrestler(int level) {
    SetLevel(level == -1 ? MaxLevel() : level);
    for (const AbilityPtr& move : moves.AbilitySet) {
        if (move) move->storedLevel = move->Form->MaxLevel;
    }
    if (const VornGroupGearData* track = WrestlerGear::GetTrack(*this)) {
        GearLevel = std::max(track->TierCount(), 1);
        for (int slot = 0; slot < GetGearSlotCount(); ++slot) GearSlotState.set(slot);
    }
}

void WrestlerItem::SetMinTalentOnWrestler() {
    Xp = 0;
    for (const AbilityPtr& move : moves.AbilitySet) {
        if (move) move->storedLevel = 1;
    }
    GearLevel = 1;
    GearSlotState.reset();
}
