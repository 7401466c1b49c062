/*
 * Supplies the texts that item tiles share and the answer to a tap on them. Show offers the reward
 * to InventoryModals first and falls back to a tip when that returns false. Describe chooses
 * between the health pack's text, a consumable's ability text and the item's own description.
 */
#include "inventory/tiles/ItemInfo.h"

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "inventory/InventoryModals.h"
#include "inventory/tables/ConsumableData.h"
#include "loot/rules/RewardEntry.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "ui/framework/overlays/ToolTip.h"

namespace {

std::string DescribeHealthPack(const CurrencyData& healthPack) {
    // The ratio must not be zero. With 0.25, cap_increase is 4 and cap_increase_base is 4 * 0.25 =
    // 1; the casts cut off any fraction.
    const float ranksPerPack = 1 / MiscParams::HealthPackBankRatio();
    return FillText(healthPack.Description,
                    {{"heal_value", MiscParams::HealthPackHealAmount()},
                     {"regenerate_duration",
                      fmt::format("{}{}", healthPack.RegenerationTimeInMin, QelLocalization::Get("!!MIN_ABBREV"))},
                     {"current_max_cap", GRResourceData::GetHealthPackCapacity()},
                     {"max_cap", MiscParams::HealthPackBankMax()},
                     {"cap_increase", static_cast<int>(ranksPerPack)},
                     {"cap_increase_base", static_cast<int>(ranksPerPack * MiscParams::HealthPackBankRatio())}});
}

/// Its amount is a share of the full health.
bool IsFeudHealth(const RewardEntry& reward) {
    return reward.GetItemID() == "FF_LootBox_Health";
}

}  // namespace

void ItemInfo::Show(const RewardEntry& reward, SceneObject& tile, bool noRedirect) {
    if (!InventoryModals::ShowReward(reward, noRedirect)) ShowTip(reward, tile);
}

void ItemInfo::ShowTip(const RewardEntry& reward, SceneObject& tile) {
    const std::string name = reward.GetItemName();
    const std::string description = reward.ItemRewarded.GetItemDescription();
    // A description that is empty or repeats the name is dropped, so the tip does not say the same
    // thing twice.
    const bool saysMore = !description.empty() && description != name;
    ToolTip::Show(tile, saysMore ? name + "\n" + description : name);
}

std::string ItemInfo::Describe(const InventoryItem& item) {
    // Tested first, so the health pack gets its own figures whether or not a consumable row uses
    // its currency.
    if (item.IsCurrencyCategory(CurrencyCategoryEnum::HealthPack)) return DescribeHealthPack(*item.Currency);
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetFromCurrencyId(item.GetItemID());
    // The lookup gives null for an item that no consumable row counts, so that is ruled out before
    // the script is asked for.
    if (!consumable || !consumable->GetTriggerScript()) return item.GetItemDescription();
    return AbilityItem(consumable->ConsumableAbility, false, true).GetParsedDescription();
}

std::string ItemInfo::FormatAmount(int amount) {
    // 99,999 is still written in full, and 100,000 is the first amount to be shortened.
    return amount < 100000 ? QelLocalization::GetFormattedNumber(amount) : EngineUtils::FormatTruncateLargeNum(amount);
}

std::string ItemInfo::FormatCount(const RewardEntry& reward) {
    // A boost's Amount is read as a length of time, so it must leave before the "x" form below.
    if (reward.ItemRewarded.Boost) return CountdownTexts::BuildBoostNarrowTimeLeftString(reward.Amount);
    if (IsFeudHealth(reward)) return FillText("!!REWARD_FEUD_HEALTH", {reward.GetItemCount()});
    return "x" + FormatAmount(reward.GetItemCount());
}

std::string ItemInfo::GetNote(const RewardEntry& reward) {
    return IsFeudHealth(reward) ? QelLocalization::Get("!!REWARD_FEUD_HEALTH_NOTE") : "";
}
