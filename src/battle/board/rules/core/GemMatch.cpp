/*
 * Takes a snapshot of each piece as its cell joins a match, then works out counts, damage and
 * healing from those snapshots. Add fills the gem list and the cell set together, so both name the
 * same cells and no cell is listed twice. Damage and healing look at modifiers from the side of
 * player 0 and share one count of fitting types.
 */
#include "battle/board/rules/core/GemMatch.h"

#include <algorithm>

#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/tables/GemModifierData.h"

int GemMatch::GemInfo::GetMultiplier() const {
    return !modifier || GetModifierFor(0) ? multiplier : 1;
}

const AppliedModifier* GemMatch::GemInfo::GetModifierFor(int playerIndex) const {
    return modifier && modifier->data->AffectsPlayer(playerIndex, ownerPlayerIndex) ? modifier.get() : nullptr;
}

void GemMatch::Add(CellIndex cell, const PZGameBlock* block) {
    if (cell == noCell || cells.Contains(cell)) return;
    cells |= CellSet::Of(cell);
    GemInfo& gem = gems.emplace_back();
    gem.cell = cell;
    // An empty cell still gets an entry, with serial 0 and type None. It adds 1 to an unfiltered
    // GetGemCount but deals no damage, as None shares no flag with any type.
    if (!block) return;
    gem.serial = block->GetSerial();
    gem.gemType = block->GetGemType();
    gem.ownerPlayerIndex = block->ownerPlayerIndex;
    if (!block->GetModifier()) return;
    gem.modifier = block->GetModifier();
    gem.multiplier = block->GetMultiplier();
}

void GemMatch::Clear() {
    // Assigning a fresh match would drop the vector's buffer, so the vector is moved out first,
    // emptied and put back with its capacity.
    std::vector<GemInfo> memory = std::move(gems);
    memory.clear();
    *this = {};
    gems = std::move(memory);
}

GemType GemMatch::GetGemType() const {
    for (const GemInfo& gem : gems) {
        if (gem.serial != 0 && gem.gemType != GemType::Rainbow) return gem.gemType;
    }
    return GemType::None;
}

std::vector<GemType> GemMatch::GetUniqueGemTypes() const {
    std::vector<GemType> types;
    for (const GemInfo& gem : gems) {
        if (std::ranges::count(types, gem.gemType) == 0) types.push_back(gem.gemType);
    }
    return types;
}

bool GemMatch::ContainsGemType(GemType gemType) const {
    return std::ranges::count(gems, gemType, &GemInfo::gemType) > 0;
}

bool GemMatch::ContainsGemModifier(GemModifier modifier, int ownerPlayerIndex) const {
    return std::ranges::any_of(gems, [&](const GemInfo& gem) {
        const bool isOwned = ownerPlayerIndex < 0 || gem.ownerPlayerIndex == ownerPlayerIndex;
        return gem.modifier && gem.modifier->kind == modifier && isOwned;
    });
}

int GemMatch::GetGemCount(GemType gemType, GemModifier modifier, int ownerPlayerIndex) const {
    int count = 0;
    for (const GemInfo& gem : gems) {
        if (gemType != GemType::None && !DoBlockColorsMatch(gem.gemType, gemType)) continue;
        if (modifier != GemModifier::None) {
            if (!gem.modifier || gem.modifier->kind != modifier) continue;
            // A gem without an owner passes here, while ContainsGemModifier turns it away once an
            // owner is asked for.
            if (ownerPlayerIndex >= 0 && gem.ownerPlayerIndex >= 0 && gem.ownerPlayerIndex != ownerPlayerIndex)
                continue;
        }
        count += gem.GetMultiplier();
    }
    return count;
}

bool GemMatch::MatchesLoot(int index) const {
    // A rainbow fits Loot by its flags, but counts only when a true Loot piece is in the match as
    // well.
    return DoBlockColorsMatch(gems.at(index).gemType, GemType::Loot) && ContainsGemType(GemType::Loot);
}

int GemMatch::CalculateDamage(int index) const {
    const GemInfo& gem = gems.at(index);
    const AppliedModifier* modifier = gem.GetModifierFor(0);
    if (modifier && (modifier->kind == GemModifier::Injured || modifier->kind == GemModifier::Heal)) return 0;
    // Red and Rainbow in one match are two types, and a red gem fits both: with a multiplier of 3
    // it deals 3 * 2 = 6.
    return gem.GetMultiplier() * CountTypesMatching(gem.gemType);
}

int GemMatch::CalculateHealing(int index) const {
    const GemInfo& gem = gems.at(index);
    const AppliedModifier* modifier = gem.GetModifierFor(0);
    if (!modifier || (modifier->kind != GemModifier::HealthSteal && modifier->kind != GemModifier::Heal)) return 0;
    return GetWholeNumber(modifier->param2, 0) * gem.GetMultiplier() * CountTypesMatching(gem.gemType);
}

int GemMatch::CountTypesMatching(GemType gemType) const {
    const auto matches = [&](GemType other) { return DoBlockColorsMatch(other, gemType); };
    return static_cast<int>(std::ranges::count_if(GetUniqueGemTypes(), matches));
}
