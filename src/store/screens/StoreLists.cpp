// The store's smaller lists, which open above whatever the player is doing.

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/save/Saved.h"
#include "store/Checkout.h"
#include "store/SampleStore.h"
#include "store/SeasonStore.h"
#include "store/StoreShelves.h"
#include "store/rules/GoldUpsell.h"
#include "store/rules/StoreSaveData.h"
#include "store/tables/StoreData.h"
#include "store/tiles/FurtherWays.h"
#include "store/tiles/SeasonShelf.h"
#include "store/tiles/StoreTiles.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Lists the offers that bring at least "amountReq" coins. "bought" is done once one of them has been bought and the
/// popup has left, and "context" says for the analytics what the coins are wanted for.
class GoldUpsellPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, lackText, list, viewMoreButton, shelves);
        ACTIONS(f, OnClickViewMore);
    }

    Routine PushRoutine(ScreenInfo info) override {
        required = info.Get<int>("amountReq");
        seller = {info.TryGet<ProposalContext>("context"), {this, &GoldUpsellPopup::OnBought}};
        bought = info.TryGet<Completion>("bought");
        // The history keeps the parameters, and with them it would keep the caller waiting after a scene change.
        if (info.KeyExists("bought")) info.Replace("bought", Completion());

        lackText->SetText(FillText("!!GOLD_UPSELL_LACK", {required}));
        shelves->changed.Connect(this, &GoldUpsellPopup::ShowOffers);
        ShowOffers();
        co_await PopupContentScreen::PushRoutine(info);
    }

    Routine PopRoutine() override {
        Checkout::Conclude({.isPaid = isPaid}, bought);
        co_await PopupContentScreen::PopRoutine();
    }

private:
    void ShowOffers() {
        const std::vector<OfferPtr> offers = shelves->ListOffers();
        std::vector<StoreOrder> orders;
        for (const OfferPtr& offer : GoldUpsell::SortGoldUpsell(offers, required, showsAll)) {
            orders.push_back(StoreOrder::Of(offer));
            if (reportedOffers.insert(offer->ID).second)
                orders.back().TrackProposal(ProposalActionType::load,
                                            {seller.context, static_cast<int>(orders.size()) - 1});
        }
        viewMoreButton->SetActive(GoldUpsell::SortGoldUpsell(offers, required, true).size() > orders.size());
        list->emptyText = shelves->IsLoadingPrices() ? "" : "!!GOLD_UPSELL_NONE";
        list->Clear();
        AddStoreTiles<StorePackTile>(*list, orders, {.columns = orders.size() == 1 ? 1 : 2}, seller);
    }

    void OnClickViewMore() {
        showsAll = true;
        ShowOffers();
    }

    void OnBought() {
        isPaid = true;
        CloseScreen();
    }

    Ref<Label> lackText;
    Ref<TileList> list;
    Ref<SceneObject> viewMoreButton;
    Ref<StoreShelves> shelves;

    int required = 0;
    StoreSeller seller;
    Completion bought;
    bool showsAll = false;
    bool isPaid = false;
    std::set<std::string> reportedOffers;
};

/// The season store on its own, for the gate separated_ticket_store. The top bar then has no counter of diamonds, so
/// this has one.
class TicketStorePopupController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, OwnedTicketsText, list, season);
    }

    Routine PushRoutine(ScreenInfo info) override {
        season->changed.Connect(this, &TicketStorePopupController::SetupUI);
        GRResourceData::Current().onProcessInventoryUpdate.Connect(this, [this](bool) { SetupUI(); });
        season->Open();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void SetupUI() {
        if (std::exchange(Saved<RotatingStoreSaveData>().IsNewDataAvailable, false)) PlayerInfoScript::SaveGR();
        OwnedTicketsText->SetText(FillText("{0}", {GRResourceData::Current().HardCurrency()}));
        list->Clear();
        SeasonShelf::AddTo(*list, season);
    }

    Ref<Label> OwnedTicketsText;
    Ref<TileList> list;
    Ref<SeasonStore> season;
};

/// Every way to more currency on one screen that needs none of the shared bars, so it also opens in a battle. It closes
/// after a purchase for money, and then calls its "callback".
class CurrencyPurchaseScreen : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, softCurrencyLabel, hardCurrencyLabel, list, shelves);
    }

    Routine PushRoutine(ScreenInfo info) override {
        shelves->changed.Connect(this, &CurrencyPurchaseScreen::SetupUIElements);
        SetupUIElements();
        co_await UIScreen::PushRoutine(info);
    }

    Routine PopRoutine() override {
        GetInfoParam().TryGet<Callback<>>("callback")();
        co_await UIScreen::PopRoutine();
    }

private:
    void SetupUIElements() {
        softCurrencyLabel->SetText(FillText("{0}", {GRResourceData::Current().SoftCurrency()}));
        hardCurrencyLabel->SetText(FillText("{0}", {GRResourceData::Current().HardCurrency()}));

        std::vector<StoreOrder> packs, conversions;
        for (const StoreOrder& order : shelves->ListPackages())
            (order.IsForMoney() ? packs : conversions).push_back(order);
        std::ranges::stable_sort(packs, {}, [](const StoreOrder& order) { return order.package->PriceInUSD; });
        list->Clear();
        FurtherWays::AddAdverts(*list);
        AddStoreTiles<StorePackTile>(*list, packs, {"!!CURRENCY_HARD"}, {.onBought = {this, &UIScreen::CloseScreen}});
        AddStoreTiles<StorePackTile>(*list, conversions, {"!!STORE_SHELF_TRADES"}, {}, static_cast<int>(packs.size()));
    }

    Ref<Label> softCurrencyLabel, hardCurrencyLabel;
    Ref<TileList> list;
    Ref<StoreShelves> shelves;
};

ScreenInfo MakeGoldUpsellSample() {
    SampleStore::Ensure();
    return ScreenInfo().Add("amountReq", 12500);
}

}  // namespace

SCREEN("frontEnd_store_goldupsell", GoldUpsellPopup, MakeGoldUpsellSample);
SCREEN("UI_FrontEnd_Rotating_Store", TicketStorePopupController, MakeGoldUpsellSample);
SCREEN("frontEnd_currency_purchase", CurrencyPurchaseScreen, MakeGoldUpsellSample);
