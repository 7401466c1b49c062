#include "superstars/HealingManager.h"

#include "core/params/MiscParams.h"
#include "modes/events/IEventCalendar.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/HealingRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/CurrencyManager.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "store/Upsell.h"
#include "store/tables/StoreData.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

void OnWrestlerHealed(const WrestlerHealedMessage& message) {
    JsonArray records;
    records.push_back(message.wrestler);
    GRResourceData::Current().ProcessUpdateWrestlers(records);
}
MESSAGE_HANDLER(OnWrestlerHealed);

void OnWrestlersHealed(const WrestlersHealedMessage& message) {
    GRResourceData::Current().ProcessUpdateWrestlers(message.wrestlers);
}
MESSAGE_HANDLER(OnWrestlersHealed);

void ReportFailure(const MessageCallback& callback) {
    if (callback) callback(false, {});
}

const StoreData* FindPackOffer() {
    return StoreDataManager::Instance().GetData(MiscParams::Upsell_HealthPack(), AllowNull);
}

int CountMissingPacks(const std::vector<WrestlerPtr>& wrestlers) {
    int required = 0;
    for (const WrestlerPtr& wrestler : wrestlers) {
        if (wrestler) required += wrestler->GetRequiredHealthPackCountToMaxHealth();
    }
    return std::max(required - HealingManager::GetPacksAtHand(), 0);
}

/// One attempt to buy the packs that a heal lacks.
struct PackPurchase {
    int packCount = 0;
    std::function<void()> heal;
    /// Runs after the player has bought hard currency, when the packs must be counted anew.
    std::function<void()> startOver;
    MessageCallback callback;
};

void BuyPacksAndHeal(const PackPurchase& purchase) {
    if (purchase.packCount == 0) return purchase.heal();
    const StoreData* offer = FindPackOffer();
    if (!offer) return ReportFailure(purchase.callback);
    const int cost = offer->GetFromAmount(purchase.packCount);
    if (GRResourceData::Current().HardCurrency() < cost) {
        const UpsellJob diamonds{.currencyId = CurrencyIds::HardCurrency,
                                 .amountCost = cost,
                                 .actionText = "!!CURRENCY_CASH_HEALTHPACK_PURCHASE",
                                 .analytics = {ProposalLocationType::roster, "revive"}};
        return diamonds.Start(Completion([purchase](Outcome outcome) {
            if (outcome == Outcome::Done) purchase.startOver();
        }));
    }

    const auto onBought = [purchase](bool success, const JsonObject&) {
        success ? purchase.heal() : ReportFailure(purchase.callback);
    };
    CurrencyManager::ConvertCurrency(offer->ID, onBought, purchase.packCount);
}

}  // namespace

bool HealingManager::IsFree() {
    return Neighbour<IEventCalendar>().GetInfiniteHeartsSecondsLeft() > 0;
}

int HealingManager::GetPacksAtHand() {
    return IsFree() ? std::numeric_limits<int>::max() : GRResourceData::Current().HealthPack();
}

int HealingManager::GetTotalNumHealthPacksRequiredForFullHP(const WrestlerItem& wrestler) {
    return wrestler.GetRequiredHealthPackCountToMaxHealth();
}

int HealingManager::GetNumHealthPacksNeedingToBePurchasedForFullHP(const WrestlerItem& wrestler, int packsOwned) {
    if (packsOwned == -1) packsOwned = GetPacksAtHand();
    return std::max(wrestler.GetRequiredHealthPackCountToMaxHealth() - packsOwned, 0);
}

int HealingManager::GetHCAmountRequiredForFullHP(const WrestlerItem& wrestler, int packsOwned) {
    const StoreData* offer = FindPackOffer();
    return offer ? offer->GetFromAmount(GetNumHealthPacksNeedingToBePurchasedForFullHP(wrestler, packsOwned)) : 0;
}

void HealingManager::HealWrestlerWithOnePack(const WrestlerItem& wrestler, MessageCallback callback) {
    MakeOp(HealWrestlerRequest{wrestler.Form->ID}, std::move(callback))->ExecuteBlocking();
}

void HealingManager::HealWrestlerWithHealthPacks(const WrestlerItem& wrestler, MessageCallback callback) {
    if (GetNumHealthPacksNeedingToBePurchasedForFullHP(wrestler) > 0) return ReportFailure(callback);
    MakeOp(HealWrestlerMaxRequest{wrestler.Form->ID}, std::move(callback))->ExecuteBlocking();
}

void HealingManager::HealWrestlerListWithHealthPacks(const std::vector<WrestlerPtr>& wrestlers,
                                                     MessageCallback callback) {
    if (CountMissingPacks(wrestlers) > 0) return ReportFailure(callback);
    HealWrestlerListMaxRequest request;
    for (const WrestlerPtr& wrestler : wrestlers) {
        if (wrestler) request.wrestlerIds.push_back(wrestler->Form->ID);
    }
    MakeOp(request, std::move(callback))->ExecuteBlocking();
}

void HealingManager::HealWrestlerWithHealthPacksAndHardCurrency(WrestlerPtr wrestler, MessageCallback callback) {
    BuyPacksAndHeal({.packCount = GetNumHealthPacksNeedingToBePurchasedForFullHP(*wrestler),
                     .heal = [=] { HealWrestlerWithHealthPacks(*wrestler, callback); },
                     .startOver = [=] { HealWrestlerWithHealthPacksAndHardCurrency(wrestler, callback); },
                     .callback = callback});
}

void HealingManager::HealWrestlerListWithHealthPacksAndHardCurrency(std::vector<WrestlerPtr> wrestlers,
                                                                    MessageCallback callback) {
    BuyPacksAndHeal({.packCount = CountMissingPacks(wrestlers),
                     .heal = [=] { HealWrestlerListWithHealthPacks(wrestlers, callback); },
                     .startOver = [=] { HealWrestlerListWithHealthPacksAndHardCurrency(wrestlers, callback); },
                     .callback = callback});
}
