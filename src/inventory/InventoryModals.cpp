#include "inventory/InventoryModals.h"

#include "core/Neighbour.h"
#include "loot/rules/RewardEntry.h"
#include "loot/tables/GachaEventData.h"
#include "modes/pve/ItemFinder.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr std::string_view popupName = "frontEnd_inventory_modal";

/// Of anything else, a player wants to know where it can be found.
bool HasPopup(const CurrencyData& currency) {
    using enum CurrencyCategoryEnum;
    switch (currency.CurrencyCategory) {
    case Consumable:
    case SkinShardToken: return true;
    case HealthPack:
    case FightCardToken:
    case CashContractToken:
    case CharacterXPCurrency:
    case AbilityToken: return false;
    default: return currency.ID == CurrencyIds::FactionToken || InventoryModals::IsRedeemableForLoot(currency.ID);
    }
}

void Open(ScreenInfo info, bool noButtons) {
    info.Add("no_buttons", noButtons || SceneFlowManager::InBattleScene());
    UIManager::Instance()->QueuePush(popupName, std::move(info));
}

}  // namespace

bool InventoryModals::ShowReward(const RewardEntry& reward, bool noButtons) {
    const InventoryItem& item = reward.ItemRewarded;
    if (item.Currency) {
        ShowLoot(*item.Currency, reward.GetItemCount(), noButtons);
    } else if (item.Poster) {
        UIManager::Instance()->QueuePush("frontEnd_poster_detail", ScreenInfo().Add("poster", item.Poster));
    } else if (item.Skin) {
        ShowGeneric(item.GetIconPath(), item.GetItemName(), "!!SKINS_INFO");
    } else {
        return false;
    }
    return true;
}

void InventoryModals::ShowLoot(const CurrencyData& currency, int amount, bool noButtons) {
    const bool isBare = noButtons || currency.ID == CurrencyIds::FactionToken;
    if (SceneFlowManager::InBattleScene() || HasPopup(currency))
        return Open(ScreenInfo().Add("inventoryData", &currency).Add("amount", amount), isBare);
    const bool growsBack = currency.CurrencyCategory == CurrencyCategoryEnum::HealthPack;
    ItemFinder::OpenFindPopup(currency.ID, {}, {.showsPlaces = !isBare && !growsBack, .offersUse = !isBare});
}

void InventoryModals::ShowGeneric(std::string picture, std::string title, std::string description) {
    Open(ScreenInfo()
             .Add("inventorySpriteODLPath", std::move(picture))
             .Add("inventoryTitle", std::move(title))
             .Add("inventoryDesc", std::move(description)),
         true);
}

bool InventoryModals::IsRedeemableForLoot(std::string_view currencyId) {
    const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
    for (const GachaEventStatus& event : GachaEventDataManager::Instance().GetCurrentEvents(isTutorialComplete)) {
        if (event.Event->Currency && event.Event->Currency->ID == currencyId) return event.Active;
    }
    return false;
}
