#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "store/SampleStore.h"
#include "store/offers/OffersDataManager.h"
#include "store/screens/confirm/StoreDialog.h"
#include "store/tiles/StoreOfferBonusTile.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Advertises its "offer" by the first of its goods, and lists the others below. For a deep link that ends in "buy" it
/// presses its own plate; the platform's store still asks the player.
class SalesOfferPopupController : public StoreDialog {
public:
    void Describe(Fields& f) override {
        StoreDialog::Describe(f);
        FIELDS(f, OfferDescription, largeTile, largeName, plusText, TileGrid);
    }

    // Only an offer for money is bought unasked, because nothing else would ask before it is paid.
    void OnFrame() override {
        if (!popupFrame || orders.empty()) return;
        if (std::exchange(orders[0].offer->AutoClickBuyButton, false) && orders[0].IsForMoney()) OnClickBuy();
    }

private:
    void Populate(const ScreenInfo& info) override {
        const OfferPtr offer = info.Get<OfferPtr>("offer");
        const std::vector<RewardEntry> goods = offer->GetGoods();
        const bool isSold = offer->GetPackage() && !goods.empty();
        SetTitle(offer->StoreItemName);
        largeTile->GetObject().GetParent()->SetActive(isSold);
        plusText->SetActive(isSold && goods.size() > 1);
        if (!isSold) return OfferDescription->SetTemplateText("!!PURCHASE_NO_PRODUCTS_BODY");

        orders = {StoreOrder::Of(offer)};
        OfferDescription->SetText(offer->StoreItemDescription.empty() ? offer->StoreItemTagline
                                                                      : offer->StoreItemDescription);
        largeTile->noRedirect = true;
        largeTile->Populate(goods[0], ItemNumberOrientation::None);
        largeName->SetText(goods[0].Amount > 1 ? FillText("{0}", {goods[0].Amount}) : goods[0].GetItemName());
        for (size_t i = 1; i < goods.size(); ++i) StoreOfferBonusTile::Add(TileGrid, goods[i]);
    }

    Ref<Label> OfferDescription;
    Ref<ItemTileScript> largeTile;
    Ref<Label> largeName;
    Ref<SceneObject> plusText, TileGrid;
};

ScreenInfo MakeSalesOfferSample() {
    SampleStore::Ensure();
    return ScreenInfo().Add("offer", OffersDataManager::Instance()->FindOffer("Storm"));
}

}  // namespace

SCREEN("frontEnd_sales_offer", SalesOfferPopupController, MakeSalesOfferSample);
