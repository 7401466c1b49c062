/*
 * Decides which reward, if one at all, drops onto the board next. The constructor fills
 * `available` with each reward that is wanted and has a piece to carry it. `CheckForItemDrop` asks
 * the groups in order, lets `Choose` pick an entry and removes it, so nothing drops twice. The
 * lookups by spawn item index read the groups' tables instead, and so still answer for rewards
 * that have dropped.
 */
#include "battle/level/rules/ItemDrops.h"

#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/tables/SpawnGemsData.h"
#include "battle/board/tables/SpawnItemsData.h"
#include "core/params/MiscParams.h"
#include "engine/base/Log.h"

namespace {

/// Keeps the sum of all weights far from overflowing.
constexpr int heaviestWeight = 1'000'000;

// The default piece stands in only when the reward has no row or its row names no template. A
// named template that the content lacks gives null, and the constructor then leaves the reward
// out.
const BlockTemplate* FindCarrier(const BoardContent& content, const RewardEntry& reward) {
    const SpawnGemsData* row = SpawnGemsDataManager::Instance().GetData(reward.GetItemID(), AllowNull);
    const bool hasOwn = row && !row->blockTemplate.empty();
    return content.FindBlockTemplate(hasOwn ? row->blockTemplate : MiscParams::DefaultSpawnGem());
}

}  // namespace

ItemDrops::ItemDrops(Groups groups, const BoardContent& content, uint64_t seed, const Filter& isNeedless)
    : groups(groups), random(seed) {
    for (int index = 0; index < GetSpawnItemCount(); ++index) {
        const SpawnItemsData::SpawnItem& item = *SpawnItemsData::GetSpawnItemAtIndex(groups, index);
        if (isNeedless && isNeedless(item.reward)) continue;
        if (const BlockTemplate* carrier = FindCarrier(content, item.reward)) {
            // The index counts through all groups, and is stored because positions in `available`
            // shift with each removal. A negative weight becomes 0.
            available.push_back({{carrier, index},
                                 SpawnItemsData::GetSpawnItemsIndex(groups, index),
                                 std::clamp(item.weight, 0, heaviestWeight)});
        } else {
            Log::Warning("No piece can carry the drop {}", item.reward.GetItemID());
        }
    }
}

std::optional<BattleHooks::ItemDrop> ItemDrops::CheckForItemDrop(Wish wish) {
    for (int group = 0; group < std::ssize(groups) && !available.empty(); ++group) {
        // Each group rolls its own chance, and a failed roll or an empty group passes on to the
        // next one.
        if (!wish.forceDrop && !random.RollPercent(groups[group]->DropPct)) continue;
        const Entry* entry = Choose(group, wish);
        if (!entry) continue;
        // The drop is copied first, because `entry` points into `available` and the erase
        // invalidates it.
        const BattleHooks::ItemDrop drop = entry->drop;
        available.erase(available.begin() + (entry - available.data()));
        return drop;
    }
    return std::nullopt;
}

const ItemDrops::Entry* ItemDrops::Choose(int group, Wish wish) {
    std::vector<const Entry*> entries;
    int weightSum = 0;
    for (const Entry& entry : available) {
        if (entry.group != group) continue;
        entries.push_back(&entry);
        weightSum += entry.weight;
    }
    if (entries.empty()) return nullptr;

    // A wish takes the first match in table order and ignores the weights. When nothing matches,
    // the weighted draw below decides.
    for (const Entry* entry : entries) {
        if (wish.characterShard && IsCharacterShard(entry->drop.spawnItemIndex)) return entry;
    }
    const GemType wanted = wish.item ? GemType::Item : GemType::Chest;
    for (const Entry* entry : entries) {
        if ((wish.item || wish.chest) && entry->drop.blockTemplate->gemType == wanted) return entry;
    }
    // With weights 5, 3 and 2 the sum is 10. A draw of 6 becomes 1 after the first entry and -2
    // after the second, which is returned.
    int drawn = random.GetRandomIndex(weightSum);
    for (const Entry* entry : entries) {
        drawn -= entry->weight;
        if (drawn < 0) return entry;
    }
    // Reached when all weights are 0, since subtracting them never brings the draw below zero.
    // Each entry then has a chance after all.
    return random.Pick(entries);
}

int ItemDrops::GetSpawnItemCount() const {
    return SpawnItemsData::GetSpawnItemsCount(groups);
}

const RewardEntry* ItemDrops::GetReward(int spawnItemIndex) const {
    const SpawnItemsData::SpawnItem* item = SpawnItemsData::GetSpawnItemAtIndex(groups, spawnItemIndex);
    return item ? &item->reward : nullptr;
}

bool ItemDrops::IsCharacterShard(int spawnItemIndex) const {
    const RewardEntry* reward = GetReward(spawnItemIndex);
    return reward && reward->IsCharacterShard();
}
