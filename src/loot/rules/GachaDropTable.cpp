#include "loot/rules/GachaDropTable.h"

#include <charconv>

#include "loot/tables/GachaEventData.h"
#include "loot/tables/GachaFeaturedItem.h"
#include "loot/tables/GachaWeightTable.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"

namespace {

using enum GachaRewardType;

/// One tile while the table is put together, with what tells it from others of its kind.
struct Line {
    GachaRewardTileData tile;
    std::string key;
};

std::optional<GachaRewardType> ClassifyCurrency(const CurrencyData& currency) {
    switch (currency.CurrencyCategory) {
    case CurrencyCategoryEnum::NormalCurrency:
        if (currency.ID == CurrencyIds::HardCurrency) return HardCurrency;
        if (currency.ID == CurrencyIds::SoftCurrency) return SoftCurrency;
        return std::nullopt;
    case CurrencyCategoryEnum::GachaToken: return GachaToken;
    case CurrencyCategoryEnum::HealthPack: return HealthPack;
    case CurrencyCategoryEnum::BagToken: return GrabBag;
    case CurrencyCategoryEnum::FightCardToken: return FightCardTicket;
    case CurrencyCategoryEnum::Gear: return Gear;
    case CurrencyCategoryEnum::CharacterShard: return Shard;
    case CurrencyCategoryEnum::CharacterXPCurrency: return Firmware;
    case CurrencyCategoryEnum::AbilityToken: return ResearchToken;
    default: return std::nullopt;
    }
}

std::optional<GachaRewardType> Classify(const InventoryItem& item) {
    if (item.Poster && item.Poster->WrestlerToRecruit) return Wrestler;
    if (item.Currency) return ClassifyCurrency(*item.Currency);
    if (item.Skin) return Skin;
    if (item.Weapon) return Weapon;
    if (item.Consumable) return Consumable;
    return std::nullopt;
}

bool IsListed(GachaRewardType type, GachaDropTable::View view) {
    constexpr GachaRewardType onlyEmbedded[] = {GachaToken, FightCardTicket, Gear, Shard, Firmware, ResearchToken};
    return view == GachaDropTable::View::Embedded || std::ranges::count(onlyEmbedded, type) == 0;
}

const std::string& GetGroup(const InventoryItem& poster) {
    return poster.Poster->WrestlerToRecruit->SSGroupID;
}

/// Rewards of one kind share a tile if this is the same.
std::string GetKey(GachaRewardType type, const InventoryItem& item) {
    switch (type) {
    case Wrestler: return GetGroup(item);
    case Shard:
    case ResearchToken:
    case Firmware:
    case Gear: return item.Currency->CurrencyName();
    case GrabBag: return item.Currency->IconTexture;
    case Skin: return item.GetItemID();
    default: return {};
    }
}

void Merge(std::vector<Line>& lines, GachaRewardType type, const RewardEntry& reward) {
    const InventoryItem& item = reward.ItemRewarded;
    const int value = type == Wrestler ? item.Poster->WrestlerToRecruit->Rarity : reward.Amount;
    const std::string key = GetKey(type, item);
    const auto found =
        std::ranges::find_if(lines, [&](const Line& line) { return line.tile.type == type && line.key == key; });
    if (found == lines.end()) return lines.push_back({{type, item, value, value}, key});

    GachaRewardTileData& tile = found->tile;
    // Bags that look alike are counted, because each is a bag of its own.
    if (type == GrabBag) ++tile.max;
    if (value < tile.min) {
        tile.min = value;
    } else {
        tile.max = std::max(tile.max, value);
    }
}

/// The places of the featured superstar groups, from 0.
std::map<std::string, int> RankFeatured(const GachaEventData& event) {
    std::map<std::string, int> places;
    int next = 0;
    for (int i = 0; i < event.GetFeaturedItemCount(); ++i) {
        const InventoryItem item = event.GetFeaturedItem(i)->item;
        if (item.Poster && item.Poster->WrestlerToRecruit) places[GetGroup(item)] = next++;
    }
    return places;
}

/// The grade in a name such as "Mark 12"; 0 if there is none.
int FindMarkNumber(std::string_view name) {
    const size_t start = name.find_first_of("0123456789");
    int number = 0;
    if (start != std::string_view::npos) std::from_chars(name.data() + start, name.data() + name.size(), number);
    return number;
}

}  // namespace

std::vector<GachaRewardTileData> GachaDropTable::List(const GachaEventData& event, View view) {
    std::vector<Line> lines;
    if (!event.WeightTable) return {};
    for (const RewardEntry& reward : event.WeightTable->AllPossibleRewards) {
        const std::optional<GachaRewardType> type = Classify(reward.ItemRewarded);
        if (type && IsListed(*type, view)) Merge(lines, *type, reward);
    }

    const std::map<std::string, int> featured = RankFeatured(event);
    const auto getOrder = [&](const Line& line) {
        const auto& [type, item, min, max] = line.tile;
        const auto place = type == Wrestler ? featured.find(line.key) : featured.end();
        const int rank = place != featured.end() ? place->second : std::numeric_limits<int>::max();
        const int detail = type == Wrestler && place == featured.end() ? -max
                           : type == Gear                              ? FindMarkNumber(line.key)
                                                                       : 0;
        return std::tuple(type, rank, detail, line.key, item.GetItemID());
    };
    std::ranges::sort(lines, {}, getOrder);

    std::vector<GachaRewardTileData> tiles;
    for (Line& line : lines) tiles.push_back(std::move(line.tile));
    return tiles;
}

std::optional<GachaDropTable::StarRange> GachaDropTable::GetStarRange(const GachaEventData& event) {
    std::optional<StarRange> range;
    if (!event.WeightTable) return range;
    for (const RewardEntry& reward : event.WeightTable->AllPossibleRewards) {
        const PosterData* poster = reward.ItemRewarded.Poster;
        if (!poster || !poster->WrestlerToRecruit) continue;
        const int stars = poster->WrestlerToRecruit->Rarity;
        range = range ? StarRange{std::min(range->min, stars), std::max(range->max, stars)} : StarRange{stars, stars};
    }
    return range;
}
