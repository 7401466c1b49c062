// The small popups before and after a purchase.

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileSimple.h"
#include "store/SampleStore.h"
#include "store/offers/OffersDataManager.h"
#include "store/screens/confirm/StoreDialog.h"
#include "store/tables/StoreData.h"
#include "store/tiles/OfferHero.h"
#include "store/tiles/StoreOfferBonusTile.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Says in its "title" and "detail" what the player lacks, and sells the "order" that covers it. One without a package
/// leaves only the words.
class StorePackOfferPopup : public StoreDialog {
public:
    void Describe(Fields& f) override {
        StoreDialog::Describe(f);
        FIELDS(f, descLabel, cashGroupObject, hero, goodsList);
    }

private:
    void Populate(const ScreenInfo& info) override {
        const StoreOrder order = info.Get<StoreOrder>("order");
        SetTitle(info.Get<std::string>("title"));
        descLabel->SetText(info.Get<std::string>("detail"));
        cashGroupObject->SetActive(order.package);
        if (!order.package) return;
        orders = {order};
        hero->Show(order);
        goodsList->DestroyChildren();
        for (const RewardEntry& item : order.GetGoods()) StoreOfferBonusTile::Add(goodsList, item);
    }

    Ref<Label> descLabel;
    Ref<SceneObject> cashGroupObject;
    Ref<OfferHero> hero;
    Ref<SceneObject> goodsList;
};

/// Presents the goods of its "sale".
class PurchasedGoodsPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, prizes);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const Checkout::Sale sale = info.Get<Checkout::Sale>("sale");
        SetTitle(sale.title);
        goods = sale.goods;
        co_await PopupContentScreen::PushRoutine(info);
    }

    void PostPush() override {
        PopupContentScreen::PostPush();
        for (const RewardEntry& item : goods) ItemTileSimple::CreateItemTileSimple(prizes)->Populate(item.GetKept());
    }

private:
    Ref<SceneObject> prizes;
    std::vector<RewardEntry> goods;
};

/// Tells a player who lacks "cost" tokens that levels hold them. "hide_play" leaves out the plate that leads there.
class UISimplePopupHardCurrency : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, bodyText, playButton);
        ACTIONS(f, OnClickContinue);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const int cost = info.TryGet<int>("cost");
        const char* several = cost > 1 ? "!!NEED_X_TOKENS_TO_COMPLETE_TASK" : "!!NOT_ENOUGH_SKULL_TO_PURCHASE";
        bodyText->SetText(FillText(cost == 1 ? "!!NEED_1_TOKEN_TO_COMPLETE_TASK" : several, {cost}));
        playButton->SetActive(!info.KeyExists("hide_play"));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void OnClickContinue() {
        if (IsClosing()) return;
        CloseScreen();
        Neighbour<IBottomBar>().OnClickPlayButton();
    }

    Ref<Label> bodyText;
    Ref<SceneObject> playButton;
};

ScreenInfo MakePackSample() {
    SampleStore::Ensure();
    return ScreenInfo()
        .Add("title",
             FillText("!!GACHA_NOT_ENOUGH_CURRENCY", {{"currency", RewardEntry("HardCurrency").DisplayName()}}))
        .Add("detail", FillText("!!CURRENCY_NEED_CASH_PROMPT", {120, FillText("!!CURRENCY_CASH_CONTINUE_BATTLE", {})}))
        .Add("order", StoreOrder::Of(*StoreDataManager::Instance().GetData("Diamonds_440")));
}

ScreenInfo MakeGoodsSample() {
    SampleStore::Ensure();
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer("Storm");
    return ScreenInfo().Add("sale", Checkout::Sale{true, offer->GetGoods(), offer->StoreItemName});
}

ScreenInfo MakeTokenSample() {
    return ScreenInfo().Add("cost", 3);
}

}  // namespace

SCREEN("frontEnd_store_pack_popup", StorePackOfferPopup, MakePackSample);
SCREEN("frontEnd_store_purchased", PurchasedGoodsPopup, MakeGoodsSample);
SCREEN("simplePopup_hardCurrency", UISimplePopupHardCurrency, MakeTokenSample);
