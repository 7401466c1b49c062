#include "inventory/rules/ChestPlan.h"

#include <algorithm>

#include "core/util/Strings.h"
#include "loot/tables/GrabBagData.h"
#include "profile/tables/CurrencyData.h"

namespace {

constexpr std::pair<std::string_view, ChestLook> looksOfBags[] = {
    {"Consumables_Chest_Rare", ChestLook::Rare},
    {"Consumables_Chest_Premium", ChestLook::Premium},
    {"Chest_Star", ChestLook::Star},
    {"Chest_Level", ChestLook::Level},
};

constexpr std::pair<std::string_view, ChestLook> looksOfRewards[] = {
    {"wood", ChestLook::Wood},       {"iron", ChestLook::Iron},
    {"rare chest", ChestLook::Rare}, {"bronze", ChestLook::Bronze},
    {"silver", ChestLook::Silver},   {"premium chest", ChestLook::Premium},
    {"gold", ChestLook::Gold},       {"heart chest", ChestLook::Valentine},
};

ChestLook FindLook(std::span<const std::pair<std::string_view, ChestLook>> looks, std::string_view name) {
    const auto found = std::ranges::find(looks, name, &std::pair<std::string_view, ChestLook>::first);
    return found != looks.end() ? found->second : ChestLook::Common;
}

// Names differ between the languages, so a token is also known by the bag that it opens.
ChestLook GetLookOf(const RewardEntry& reward) {
    const ChestLook named = FindLook(looksOfRewards, ToLower(reward.DisplayName()));
    if (named != ChestLook::Common || !reward.IsCurrencyType(CurrencyCategoryEnum::BagToken)) return named;
    const GrabBagData* bag = GrabBagDataManager::Instance().GetGrabBagDataByCurrency(reward.GetItemID());
    return bag ? ChestPlan::GetLook(bag->ID) : named;
}

// The id of a gacha pool makes a reward without an item, which has nothing to show.
void AddReward(std::vector<RewardEntry>& rewards, std::optional<RewardEntry> reward) {
    if (reward && reward->HasItem()) rewards.push_back(std::move(*reward));
}

}  // namespace

ChestPlan ChestPlan::ForBag(const GrabBagReassembled& bag) {
    const GrabBagData* row = GrabBagDataManager::Instance().GetData(bag.bagID, AllowNull);
    ChestPlan plan{GetLook(bag.bagID), row ? row->DisplayName : "!!CHEST_PRIZES"};
    for (const GrabBagOpenData& item : bag.grabBagOpenDataList) AddReward(plan.rewards, item.ToRewardEntry());
    return plan;
}

ChestLook ChestPlan::GetLook(std::string_view bagId) {
    return FindLook(looksOfBags, bagId);
}

ChestLook ChestPlan::GetChestArtType(std::span<const RewardEntry> rewardList) {
    ChestLook best = ChestLook::Common;
    for (const RewardEntry& reward : rewardList) best = std::max(best, GetLookOf(reward));
    return best;
}

std::vector<RewardEntry> ChestPlan::ParseServerList(const JsonArray& contents) {
    std::vector<RewardEntry> rewards;
    for (size_t i = 1; i < contents.size(); ++i) {
        if (const auto* text = contents[i].if_string())
            AddReward(rewards, RewardEntry::TryMake(std::string_view(*text)));
    }
    return rewards;
}
