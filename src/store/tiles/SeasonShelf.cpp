#include "store/tiles/SeasonShelf.h"

#include "engine/templates/Fields.h"
#include "profile/inventory/GRResourceData.h"
#include "store/SampleStore.h"
#include "store/SeasonStore.h"
#include "store/tables/StoreParams.h"
#include "store/tiles/StoreTiles.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

void FillSample(SeasonShelf& shelf) {
    SampleStore::Ensure();
    const Ref<SeasonStore> store = shelf.GetObject().AddComponent<SeasonStore>();
    store->Open();
    shelf.Show(store);
}

}  // namespace

SCREEN("store_season_shelf", SeasonShelf, FillSample);

void SeasonShelf::AddTo(TileList& list, Ref<SeasonStore> store) {
    const std::vector<OfferPtr> offers = store->GetOffers();
    if (offers.empty()) return;
    list.Add<SeasonShelf>(std::vector{store}, &SeasonShelf::Show, {.columns = 1});
    const auto fill = [offers, store](StoreSeasonOfferTile& tile, const OfferPtr& offer) {
        tile.Setup(StoreOrder::Of(offer), static_cast<int>(std::ranges::find(offers, offer) - offers.begin()));
        if (store->IsRefreshing()) tile.DisableTile();
    };
    list.Add<StoreSeasonOfferTile>(offers, fill, {.columns = std::min(static_cast<int>(offers.size()), 3)});
}

void SeasonShelf::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, timer, refreshButton, tipButton);
    ACTIONS(f, OnClickSeasonStoreRefreshButton, OnClickSeasonStoreTipButton);
}

void SeasonShelf::Show(Ref<SeasonStore> shownStore) {
    store = shownStore;
    const std::optional<DateTime> end = store->GetNextChange();
    timer->GetObject().SetActive(end.has_value());
    if (end) timer->Start(*end);

    refreshButton->GetObject().SetActive(SeasonStore::OffersPaidRefresh() && !store->IsRefreshing());
    if (!SeasonStore::OffersPaidRefresh()) return;
    const std::string& currencyId = StoreParams::Get().SeasonStoreRefreshCurrencyID;
    const int price = StoreParams::Get().SeasonStoreRefreshCurrencyAmount;
    refreshButton->SetPrice(currencyId, price, GRResourceData::Current().GetCurrencyAmount(currencyId) >= price);
}

void SeasonShelf::OnClickSeasonStoreRefreshButton() {
    store->BuyRefresh();
}

void SeasonShelf::OnClickSeasonStoreTipButton() {
    ToolTip::Show(*tipButton, "!!SEASON_STORE_TIP");
}
