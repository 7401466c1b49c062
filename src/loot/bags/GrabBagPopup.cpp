#include "loot/bags/GrabBagPopup.h"

#include "core/text/FillText.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/tables/GrabBagData.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "store/tables/CashContractData.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr char popupName[] = "frontEnd_grabBag";

void ShowIfOffered(const std::string& bagId) {
    const GrabBag* offer = GrabBagManager::Instance()->FindOffer(bagId);
    offer ? GrabBagPopup::Show(*offer, GrabBagMode::Store) : Screens::Refuse("!!GRAB_BAG_SOLD_OUT");
}

}  // namespace

void GrabBagPopup::ShowOffer(const GrabBagData& bag) {
    const Ref<GrabBagManager> manager = GrabBagManager::Instance();
    if (manager->FindOffer(bag.ID)) return ShowIfOffered(bag.ID);
    manager->RequestPurchasableBags(GrabBagManager::RequestBagsFilter::Currency,
                                    Completion([id = bag.ID](Outcome) { ShowIfOffered(id); }));
}

void GrabBagPopup::ShowHeld(const GrabBag& bag) {
    GrabBag held = bag;
    held.useToken = true;
    Show(held, GrabBagMode::Store);
}

void GrabBagPopup::ShowContractBag() {
    const std::optional<GRCashContract>& running = GRPlayerData::Current().CashContract;
    const auto* contract =
        running ? CashContractDataManager::Instance().GetData(running->CashContractID, AllowNull) : nullptr;
    if (!contract || !running->IsBagReadyToOpen()) return;
    const GrabBagData* bag = contract->RewardsSchedule.at(running->BagCountAlreadyClaimed).BaseBagData;
    if (bag) Show(GrabBag(bag, true), GrabBagMode::CashContractBag);
}

void GrabBagPopup::ShowRewardedVideo(std::string_view bagToken, std::string adPlacement) {
    const GrabBagData* bag = GrabBagDataManager::Instance().GetGrabBagDataByCurrency(bagToken);
    if (!bag) return;
    UIManager::Instance()->QueuePush(popupName, ScreenInfo()
                                                    .Add("grabbag", GrabBag(bag, true))
                                                    .Add("grabbag_mode", GrabBagMode::RewardedVideoBag)
                                                    .Add("ad_placement_type", std::move(adPlacement)));
}

Callback<Ref<SceneObject>> GrabBagPopup::MakeInfoClick(const Component& tile, const RewardEntry& item,
                                                       std::string customDescription) {
    if (!item.IsCurrencyType(CurrencyCategoryEnum::BagToken)) return {};
    const GrabBagData* bag = GrabBagManager::GetFirstGrabBagInfoByTokenID(item.GetItemID());
    if (!bag) return {};
    return {&tile, [=](Ref<SceneObject>) { Show(GrabBag(bag, true), GrabBagMode::InfoView, customDescription); }};
}

void GrabBagPopup::ShowPrice(const GrabBagData& bag, PricePlate& plate) {
    if (!bag.Currency) return plate.SetPriceText("!!FREE");
    plate.SetPrice(bag.Currency->ID, bag.Cost,
                   GRResourceData::Current().GetCurrencyAmount(bag.Currency->ID) >= bag.Cost);
}

std::string GrabBagPopup::DescribeStock(const GrabBag& offer) {
    // The server may sell more than the table says.
    return FillText("{0}/{1}", {offer.Stock, std::max(offer.Data->Stock, offer.Stock)});
}

void GrabBagPopup::Show(const GrabBag& bag, GrabBagMode mode, std::string customDescription) {
    UIManager::Instance()->QueuePush(popupName, ScreenInfo()
                                                    .Add("grabbag", bag)
                                                    .Add("grabbag_mode", mode)
                                                    .Add("custom_desc_bottom", std::move(customDescription)));
}
