#include "superstars/HealingManager.h"

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "engine/base/WhenDone.h"
#include "mail/notifications/IReminders.h"
#include "modes/events/IEventCalendar.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/HealingRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/CurrencyManager.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "store/PurchasePrompt.h"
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

void RemindOfFullHearts(IReminders& reminders) {
    reminders.Add(GRResourceData::Current().Timers.GetTimeUntilMaxHealthPack(), DisableNotificationType::HealthMax,
                  "!!LOCAL_PUSH_FULL_HEALTH");
}
REMINDERS(RemindOfFullHearts);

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
    Completion healed;
};

void BuyPacksAndHeal(const PackPurchase& purchase) {
    if (purchase.packCount == 0) return purchase.heal();
    const StoreData* offer = FindPackOffer();
    if (!offer) return purchase.healed.Fail();
    const int cost = offer->GetFromAmount(purchase.packCount);
    if (GRResourceData::Current().HardCurrency() < cost) {
        const UpsellJob diamonds{.currencyId = CurrencyIds::HardCurrency,
                                 .amountCost = cost,
                                 .actionText = "!!CURRENCY_CASH_HEALTHPACK_PURCHASE",
                                 .analytics = {ProposalLocationType::roster, "revive"}};
        return diamonds.Start(WhenDone([purchase] { purchase.startOver(); }));
    }

    const Completion bought(
        [purchase](Outcome outcome) { outcome == Outcome::Done ? purchase.heal() : purchase.healed.Fail(); });
    CurrencyManager::ConvertCurrency(offer->ID, bought, purchase.packCount);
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

void HealingManager::HealWrestlerWithOnePack(const WrestlerItem& wrestler, Completion healed) {
    MakeOp(HealWrestlerRequest{wrestler.Form->ID}, std::move(healed))->ExecuteBlocking();
}

void HealingManager::HealWrestlerWithHealthPacks(const WrestlerItem& wrestler, Completion healed) {
    if (GetNumHealthPacksNeedingToBePurchasedForFullHP(wrestler) > 0) return healed.Fail();
    MakeOp(HealWrestlerMaxRequest{wrestler.Form->ID}, std::move(healed))->ExecuteBlocking();
}

void HealingManager::HealWrestlerListWithHealthPacks(const std::vector<WrestlerPtr>& wrestlers, Completion healed) {
    if (CountMissingPacks(wrestlers) > 0) return healed.Fail();
    HealWrestlerListMaxRequest request;
    for (const WrestlerPtr& wrestler : wrestlers) {
        if (wrestler) request.wrestlerIds.push_back(wrestler->Form->ID);
    }
    MakeOp(request, std::move(healed))->ExecuteBlocking();
}

void HealingManager::OfferPacks(int count, std::string_view patient, Completion bought) {
    const StoreData* offer = FindPackOffer();
    if (!offer) return bought.Fail();
    const int cost = offer->GetFromAmount(count);
    const PurchasePrompt prompt{
        .title = "!!Wrestler_Resurrect",
        .question = FillText("!!HEAL_BUY_PACKS", {{"cost", cost}, {"count", count}, {"name", patient}}),
        .cost = cost,
        .actionText = "!!CURRENCY_CASH_HEALTHPACK_PURCHASE",
        .analytics = {ProposalLocationType::roster, "revive"}};
    prompt.Show([=] { CurrencyManager::ConvertCurrency(offer->ID, bought, count); });
}

void HealingManager::HealWrestlerWithHealthPacksAndHardCurrency(WrestlerPtr wrestler, Completion healed) {
    BuyPacksAndHeal({.packCount = GetNumHealthPacksNeedingToBePurchasedForFullHP(*wrestler),
                     .heal = [=] { HealWrestlerWithHealthPacks(*wrestler, healed); },
                     .startOver = [=] { HealWrestlerWithHealthPacksAndHardCurrency(wrestler, healed); },
                     .healed = healed});
}

void HealingManager::HealWrestlerListWithHealthPacksAndHardCurrency(std::vector<WrestlerPtr> wrestlers,
                                                                    Completion healed) {
    BuyPacksAndHeal({.packCount = CountMissingPacks(wrestlers),
                     .heal = [=] { HealWrestlerListWithHealthPacks(wrestlers, healed); },
                     .startOver = [=] { HealWrestlerListWithHealthPacksAndHardCurrency(wrestlers, healed); },
                     .healed = healed});
}
