// The offers, the season store, and what is bought for one currency of the game with another.

#include "core/time/ServerClock.h"
#include "net/protocol/StoreRecords.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "server/frame/ServerConfig.h"
#include "server/profile/StoredPlayer.h"
#include "server/store/PlayerOffers.h"
#include "store/rules/SeasonClock.h"
#include "store/tables/StoreData.h"
#include "store/tables/StoreParams.h"

namespace {

// A player who could set his own fill or stock would need no store.
void RequireDeveloper(const Call& call) {
    if (!call.config.hasTestControls) Refuse(ErrorCode::NotNow);
}

void RequireSeason(std::string_view offerType) {
    if (offerType != GetEnumName(OfferTypeEnum::SeasonStore)) Refuse(ErrorCode::BadRequest);
}

int GetPeriodStart() {
    return static_cast<int>(SeasonClock::GetPeriodStart(QZUtils::EpochTime()));
}

OffersMessage GetOffers(Call& call, const GetOffersRequest&) {
    return {PlayerOffers::Of(call).Describe(), SeasonClock::GetSeasonStoreRefreshTimer(GetPeriodStart())};
}
HANDLER(GetOffers);

StoreOfferStateRequest::Reply StoreOfferState(Call& call, const StoreOfferStateRequest& request) {
    if (request.fillAmount) RequireDeveloper(call);
    if (request.isClicked && request.isClicked->size() != request.offerIds.size()) Refuse(ErrorCode::BadRequest);
    PlayerOffers& offers = PlayerOffers::Of(call);
    for (size_t i = 0; i < request.offerIds.size(); ++i) {
        if (request.isClicked) offers.MarkSeen(request.offerIds[i], (*request.isClicked)[i]);
        if (request.fillAmount) offers.SetFill(request.offerIds[i], *request.fillAmount);
    }
    return {};
}
HANDLER(StoreOfferState);

ResetOfferStateRequest::Reply ResetOfferState(Call& call, const ResetOfferStateRequest& request) {
    RequireDeveloper(call);
    for (const std::string& offerId : request.offerIds) PlayerOffers::Of(call).Reset(offerId);
    return {};
}
HANDLER(ResetOfferState);

LimitedOffersMessage GetLimitedOffers(Call& call, const GetLimitedOffersRequest& request) {
    RequireSeason(request.offerType);
    return {PlayerOffers::Of(call).Describe(OfferTypeEnum::SeasonStore), GetPeriodStart()};
}
HANDLER(GetLimitedOffers);

LimitedOffersRefreshedMessage RefreshLimitedOffers(Call& call, const RefreshLimitedOffersRequest& request) {
    RequireSeason(request.offerType);
    const StoreParams::Values& params = StoreParams::Get();
    if (!params.SeasonStoreShowRefresh) Refuse(ErrorCode::NotNow);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "Buy");
    player.Charge(params.SeasonStoreRefreshCurrencyID, params.SeasonStoreRefreshCurrencyAmount);
    PlayerOffers& offers = PlayerOffers::Of(call);
    offers.RollSeason();
    JsonArray drawn = offers.Describe(OfferTypeEnum::SeasonStore);
    if (drawn.empty()) Refuse(ErrorCode::NotNow);
    return {std::move(drawn)};
}
HANDLER(RefreshLimitedOffers);

bool HasSmallerPackage(const StoreData& package) {
    return std::ranges::any_of(StoreDataManager::Instance().GetDatabase(), [&](const StoreData* other) {
        return other->CurrencyConvertFrom == package.CurrencyConvertFrom &&
               other->CurrencyConvertTo == package.CurrencyConvertTo &&
               other->CurrencyCountTo < package.CurrencyCountTo;
    });
}

// Only the smallest package of its kind is sold in parts, or any amount could be had at a large package's discount.
void SellAmount(Call& call, const StoreData& package, int amount) {
    if (PlayerOffers::IsOnlyForOffers(package)) Refuse(ErrorCode::BadRequest);
    if (amount < package.CurrencyCountTo && HasSmallerPackage(package)) Refuse(ErrorCode::BadRequest);
    StoredPlayer::Of(call).Charge(package.CurrencyConvertFrom, package.GetFromAmount(amount));
    StoredPlayer::Of(call).Grant(package.CurrencyConvertTo, amount);
}

void SellOffer(Call& call, const StoreData& package, std::string_view offerId, int amount) {
    const OffersData offer = PlayerOffers::Of(call).RequireOnSale(offerId);
    if (offer.hardCurrencyPackageID != package.ID || amount != package.CurrencyCountTo) Refuse(ErrorCode::BadRequest);
    StoredPlayer::Of(call).Charge(package.CurrencyConvertFrom, package.GetFromAmount(amount));
    PlayerOffers::Of(call).Deliver(offer);
}

CurrencyConvertedMessage ConvertCurrency(Call& call, const ConvertCurrencyRequest& request) {
    const StoreData& package = RequireRow<StoreDataManager>(request.packageId);
    const bool isConversion = package.CurrencyConvertFrom != StoreData::realMoney && package.CurrencyCountFrom > 0 &&
                              package.CurrencyCountTo > 0;
    if (!isConversion) Refuse(ErrorCode::BadRequest);
    const bool isOnSale =
        package.StartDate == zeroDateTime ||
        StoreDataManager::IsDateTimeActive(QZUtils::ServerTimeUtc(), package.StartDate, package.Duration);
    if (!isOnSale) Refuse(ErrorCode::NotNow);

    const int amount = request.overrideToAmount > 0 ? request.overrideToAmount : package.CurrencyCountTo;
    const std::string transactionId = StoredPlayer::Of(call).BeginTransaction("buy", "Buy").id;
    request.offerId.empty() ? SellAmount(call, package, amount) : SellOffer(call, package, request.offerId, amount);
    return {package.ID, transactionId, request.offerId};
}
HANDLER(ConvertCurrency);

/// Lets a play or a test fill a piggy bank: `server give Fill_PiggyBank 300`.
bool GiveFill(Call& call, const std::string& itemId, int amount) {
    constexpr std::string_view prefix = "Fill_";
    if (!itemId.starts_with(prefix)) return false;
    PlayerOffers::Of(call).SetFill(itemId.substr(prefix.size()), amount);
    call.Send(GetOffers(call, {}));
    return true;
}
ON_GIFT(GiveFill);

}  // namespace
