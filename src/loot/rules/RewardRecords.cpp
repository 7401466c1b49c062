/*
 * Converts granted rewards to JSON records and back. Both ways go through GrabBagOpenData; writing
 * then removes the keys that concern bags, and reading skips whatever yields no reward.
 */
#include "loot/rules/RewardRecords.h"

#include "engine/base/Tolerating.h"
#include "profile/rules/ItemText.h"

// The method passed in is recorded, not the entry's own ObtainMethod. Without a conversion, the
// converted id is empty and its amount 0.
GrabBagOpenData RewardRecords::Describe(const RewardEntry& granted, ObtainMethodType method) {
    const RewardEntry* converted = granted.ConvertedToItem.get();
    return {.bagID = "",
            .itemID = granted.GetItemID(),
            .amount = granted.Amount,
            .convertedToItemID = converted ? converted->GetItemID() : "",
            .convertedToAmount = converted ? converted->Amount : 0,
            .posterUsage = granted.ItemRewarded.PosterUsage,
            .balance = granted.ItemRewarded.Balance,
            .obtainMethod = method};
}

JsonObject RewardRecords::Write(const RewardEntry& granted, ObtainMethodType method) {
    JsonObject record = Describe(granted, method).ToJson();
    // These rewards are described without a bag, so the keys about one would carry no meaning for
    // the reader.
    for (const char* keyOfBags : {"bag_id", "bag_index", "remaining_stock", "is_token"}) record.erase(keyOfBags);
    return record;
}

JsonArray RewardRecords::WriteAll(std::span<const RewardEntry> granted) {
    JsonArray records;
    for (const RewardEntry& reward : granted) records.push_back(Write(reward));
    return records;
}

std::optional<RewardEntry> RewardRecords::Read(const JsonValue& record) {
    std::optional<RewardEntry> reward;
    if (const JsonObject* object = record.if_object()) {
        // The result is assigned only after the whole conversion, so a failure on the way leaves
        // none.
        Tolerating("A reward", [&] { reward = GrabBagOpenData::FromJson(*object).ToRewardEntry(); });
    } else if (record.is_string() && !record.get_string().empty()) {
        // An amount in the text is ignored: "HardCurrency:5" gives 1.
        reward = RewardEntry::TryMake(ItemText::GetId(std::string_view(record.get_string())), 1);
    }
    return reward;
}

std::vector<RewardEntry> RewardRecords::ReadAll(std::span<const JsonValue> records) {
    std::vector<RewardEntry> rewards;
    for (const JsonValue& record : records) {
        if (std::optional<RewardEntry> reward = Read(record)) rewards.push_back(std::move(*reward));
    }
    return rewards;
}
