#include "store/StoreConfirmModals.h"

#include "store/contracts/CashContracts.h"
#include "store/offers/OffersDataManager.h"
#include "store/screens/confirm/StoreDialog.h"
#include "store/tables/StoreData.h"

namespace {

constexpr char contractScreenName[] = "frontEnd_cash_contract_details";

bool IsOfType(const StoreOrder& order, OfferTypeEnum type) {
    return order.offer && order.offer->OfferType == type;
}

}  // namespace

void StoreConfirmModals::Show(const StoreOrder& order, Completion bought, const PurchaseOrigin& origin) {
    if (!order.package) return bought.Fail();
    if (order.offer) OffersDataManager::Instance()->OfferInteracted(*order.offer);
    const ScreenInfo info = ScreenInfo().Add("order", order);
    if (IsOfType(order, OfferTypeEnum::CashContract)) {
        if (!GRCashContractOffers::Current().IsOfferValid(*order.offer)) return bought.Fail();
        return StoreDialog::Open(contractScreenName, info, bought, origin);
    }
    if (IsOfType(order, OfferTypeEnum::SeasonStore))
        return StoreDialog::Open("frontEnd_store_shards", info, bought, origin);
    if (order.offer || order.IsForMoney()) return StoreDialog::Open("frontEnd_store_detail", info, bought, origin);
    ShowConvertConfirmModal({{order}}, bought, origin);
}

bool StoreConfirmModals::OpenOfferModal(std::string_view offerId, Completion bought, const PurchaseOrigin& origin) {
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer(offerId);
    const StoreOrder order = offer && OffersDataManager::IsFullyActive(*offer) ? StoreOrder::Of(offer) : StoreOrder();
    Show(order, bought, origin);
    return order.package != nullptr;
}

void StoreConfirmModals::ShowConversionItemConfirmModal(const StoreData& package, Completion bought) {
    ShowConvertConfirmModal({{StoreOrder::Of(package)}}, bought);
}

void StoreConfirmModals::ShowConvertConfirmModal(Conversions conversions, Completion bought,
                                                 const PurchaseOrigin& origin) {
    StoreDialog::Open("frontEnd_store_convert", ScreenInfo().Add("conversions", std::move(conversions)), bought,
                      origin);
}

void StoreConfirmModals::ShowActiveContract() {
    StoreDialog::Open(contractScreenName, {}, {}, {});
}
