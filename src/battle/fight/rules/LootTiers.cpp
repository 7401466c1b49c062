/*
 * Works out how many loot drops the destroyed loot gems have earned, and how far along each tier
 * is.
 */
#include "battle/fight/rules/LootTiers.h"

#include <algorithm>

#include "core/params/MiscParams.h"

int LootTiers::GetRequiredLootGemCount(int tier) {
    if (tier == 0) return MiscParams::OneLootDropReq();
    return tier == 1 ? MiscParams::TwoLootDropReq() : MiscParams::ThreeLootDropReq();
}

int LootTiers::GetEarnedLootCountForNumDestroyedLootGems(int lootGemCount) {
    int earned = 0;
    for (int tier = 0; tier < count; ++tier) earned += GetProgress(tier, lootGemCount) == 1;
    return earned;
}

float LootTiers::GetProgress(int tier, int lootGemCount) {
    const int required = GetRequiredLootGemCount(tier);
    // A tier without a requirement is never earned.
    if (required <= 0) return 0;
    if (lootGemCount >= required) return 1;
    // Each tier fills from the one below: if they require 5 and 15, 10 gems give 0.5.
    const int start = tier == 0 ? 0 : GetRequiredLootGemCount(tier - 1);
    return lootGemCount <= start ? 0 : static_cast<float>(lootGemCount - start) / static_cast<float>(required - start);
}
