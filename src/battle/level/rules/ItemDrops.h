#pragma once

#include <functional>
#include <span>
#include <vector>

#include "battle/board/rules/core/BoardRandom.h"
#include "battle/board/rules/flow/BattleHooks.h"

class BoardContent;
class RewardEntry;
class SpawnItemsData;

/// The rewards that a level may still drop onto its board in place of a gem. Each drops at most once, and is named by
/// its spawn item index. The board's `BlastTallies` knows which were collected.
class ItemDrops {
public:
    using Groups = std::span<const SpawnItemsData* const>;
    using Filter = std::function<bool(const RewardEntry&)>;

    /// The kinds that a drop should be of, if its group has one. They are tried in this order.
    struct Wish {
        /// The group's chance is not asked.
        bool forceDrop = false;
        bool characterShard = false;
        bool item = false;
        bool chest = false;
    };

    /// The groups and the content outlive it. Rewards for which `isNeedless` holds never drop.
    ItemDrops(Groups groups, const BoardContent& content, uint64_t seed, const Filter& isNeedless);

    std::optional<BattleHooks::ItemDrop> CheckForItemDrop() { return CheckForItemDrop(Wish()); }
    std::optional<BattleHooks::ItemDrop> CheckForItemDrop(Wish wish);
    int GetRemainingItemDropCount() const { return static_cast<int>(available.size()); }

    /// How many spawn items the level has, whether they may drop or not.
    int GetSpawnItemCount() const;
    /// Null when there is no such item.
    const RewardEntry* GetReward(int spawnItemIndex) const;
    bool IsCharacterShard(int spawnItemIndex) const;

private:
    struct Entry {
        BattleHooks::ItemDrop drop;
        int group;
        int weight;
    };

    const Entry* Choose(int group, Wish wish);

    Groups groups;
    /// It is not the board's, so the same gems come whether a player has a use for a drop or not.
    BoardRandom random;
    std::vector<Entry> available;
};
