#include "profile/inventory/InventoryBadges.h"

#include <set>

#include "loot/bags/GrabBagManager.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GrabBagData.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/ITutorial.h"

namespace InventoryBadges {
namespace {

int CountTokensOf(const std::vector<const GrabBagData*>& bags) {
    std::set<const CurrencyData*> tokens;
    for (const GrabBagData* bag : bags) {
        if (bag->Currency && bag->Currency->CurrencyCategory == CurrencyCategoryEnum::BagToken)
            tokens.insert(bag->Currency);
    }
    int count = 0;
    for (const CurrencyData* token : tokens) count += GRResourceData::Current().GetCurrencyAmount(token->ID);
    return count;
}

void Update(StackCountType type) {
    if (const auto badges = StackCountManager::Instance()) badges->UpdateStackBubble(type);
}

}  // namespace

int GetTotalInventoryStackCount_r12() {
    return CountTokensOf(GrabBagDataManager::Instance().GetDatabase());
}

int GetTotalInventoryStackCount() {
    return CountTokensOf(GrabBagManager::GetCurrentGrabBagsLocal());
}

int GetActiveGachaTokenCount() {
    const auto held = [](std::string_view id) { return GRResourceData::Current().GetCurrencyAmount(id); };
    const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
    int pulls = 0;
    for (const GachaEventStatus& event : GachaEventDataManager::Instance().GetCurrentEvents(isTutorialComplete)) {
        pulls += GachaEventDataManager::GetFreeLootCount(event, held);
    }
    return pulls;
}

int GetRosterStackCount() {
    const GRResourceData& inventory = GRResourceData::Current();
    int count = 0;
    for (const GRResourceData::HeldPoster& held : inventory.Posters) {
        if (held.poster->WrestlerToRecruit && !inventory.OwnsWrestlerOf(*held.poster)) ++count;
    }
    for (const SSGroupData* group : SSGroupDataManager::Instance().GetDatabase()) {
        if (group->CharacterType != CharacterType::Human) continue;
        if (const WrestlerPtr owned = inventory.GetWrestlerBySSGroupID(group->ID)) {
            count += owned->GetAvailableMoveUpgrades();
        } else if (WrestlerDataManager::Instance().CanActivateNow(group->ID, inventory)) {
            ++count;
        }
    }
    return count;
}

void UpdateInventoryRelatedStackCounts() {
    Update(StackCountType::Stack_Inventory);
    Update(StackCountType::Stack_Loot);
}

void UpdateHangerStackCount() {
    Update(StackCountType::Stack_Roster);
}

}  // namespace InventoryBadges
