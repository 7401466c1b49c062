#include "store/StoreOrder.h"

#include "core/text/FillText.h"
#include "profile/inventory/GRResourceData.h"
#include "store/purchase/GRIAPManager.h"
#include "store/tables/StoreData.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr char digits[] = "0123456789";

/// Keeps the symbol of `price` and puts another number beside it.
std::string ReplaceNumber(std::string price, int cents) {
    const size_t first = price.find_first_of(digits);
    if (first == std::string::npos) return {};
    const std::string dollars = QelIAPPriceFormatter::FormatCents(cents);
    return price.replace(first, price.find_last_of(digits) + 1 - first, dollars.substr(dollars.find_first_of(digits)));
}

int GetOriginalUsCents(const StoreOrder& order) {
    if (order.offer) return order.offer->StoreItemSlashOutPrice ? order.offer->StoreItemOriginalPrice : 0;
    const StoreData* replaced = StoreDataManager::Instance().GetData(order.package->ReplacePackageID, AllowNull);
    return replaced ? replaced->PriceInUSD : 0;
}

}  // namespace

StoreOrder StoreOrder::Of(const StoreData& package) {
    return {&package, package.CurrencyCountTo};
}

StoreOrder StoreOrder::Of(OfferPtr offer) {
    const StoreData* package = offer->GetPackage();
    return {package, package ? package->CurrencyCountTo : 0, std::move(offer)};
}

bool StoreOrder::IsForMoney() const {
    return package->CurrencyConvertFrom == StoreData::realMoney;
}

int StoreOrder::GetCost() const {
    return package->GetFromAmount(amount);
}

std::vector<RewardEntry> StoreOrder::GetGoods() const {
    if (offer) return offer->GetGoods();
    const std::optional<RewardEntry> currency = RewardEntry::TryMake(package->CurrencyConvertTo, amount);
    return currency ? std::vector{*currency} : std::vector<RewardEntry>();
}

std::string StoreOrder::GetName() const {
    return offer && !offer->StoreItemName.empty() ? offer->StoreItemName : package->Name;
}

std::string StoreOrder::GetPicture() const {
    if (offer && !offer->StoreItemImage.empty()) return offer->StoreItemImage;
    if (!package->PackageImage.empty()) return package->PackageImage;
    const std::vector<RewardEntry> goods = GetGoods();
    return goods.empty() ? "loot/trunk" : goods.front().GetIconPath();
}

std::string StoreOrder::DescribeStock() const {
    if (!offer || !offer->showStock) return {};
    // Some servers tell only what is left.
    const int stockMax = std::max(offer->stockMax, offer->stock);
    return FillText(stockMax == 1 ? "!!STORE_ONE_TIME" : "!!STORE_STOCK_AVAILABLE", {offer->stock, stockMax});
}

std::string StoreOrder::GetOriginalPriceText() const {
    const QelIAPProduct* product = GRIAPManager::Instance()->getProduct(package->ProductID_Google);
    const int64_t original = GetOriginalUsCents(*this);
    if (!product || product->priceInCentsUsd <= 0 || original <= product->priceInCentsUsd) return {};
    return ReplaceNumber(GRIAPManager::Instance()->GetPriceText(*package),
                         static_cast<int>(original * product->priceInCents / product->priceInCentsUsd));
}

void StoreOrder::ShowPrice(PricePlate& plate) const {
    plate.SetRank(IsForMoney() ? UIButtonAction::Positive : UIButtonAction::Special);
    if (IsForMoney()) {
        const std::string price = GRIAPManager::Instance()->GetPriceText(*package);
        return plate.SetPriceText(price.empty() ? "!!BUTTON_BUY" : price);
    }
    const int held = GRResourceData::Current().GetCurrencyAmount(package->CurrencyConvertFrom);
    plate.SetPrice(package->CurrencyConvertFrom, GetCost(), held >= GetCost());
}

void StoreOrder::TrackProposal(ProposalActionType action, const PurchaseOrigin& origin) const {
    const Analytics::Proposal proposal{origin.context, action, origin.order};
    if (!IsForMoney()) return Analytics::TrackProposal_Gold(*package, proposal);
    offer ? Analytics::TrackProposal_Offer(*offer, proposal) : Analytics::TrackProposal_Cash(*package, proposal);
}
