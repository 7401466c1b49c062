#include "loot/rules/GachaResultTiles.h"

#include "loot/rules/Promotion.h"
#include "loot/rules/SuperstarGroup.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"

namespace {

constexpr size_t shardsPerTile = 5;
/// The poster takes the room of two.
constexpr size_t shardsBesidePoster = 3;

bool IsNewPoster(const RewardEntry& reward) {
    return reward.ItemRewarded.Poster && reward.ItemRewarded.PosterUsage == PosterUsageType::New;
}

/// A new poster is worth no shards, but the superstar himself.
RewardEntry ToShards(const RewardEntry& reward) {
    const PosterData* poster = reward.ItemRewarded.Poster;
    if (!poster) return reward;
    return {InventoryItem(poster->WrestlerToRecruit->ShardType), IsNewPoster(reward) ? 0 : poster->DupeValue};
}

/// The tiles of superstars stand in the order of these numbers.
int GetOrder(const GachaResultTileData& tile) {
    if (!tile.Mode) return tile.HasJoined ? 0 : 3;
    switch (*tile.Mode) {
    case ActivatePromoteMode::PosterActivate: return 0;
    case ActivatePromoteMode::Activate: return 1;
    default: return 2;
    }
}

void FindPromotion(GachaResultTileData& tile, const WrestlerItem& owned) {
    tile.Form = owned.Form;
    if (!Promotion::GetNextForm(owned)) return;
    tile.ShardCost = owned.Form->PromotionShardCost;
    if (tile.InventoryShardAmount >= tile.ShardCost) tile.Mode = ActivatePromoteMode::Promote;
}

void FindActivation(GachaResultTileData& tile, GachaResultTiles::Posters posters) {
    const RewardEntry& first = tile.RewardEntries.front();
    const SSGroupData* group = SSGroupDataManager::Instance().GetData(tile.GroupId, AllowNull);
    tile.Form = IsNewPoster(first) ? first.ItemRewarded.Poster->WrestlerToRecruit
                : group            ? WrestlerDataManager::Instance().GetForm(tile.GroupId, group->BaseRarity)
                                   : nullptr;
    if (!tile.Form) return;
    if (IsNewPoster(first) || std::ranges::count(posters, tile.Form, &PosterData::WrestlerToRecruit) > 0) {
        tile.Mode = ActivatePromoteMode::PosterActivate;
        return;
    }
    tile.ShardCost = tile.Form->UnlockShardCost;
    if (tile.InventoryShardAmount >= tile.ShardCost) tile.Mode = ActivatePromoteMode::Activate;
}

GachaResultTileData MakeSuperstarTile(std::vector<RewardEntry> rewards, const IWrestlerOwner& player,
                                      GachaResultTiles::Posters posters) {
    GachaResultTileData tile;
    tile.GroupId = GetSuperstarGroup(rewards.front().ItemRewarded);
    std::ranges::stable_partition(rewards, IsNewPoster);
    tile.RewardEntries = std::move(rewards);
    GachaResultTiles::Refresh(tile, player, posters);
    for (const RewardEntry& reward : tile.RewardEntries) tile.GachaShardAmount += ToShards(reward).Amount;
    const bool isOwned = player.FindWrestlerOfGroup(tile.GroupId) != nullptr;
    tile.HasJoined = isOwned && (tile.HasNewPoster() || tile.GachaShardAmount > tile.InventoryShardAmount);
    return tile;
}

}  // namespace

bool GachaResultTileData::HasNewPoster() const {
    return !RewardEntries.empty() && IsNewPoster(RewardEntries.front());
}

std::vector<GachaResultShards> GachaResultTileData::ListShards() const {
    std::vector<GachaResultShards> list;
    const size_t room = HasNewPoster() ? shardsBesidePoster : shardsPerTile;
    for (size_t i = HasNewPoster() ? 1 : 0; i < RewardEntries.size(); ++i) {
        RewardEntry reward = ToShards(RewardEntries[i]);
        if (!reward.HasItem()) continue;  // He has no shards.
        if (list.size() < room) {
            list.push_back({std::move(reward)});
        } else {
            list.back().shards.Amount += reward.Amount;
            ++list.back().furtherRewards;
        }
    }
    return list;
}

std::vector<GachaResultTileData> GachaResultTiles::Make(std::span<const RewardEntry> rewards,
                                                        const IWrestlerOwner& player, Posters posters) {
    std::vector<std::vector<RewardEntry>> superstars;
    std::vector<RewardEntry> others;
    for (const RewardEntry& reward : rewards) {
        const std::string_view group = GetSuperstarGroup(reward.ItemRewarded);
        const auto known = std::ranges::find(superstars, group, [](const std::vector<RewardEntry>& bucket) {
            return GetSuperstarGroup(bucket.front().ItemRewarded);
        });
        if (group.empty()) {
            others.push_back(reward);
        } else if (known == superstars.end()) {
            superstars.push_back({reward});
        } else {
            known->push_back(reward);
        }
    }

    std::vector<GachaResultTileData> tiles;
    for (std::vector<RewardEntry>& bucket : superstars)
        tiles.push_back(MakeSuperstarTile(std::move(bucket), player, posters));
    std::ranges::stable_sort(tiles, {}, GetOrder);

    std::ranges::stable_sort(others, {}, [](const RewardEntry& reward) {
        return std::pair(reward.ItemRewarded.ItemType, reward.GetItemID());
    });
    for (size_t i = 0; i < others.size(); ++i) {
        if (i % GachaResultTileData::otherRewardsPerTile == 0) tiles.emplace_back();
        tiles.back().RewardEntries.push_back(std::move(others[i]));
    }
    return tiles;
}

void GachaResultTiles::Refresh(GachaResultTileData& tile, const IWrestlerOwner& player, Posters posters) {
    if (tile.GroupId.empty()) return;
    const InventoryItem& item = tile.RewardEntries.front().ItemRewarded;
    const CurrencyData* shards = item.Poster ? item.Poster->WrestlerToRecruit->ShardType : item.Currency;
    tile.InventoryShardAmount = shards ? player.GetCurrencyAmount(shards->ID) : 0;
    tile.GachaShardAmount = tile.ShardCost = 0;
    tile.Mode.reset();
    tile.HasJoined = false;
    const WrestlerPtr owned = player.FindWrestlerOfGroup(tile.GroupId);
    owned ? FindPromotion(tile, *owned) : FindActivation(tile, posters);
}
