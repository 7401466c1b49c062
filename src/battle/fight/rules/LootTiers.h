#pragma once

/// Loot gems earn a side up to three rewards, each at a count that the tuning values give.
namespace LootTiers {

inline constexpr int count = 3;

/// The loot gems that the reward of this index needs. A tier that needs 0 or less is never reached.
int GetRequiredLootGemCount(int tier);
int GetEarnedLootCountForNumDestroyedLootGems(int lootGemCount);
/// How far the count has come from the tier before to this one, from 0 to 1.
float GetProgress(int tier, int lootGemCount);

}  // namespace LootTiers
