/*
 * Takes an order from payment to the presentation of its goods. Buy runs the whole path in one
 * routine, while a dialog awaits Pay and later passes the filled Sale to Conclude. Pay handles
 * orders for money through GRIAPManager and the others through CurrencyManager, and in both cases
 * a hold collects what the inventory reports as granted in the meantime. PresentAndAnswer then
 * shows the goods, sends a player with a contract token home, and answers the completion last.
 */
#include "store/Checkout.h"

#include "battle/controller/BattleEvents.h"
#include "battle/level/controller/GRGame.h"
#include "core/params/MiscParams.h"
#include "core/util/Guid.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/Transform.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/TopMenuController.h"
#include "inventory/tables/ConsumableData.h"
#include "loot/flights/ItemTravelManager.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "profile/CurrencyManager.h"
#include "profile/PlayerInfoScript.h"
#include "profile/tables/CurrencyData.h"
#include "store/Upsell.h"
#include "store/contracts/CashContracts.h"
#include "store/offers/OffersDataManager.h"
#include "store/purchase/GRIAPManager.h"
#include "store/tables/StoreData.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using Checkout::Sale;
using Goods = std::vector<RewardEntry>;

std::string GetOfferId(const StoreOrder& order) {
    return order.offer ? order.offer->ID : "";
}

/// Adds whatever the server grants to `goods`, for as long as the hold lasts.
Hold CollectGoods(Goods* goods) {
    // The callback writes through the raw pointer, so the list must outlive the hold. Callers
    // declare the list first and the hold second, because locals are destroyed in reverse order.
    const Callback<const Goods&> collect(GRIAPManager::Instance().Get(), [goods](const Goods& granted) {
        std::ranges::copy_if(granted, std::back_inserter(*goods),
                             [](const RewardEntry& item) { return item.Amount > 0; });
    });
    GRResourceData::Current().onInventoryUpdateCallbackForPresentation.Connect(collect);
    return Hold([collect] {
        // The hold may end after the player's data has been torn down, and then there is nothing
        // to disconnect from.
        if (PlayerInfoScript::HasInstance())
            GRResourceData::Current().onInventoryUpdateCallbackForPresentation.Disconnect(collect);
    });
}

// A boost runs at once, and no update of the inventory tells of it.
Sale MakeSale(const StoreOrder& order, Goods granted) {
    std::ranges::copy_if(order.GetGoods(), std::back_inserter(granted),
                         [](const RewardEntry& item) { return item.ItemRewarded.Boost != nullptr; });
    return {true, std::move(granted), order.GetName()};
}

// The server delivers whatever has been paid for, so the game must not let the player pay for what is not on sale.
// A dialog's own copy of the offer may be older than the last list.
std::string FindObstacle(const StoreOrder& order) {
    // An empty result means that the order may be paid for. An order without an offer has no dates
    // or stock to check.
    if (!order.offer) return {};
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer(order.offer->ID);
    if (!offer || !OffersDataManager::IsFullyActive(*offer)) return "!!STORE_OFFER_GONE";
    return offer->OfferType == OfferTypeEnum::PiggyBank && !offer->IsOfferFull() ? "!!PIGGY_BANK_NOT_FULL" : "";
}

// Looks up the product, checks the offer and then starts the purchase. `sale` is written on
// success alone, so a fresh one stays unpaid after a failed lookup, an obstacle or a failed
// purchase.
Routine PayMoney(StoreOrder order, ProposalContext context, Sale* sale) {
    const std::string productId = order.package->ProductID_Google;
    Outcome outcome = Outcome::Failed;
    co_await Answer([&](Completion found) { GRIAPManager::Instance()->GetProductInfoWithCallback(productId, found); },
                    &outcome);
    if (outcome != Outcome::Done) {
        SimplePopupController::Instance()->ShowMessage("!!PURCHASE_NO_PRODUCTS_TITLE", "!!PURCHASE_NO_PRODUCTS_BODY");
        co_return;
    }
    // This comes after the lookup because the offer can run out during that wait.
    if (const std::string obstacle = FindObstacle(order); !obstacle.empty()) co_return Screens::Refuse(obstacle);

    // The amounts have to be noted before the purchase, which may change them.
    GRResourceData::Current().TrackCurrentShardAmounts();
    Goods goods;
    const Hold collecting = CollectGoods(&goods);
    co_await PlayersAnswer(
        [&](Completion awarded) {
            GRIAPManager::Instance()->PurchaseProduct(productId, order.package->ID, GetOfferId(order), awarded,
                                                      context);
        },
        &outcome);
    if (outcome == Outcome::Done) *sale = MakeSale(order, goods);
}

void TrackBoosters(const StoreOrder& order) {
    const ConsumableData* booster =
        ConsumableDataManager::Instance().GetFromCurrencyId(order.package->CurrencyConvertTo);
    if (!booster) return;
    // During a level the level is told the whole amount at once, and the tracking below is
    // skipped.
    if (const Ref<GRGame> level = GRGame::Instance())
        return level->BoughtPowerup(*booster->ConsumableCurrency, order.amount);
    const std::string transactionId = NewGuid();
    // Pieces are tracked one by one under a shared transaction: an amount of 3 gives three events
    // with the same id.
    for (int i = 0; i < order.amount; ++i)
        Analytics::TrackBoost(booster->ID, Analytics::BoostTrackingType::Purchase, -1, transactionId);
}

// Converts one currency into goods. Where the sale is not presented, just `isPaid` is set and the
// goods stay empty, so Present later returns without a popup.
Routine Convert(StoreOrder order, Sale* sale) {
    // The season store's dialog fills the bar of its shards itself.
    const bool isPresented = order.offer && order.offer->OfferType != OfferTypeEnum::SeasonStore;
    if (isPresented) GRResourceData::Current().TrackCurrentShardAmounts();
    Goods goods;
    const Hold collecting = CollectGoods(&goods);
    Outcome outcome = Outcome::Failed;
    co_await Answer(
        [&](Completion converted) {
            CurrencyManager::ConvertCurrency(order.package->ID, converted, order.amount, GetOfferId(order));
        },
        &outcome);
    sale->isPaid = outcome == Outcome::Done;
    if (!sale->isPaid) co_return;
    if (isPresented) *sale = MakeSale(order, goods);
    TrackBoosters(order);
}

// Adds up all the prices and subtracts what the player holds of the first order's currency, so the
// list must not be empty and should share one currency. Prices of 30 and 50 against 60 held give
// 20 missing; zero or less means that the player can pay.
int CountMissing(const std::vector<StoreOrder>& conversions) {
    int cost = 0;
    for (const StoreOrder& order : conversions) cost += order.GetCost();
    return cost - GRResourceData::Current().GetCurrencyAmount(conversions.front().package->CurrencyConvertFrom);
}

/// One amount of coins, diamonds or hearts is presented well enough by its flight to the top bar.
bool IsShownByCounter(const Goods& goods) {
    // front() needs at least one item, which Present ensures by testing for an empty list first.
    const std::string id = goods.front().GetItemID();
    return goods.size() == 1 &&
           (id == CurrencyIds::SoftCurrency || id == CurrencyIds::HardCurrency || id == CurrencyIds::HealthPack);
}

// The home screen turns the token into a running contract.
Routine GoHomeWithToken() {
    GRCashContractOffers::Current().RemoveOffersForOwnedTokens();
    // The click on the menu waits until input is unlocked.
    co_await Until([] { return !InputLock::IsLocked(); });
    const Ref<BottomMenuController> menus = BottomMenuController::Instance();
    if (menus && UIManager::Instance()->GetScreenCount() > 1) menus->OnClickButton(MenuType::Main);
}

Routine Present(Sale sale) {
    // An unpaid sale has no goods either, so it passes through here without a popup.
    if (sale.goods.empty() || IsShownByCounter(sale.goods)) co_return;
    // The routine goes on once the popup has been popped, so announcements do not compete with it.
    co_await PlayersAnswer([&](Completion collected) {
        UIManager::Instance()->QueuePush("frontEnd_store_purchased",
                                         ScreenInfo().Add("sale", sale).AddPopRoutineCallback(collected), true);
    });
    for (const RewardEntry& item : sale.goods) {
        if (item.GetItemID() == MiscParams::InfiniteHeartsBoostID()) ItemTravelManager::Instance()->AddReward(item);
        const bool isNews = item.ItemRewarded.Poster || CharacterRewardItem::Completes(item);
        // Each announcement is awaited before the next item, so two of them never overlap.
        if (isNews) co_await CharacterRewardItem::Announce(item);
    }
}

Routine AwaitScreens() {
    co_await Until([] { return UIManager::Instance()->IsScreenTransitionIdle(); });
}

Routine PresentAndAnswer(Sale sale, Completion bought) {
    const auto isToken = [](const RewardEntry& item) {
        return item.IsCurrencyType(CurrencyCategoryEnum::CashContractToken);
    };
    // Tokens are taken out of the goods, so the popup does not list them. A sale of nothing but a
    // token shows no popup and goes straight home.
    const bool hasToken = std::erase_if(sale.goods, isToken) > 0;
    co_await AwaitScreens();
    co_await Present(sale);
    if (hasToken) co_await GoHomeWithToken();
    // The popup or the way home may have started a transition, and the buyer's callback must find
    // the screens at rest.
    co_await AwaitScreens();
    sale.isPaid ? bought.Done() : bought.Fail();
}

Routine PayAndConclude(StoreOrder order, PurchaseOrigin origin, Completion bought) {
    const std::vector orders{order};
    Sale sale;
    co_await Checkout::Pay(orders, origin, &sale);
    co_await PresentAndAnswer(sale, bought);
}

}  // namespace

void Checkout::Buy(const StoreOrder& order, Completion bought, const PurchaseOrigin& origin) {
    if (!order.package) return bought.Fail();
    // The routine takes its arguments by value, since the caller's references may be gone before
    // the payment ends.
    UIManager::Instance()->StartRoutine(PayAndConclude(order, origin, bought));
}

Routine Checkout::Pay(std::vector<StoreOrder> orders, PurchaseOrigin origin, Sale* sale) {
    for (const StoreOrder& order : orders) order.TrackProposal(ProposalActionType::accept, origin);
    // The first order decides for the whole list, which must not be empty. The missing amount is
    // counted over all orders together, so that the player is not stopped halfway for lack of
    // funds.
    if (!orders.front().IsForMoney() && CountMissing(orders) > 0) {
        co_await PlayersAnswer([&](Completion bought) {
            Upsell::OfferForMoney(orders.front().package->CurrencyConvertFrom, CountMissing(orders),
                                  "!!CURRENCY_CASH_CONVERT", bought, origin.context);
        });
        // The balance is counted again instead of relying on the upsell's answer. If something is
        // still missing, `sale` is left untouched and nothing is converted.
        if (CountMissing(orders) > 0) co_return;
    }

    const Ref<TopMenuController> topBar = TopMenuController::Instance();
    if (topBar && origin.tile) topBar->SetOverrideFromTransform(origin.tile->GetTransform().GetPosition());
    for (const StoreOrder& order : orders) {
        if (order.IsForMoney()) {
            co_await PayMoney(order, origin.context, sale);
        } else {
            co_await Convert(order, sale);
        }
        if (!sale->isPaid) co_return;
    }
}

void Checkout::Conclude(Sale sale, Completion bought) {
    UIManager::Instance()->StartRoutine(PresentAndAnswer(std::move(sale), bought));
}
