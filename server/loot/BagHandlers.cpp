// The bags that are sold for a currency, and those that a token opens.

#include "core/time/ServerClock.h"
#include "loot/tables/GrabBagData.h"
#include "net/protocol/LootRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "server/loot/Bags.h"
#include "server/profile/StoredPlayer.h"
#include "store/rules/SeasonClock.h"

namespace {

/// What the player has bought since the bags were last restocked.
struct BoughtBags {
    static constexpr std::string_view stateKey = "boughtBags";
    int64_t restockTime = 0;
    std::map<std::string, int> counts = {};

    void Describe(WireFields& f) {
        f("restockTime", restockTime);
        f("counts", counts);
    }
};

/// The bags are restocked together with the season store.
std::map<std::string, int>& GetBoughtBags(Call& call) {
    BoughtBags& bought = call.State<BoughtBags>();
    const int64_t restockTime = SeasonClock::GetPeriodStart(QZUtils::EpochTime());
    if (bought.restockTime != restockTime) bought = {.restockTime = restockTime};
    return bought.counts;
}

bool IsOnSale(const GrabBagData& bag) {
    const bool holdsSomething = bag.PullCountMax > 0 && !bag.BagPoolIDs.empty();
    return holdsSomething && bag.Currency && !bag.IsTokenBag() && bag.Sale.end && bag.Sale.IsOpen();
}

GrabBagPurchasableData DescribeTokenBag(Call& call, const GrabBagData& bag) {
    return {
        .bagID = bag.ID, .remainingStock = StoredPlayer::Of(call).GetCurrencyAmount(bag.Currency->ID), .isToken = true};
}

GrabBagPurchasableData DescribeSale(Call& call, const GrabBagData& bag) {
    const std::chrono::seconds start(SeasonClock::GetPeriodStart(QZUtils::EpochTime()));
    const DateTime nextRestock(start + std::chrono::seconds(SeasonClock::GetPeriodSeconds()));
    return {.bagID = bag.ID,
            .remainingStock = std::max(bag.Stock - GetBoughtBags(call)[bag.ID], 0),
            .EndDate = std::min(*bag.Sale.end, nextRestock)};
}

PurchasableBagsMessage GetPurchasableBags(Call& call, const GetPurchasableBagsRequest& request) {
    PurchasableBagsMessage offers;
    for (const GrabBagData* bag : GrabBagDataManager::Instance().GetDatabase()) {
        if (request.isStore && !bag->ShowInStore) continue;
        if (request.useToken ? bag->IsTokenBag() : IsOnSale(*bag)) {
            const auto offer = request.useToken ? DescribeTokenBag(call, *bag) : DescribeSale(call, *bag);
            offers.bags.push_back(WriteJson(offer.ToJson()));
        }
    }
    return offers;
}
HANDLER(GetPurchasableBags);

/// Returns how many more of them the player can buy.
int BuyBags(Call& call, const GrabBagData& bag, int count) {
    if (!IsOnSale(bag)) Refuse(ErrorCode::NotNow);
    int& bought = GetBoughtBags(call)[bag.ID];
    if (count > bag.Stock - bought) Refuse(ErrorCode::LimitReached);
    StoredPlayer::Of(call).Charge(bag.Currency->ID, int64_t{bag.Cost} * count);
    return bag.Stock - (bought += count);
}

/// Returns how many more of them the player can open. A token never expires, whatever the bag's sale window says.
int TakeTokens(Call& call, const GrabBagData& bag, int count) {
    if (!bag.IsTokenBag()) Refuse(ErrorCode::BadRequest);
    StoredPlayer::Of(call).Charge(bag.Currency->ID, count);
    return StoredPlayer::Of(call).GetCurrencyAmount(bag.Currency->ID);
}

BagsOpenedMessage OpenBag(Call& call, const OpenBagRequest& request) {
    const GrabBagData& bag = RequireRow<GrabBagDataManager>(request.bagId);
    if (request.amount < 1) Refuse(ErrorCode::BadRequest);
    if (request.amount > OpenBagRequest::mostBags) Refuse(ErrorCode::LimitReached);
    StoredPlayer& player = StoredPlayer::Of(call);
    BagsOpenedMessage opened{.transaction =
                                 player.BeginTransaction(request.isBuy ? "buy" : "use", "Grab Bag").ToJson()};
    const int stockLeft = request.useToken ? TakeTokens(call, bag, request.amount) : BuyBags(call, bag, request.amount);
    for (int i = 0; i < request.amount; ++i) {
        for (GrabBagOpenData& content : Bags::Open(player, bag, i, ObtainMethodType::Unknown)) {
            content.remainingStock = stockLeft;
            opened.items.push_back(WriteJson(content.ToJson()));
        }
    }
    return opened;
}
HANDLER(OpenBag);

}  // namespace
