#pragma once

#include <vector>

#include "core/util/NamedEnum.h"
#include "profile/rules/InventoryItem.h"

class GachaEventData;

/// The kinds of a drop table's tiles, in their order.
NAMED_ENUM(GachaRewardType, Wrestler, Shard, GachaToken, GrabBag, Skin, ResearchToken, Firmware, HealthPack,
           FightCardTicket, HardCurrency, SoftCurrency, Gear, Weapon, Consumable);

/// One tile of a drop table. It stands for all rewards that are alike.
struct GachaRewardTileData {
    GachaRewardType type = GachaRewardType::Wrestler;
    /// The item of the first of them.
    InventoryItem itemRewarded;
    /// The lowest and the highest amount; for a superstar, of stars.
    int min = 0;
    int max = 0;
};

/// What a gacha event can give, as its screens list it by kind and range: the featured superstars first, then the
/// others by their stars. Odds are never shown.
namespace GachaDropTable {

enum class View {
    /// On the event's own screen: everything.
    Embedded,
    /// The popup for a quick look: without the shards, tokens and gear that upgrades take.
    Popup,
};

std::vector<GachaRewardTileData> List(const GachaEventData& event, View view);

/// The fewest and the most stars of the superstars whose posters the event can give.
struct StarRange {
    int min = 0;
    int max = 0;
};
/// None if there are no posters.
std::optional<StarRange> GetStarRange(const GachaEventData& event);

}  // namespace GachaDropTable
