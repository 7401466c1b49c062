#include "inventory/tiles/ItemInfo.h"

#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "inventory/IInventory.h"
#include "loot/rules/RewardEntry.h"
#include "profile/rules/CountdownTexts.h"
#include "ui/framework/overlays/ToolTip.h"

void ItemInfo::Show(const RewardEntry& reward, SceneObject& tile, bool noRedirect) {
    if (!HasNeighbour<IInventory>()) return ShowTip(reward, tile);
    Neighbour<IInventory>().ShowReward(reward, noRedirect);
}

void ItemInfo::ShowTip(const RewardEntry& reward, SceneObject& tile) {
    const std::string name = reward.GetItemName();
    const std::string description = reward.ItemRewarded.GetItemDescription();
    const bool saysMore = !description.empty() && description != name;
    ToolTip::Show(tile, saysMore ? name + "\n" + description : name);
}

std::string ItemInfo::FormatAmount(int amount) {
    return amount < 100000 ? QelLocalization::GetFormattedNumber(amount) : EngineUtils::FormatTruncateLargeNum(amount);
}

std::string ItemInfo::FormatCount(const RewardEntry& reward) {
    if (reward.ItemRewarded.Boost) return CountdownTexts::BuildBoostNarrowTimeLeftString(reward.Amount);
    return "x" + FormatAmount(reward.GetItemCount());
}
