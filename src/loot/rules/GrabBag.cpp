#include "loot/rules/GrabBag.h"

#include "core/json/EnumReaders.h"
#include "core/time/ServerClock.h"
#include "loot/tables/GrabBagData.h"
#include "profile/rules/ItemText.h"
#include "profile/tables/Cells.h"

GrabBagPurchasableData GrabBagPurchasableData::FromJson(const JsonObject& json) {
    return {.bagID = Cells::LoadText(json, "bag_id"),
            .remainingStock = QZUtils::LoadInt(json, "remaining_stock", 0),
            .isToken = QZUtils::LoadBool(json, "is_token", false),
            .StartDate = QZUtils::LoadDateTimeOrNull(json, "start"),
            .EndDate = QZUtils::LoadDateTimeOrNull(json, "end")};
}

JsonObject GrabBagPurchasableData::ToJson() const {
    JsonObject json{{"bag_id", bagID}, {"remaining_stock", remainingStock}, {"is_token", isToken}};
    if (StartDate) json["start"] = QZUtils::ToIsoText(*StartDate);
    if (EndDate) json["end"] = QZUtils::ToIsoText(*EndDate);
    return json;
}

GrabBagOpenData GrabBagOpenData::FromJson(const JsonObject& json) {
    return {.bagID = Cells::LoadText(json, "bag_id"),
            .bagIndex = QZUtils::LoadInt(json, "bag_index", 0),
            .itemID = Cells::LoadText(json, "item_id"),
            .amount = QZUtils::LoadInt(json, "amount", 0),
            .remainingStock = QZUtils::LoadInt(json, "remaining_stock", 0),
            .isToken = QZUtils::LoadBool(json, "is_token", false),
            .convertedToItemID = Cells::LoadText(json, "converted_to"),
            .convertedToAmount = QZUtils::LoadInt(json, "converted_to_amount", 0),
            .posterUsage = static_cast<PosterUsageType>(QZUtils::TryLoadNullableInt(json, "poster_usage").value_or(0)),
            .balance = QZUtils::LoadInt(json, "balance", 0),
            .obtainMethod = QZUtils::TryParseEnum<ObtainMethodType>(Cells::LoadText(json, "obtain_method"))
                                .value_or(ObtainMethodType::Unknown)};
}

JsonObject GrabBagOpenData::ToJson() const {
    return {{"bag_id", bagID},
            {"bag_index", bagIndex},
            {"item_id", itemID},
            {"amount", amount},
            {"remaining_stock", remainingStock},
            {"is_token", isToken},
            {"converted_to", convertedToItemID},
            {"converted_to_amount", convertedToAmount},
            {"poster_usage", static_cast<int>(posterUsage)},
            {"balance", balance},
            {"obtain_method", std::string(GetEnumName(obtainMethod))}};
}

std::optional<RewardEntry> GrabBagOpenData::ToRewardEntry() const {
    std::optional<RewardEntry> entry = RewardEntry::TryMake(ItemText::GetId(itemID), amount, {posterUsage, balance});
    if (!entry || convertedToItemID.empty()) return entry;

    std::optional<RewardEntry> converted = RewardEntry::TryMake(ItemText::GetId(convertedToItemID), convertedToAmount);
    if (!converted) return std::nullopt;
    entry->ConvertedToItem = std::make_shared<RewardEntry>(std::move(*converted));
    return entry;
}

std::vector<GrabBagReassembled> GrabBagReassembled::ReassembleBags(std::span<const GrabBagOpenData> items) {
    std::vector<GrabBagReassembled> bags;
    for (const GrabBagOpenData& item : items) {
        const GrabBagReassembled key{item.bagID, item.bagIndex, item.obtainMethod};
        const auto found = std::ranges::find(bags, key);
        (found == bags.end() ? bags.emplace_back(key) : *found).grabBagOpenDataList.push_back(item);
    }
    return bags;
}

std::vector<RewardEntry> GrabBagReassembled::GetRewardList() const {
    std::vector<RewardEntry> rewards;
    for (const GrabBagOpenData& item : grabBagOpenDataList) {
        if (auto reward = RewardEntry::TryMake(ItemText::GetId(item.itemID), item.amount))
            rewards.push_back(std::move(*reward));
    }
    return rewards;
}

bool GrabBagReassembled::operator==(const GrabBagReassembled& other) const {
    return bagID == other.bagID && bagIndex == other.bagIndex && obtainMethod == other.obtainMethod;
}

GrabBag::GrabBag(const GrabBagData* data, bool useToken) {
    if (!data) return;
    ID = data->ID;
    Data = data;
    Stock = data->Stock;
    Sale = data->Sale;
    this->useToken = useToken;
}

GrabBag::GrabBag(std::string id, const GrabBagData* data, int count) : ID(std::move(id)), Data(data), Stock(count) {}

GrabBag::GrabBag(const GrabBagPurchasableData& offer)
    : ID(offer.bagID),
      Data(GrabBagDataManager::Instance().GetData(offer.bagID, AllowNull)),
      Stock(offer.remainingStock),
      useToken(offer.isToken) {
    if (Data) Sale = Data->Sale;
    if (offer.StartDate) Sale.start = offer.StartDate;
    if (offer.EndDate) Sale.end = offer.EndDate;
}

void GrabBag::SetStock(int64_t stock) {
    Stock = static_cast<int>(std::clamp<int64_t>(stock, 0, std::numeric_limits<int>::max()));
}
