#include "inventory/ItemUse.h"

#include "frontend/navigation/BottomMenuController.h"
#include "inventory/InventoryModals.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "roster/IRosterHub.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/Screens.h"

namespace {

float GetHealthFraction(const WrestlerPtr& wrestler) {
    return static_cast<float>(wrestler->GetCurrentHP()) / static_cast<float>(wrestler->HP());
}

void GoToMostHurt() {
    const auto wrestlers = GRResourceData::Current().GetWrestlers();
    const auto mostHurt = std::ranges::min_element(wrestlers, {}, GetHealthFraction);
    if (mostHurt == wrestlers.end() || GetHealthFraction(*mostHurt) >= 1)
        Screens::Refuse("!!PRE_MATCH_ALL_FIT");
    else
        IRosterHub::OpenCharacterHub(*mostHurt);
}

void GoTo(MenuType menu) {
    BottomMenuController::Instance()->OnClickButton(menu);
}

void GoToWrestlerOf(const CurrencyData& shard) {
    const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(shard.CharacterShardGroupId);
    owned ? IRosterHub::OpenCharacterHub(owned) : GoTo(MenuType::Roster);
}

/// The list of loot machines opens the one that takes this token by itself.
void GoToLoot(const CurrencyData& token) {
    BottomMenuController::Instance()->OnClickButtonScreenInfo(
        MenuType::Gacha, ScreenInfo().Add("gotoCurrency", token.ID),
        InventoryModals::IsRedeemableForLoot(token.ID) ? "frontEnd_gacha_details" : "");
}

ItemUse UseConsumable(const CurrencyData& currency) {
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetFromCurrencyId(currency.ID);
    if (consumable && consumable->IsLevelBooster())
        return {"!!ITEM_USE_LEVEL", [] { BottomMenuController::Instance()->OnClickPlayButton(); }};
    return {"!!ITEM_USE_FIGHT", [] { GoTo(MenuType::FightModal); }};
}

}  // namespace

std::optional<ItemUse> ItemUse::Find(const CurrencyData& currency) {
    using enum CurrencyCategoryEnum;
    switch (currency.CurrencyCategory) {
    case HealthPack: return ItemUse{"!!HEAL", GoToMostHurt};
    case Consumable: return UseConsumable(currency);
    case CharacterShard: return ItemUse{"!!ITEM_USE_ROSTER", [&currency] { GoToWrestlerOf(currency); }};
    case CharacterXPCurrency:
    case AbilityToken:
    case Gear:
    case SkinShardToken: return ItemUse{"!!ITEM_USE_ROSTER", [] { GoTo(MenuType::Roster); }};
    default: break;
    }
    if (!InventoryModals::IsRedeemableForLoot(currency.ID)) return {};
    return ItemUse{"!!ITEM_USE_LOOT", [&currency] { GoToLoot(currency); }};
}
