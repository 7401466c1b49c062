#pragma once

#include <optional>
#include <span>
#include <vector>

#include "loot/rules/ActivatePromoteMode.h"
#include "loot/rules/RewardEntry.h"

class IWrestlerOwner;
class PosterData;
class WrestlerData;

/// Shards that a pull has brought. The last entry of a list also stands for the rewards that have no room.
struct GachaResultShards {
    RewardEntry shards;
    int furtherRewards = 0;
};

/// One tile in the list of what a pull has given: all rewards of one superstar, or up to five others.
struct GachaResultTileData {
    static constexpr size_t otherRewardsPerTile = 5;

    /// A new poster comes first.
    std::vector<RewardEntry> RewardEntries;

    // The rest is for the tile of a superstar.
    std::string GroupId;
    /// The form that the player owns, or else the one that he can activate. It is null on a tile of other rewards.
    const WrestlerData* Form = nullptr;
    /// The shards that the player holds now, and how many of them the pull has brought.
    int InventoryShardAmount = 0;
    int GachaShardAmount = 0;
    /// The shards for the next step; 0 when there is none, or when a poster does it.
    int ShardCost = 0;
    /// What the player can do with the superstar now.
    std::optional<ActivatePromoteMode> Mode;
    /// The superstar asks for no fee, and came by himself with this pull. It took his shards or his poster.
    bool HasJoined = false;

    int PreGachaInventoryShardAmount() const { return std::max(InventoryShardAmount - GachaShardAmount, 0); }
    bool HasNewPoster() const;
    /// Lists the rewards of a superstar except for a new poster. Duplicate posters count as what they were turned into.
    std::vector<GachaResultShards> ListShards() const;
};

/// The rules of that list. `player` holds the rewards already, and `posters` are those whose superstar he lacks.
namespace GachaResultTiles {

using Posters = std::span<const PosterData* const>;

/// Superstars come first, those with something to do before the rest. Other rewards are sorted by kind and id.
std::vector<GachaResultTileData> Make(std::span<const RewardEntry> rewards, const IWrestlerOwner& player,
                                      Posters posters);
/// Looks again at what the player holds. Whatever the pull has brought no longer counts as a gain.
void Refresh(GachaResultTileData& tile, const IWrestlerOwner& player, Posters posters);

}  // namespace GachaResultTiles
