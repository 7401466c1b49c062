#include "store/tables/ItemParams.h"

#include <fmt/core.h>

#include "core/json/EnumReaders.h"
#include "core/params/MiscParams.h"
#include "profile/rules/ItemText.h"
#include "profile/tables/CurrencyData.h"
#include "store/tables/StoreData.h"

namespace {

constexpr int buyMoveTierCount = 10;

/// Stands for a key of the tuning table where an unknown id is reported.
DummyData MakeRow(std::string key) {
    DummyData row;
    row.ID = std::move(key);
    return row;
}

ItemDataStrings ReadItem(std::string key, const char* fallback) {
    const std::string text = MiscParams::GetRows().Read(key, fallback);
    return {MakeRow(std::move(key)), text};
}

std::string ReadBonusText(int number) {
    return MiscParams::GetRows().Read(fmt::format("BuyMoveAdditionalBonus{}", number), "");
}

/// Adds a list such as "Rocket:2, Bomb".
void AddBonuses(BuyMoveBonusEntry& bonus, std::string_view text) {
    for (const std::string& piece : SplitTrimmed(text, ',')) {
        const BasicDropItem item =
            QZUtils::TryParseEnum<BasicDropItem>(ItemText::GetId(piece)).value_or(BasicDropItem::None);
        if (item < BasicDropItem::Rocket || item > BasicDropItem::Magnet) continue;
        bonus.AccumulateItem(item, ItemText::GetAmount(piece));
    }
}

/// The first package that gives the currency, unless a later and smaller one still covers the amount.
const StoreData* FindSmallestPackage(const std::string& currencyId, int amount) {
    const StoreData* best = nullptr;
    for (const StoreData* package : StoreDataManager::Instance().GetDatabase()) {
        if (package->CurrencyConvertTo != currencyId) continue;
        if (!best || (package->CurrencyCountTo < best->CurrencyCountTo && package->CurrencyCountTo >= amount))
            best = package;
    }
    return best;
}

}  // namespace

ItemDataStrings ItemParams::PVP_ReplayCost() {
    return ReadItem("PVP_ReplayCost", "HardCurrency:100");
}

ItemDataStrings ItemParams::AdvertVideoReward() {
    return ReadItem("AdvertVideoReward", "HardCurrency:1");
}

std::optional<ItemDataStrings> ItemParams::LootOpenCost(int position) {
    if (position != 1 && position != 2) return std::nullopt;
    return ReadItem(fmt::format("Loot{}OpenCost", position + 1), "HardCurrency:100");
}

std::vector<RewardEntry> ItemParams::BuyMoveCosts() {
    std::vector<RewardEntry> costs;
    for (int number = 1; number <= buyMoveTierCount; ++number) {
        const DummyData row = MakeRow(fmt::format("BuyMoveCost{}", number));
        if (auto cost = CreateRewardEntry(row, MiscParams::GetRows().Read(row.ID, "")))
            costs.push_back(std::move(*cost));
    }
    return costs;
}

std::vector<BuyMoveBonusEntry> ItemParams::BuyMoveDropItemsCumulative() {
    std::vector<BuyMoveBonusEntry> sums;
    BuyMoveBonusEntry sum;
    for (int number = 1; number <= buyMoveTierCount; ++number) {
        AddBonuses(sum, ReadBonusText(number));
        sums.push_back(sum);
    }
    return sums;
}

int ItemParams::HighestBuyMoveDropItemFound() {
    int number = buyMoveTierCount;
    while (number > 1 && ReadBonusText(number).empty()) --number;
    return number;
}

ItemParams::BuyMoveOffer ItemParams::GetBuyMoveCost(int purchaseCount) {
    BuyMoveOffer offer;
    const std::vector<RewardEntry> costs = BuyMoveCosts();
    const std::vector<int>& firstPurchases = MiscParams::BuyMoveCounts();
    for (size_t tier = 0; tier < costs.size(); ++tier) {
        if (tier == 0 || (tier < firstPurchases.size() && firstPurchases[tier] <= purchaseCount))
            offer.cost = costs[tier];
    }
    if (purchaseCount >= 0)
        offer.bonusItems = BuyMoveDropItemsCumulative()[std::min(purchaseCount, buyMoveTierCount - 1)];
    return offer;
}

const StoreData* ItemParams::GetUpsellForCurrency(const std::string& currencyId, int amount) {
    const StoreDataManager& store = StoreDataManager::Instance();
    if (currencyId != CurrencyIds::HardCurrency && CurrencyDataManager::Instance().ContainsKey(currencyId)) {
        const std::string packageId = MiscParams::GetRows().Read("Upsell_" + currencyId, "");
        if (!packageId.empty()) return store.GetData(packageId, AllowNull);
    }
    const StoreData* forReplay = store.GetData(MiscParams::Upsell_PVPReplalyToken(), AllowNull);
    if (forReplay && forReplay->CurrencyConvertTo == currencyId) return forReplay;
    for (const char* prefix : {"Conversion_HC_to_", "Conversion_SC_to_", "HC_to_"}) {
        if (const StoreData* package = store.GetData(prefix + currencyId, AllowNull)) return package;
    }
    return FindSmallestPackage(currencyId, amount);
}
