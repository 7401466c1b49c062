/*
 * A level-up takes one of two routes. In the tutorial the costs, experience and healing are
 * applied to the local inventory at once. Afterwards a request goes to the server: its callback
 * only settles `raised`, while the changed wrestler arrives in a message of its own, which updates
 * the inventory.
 */
#include "roster/LevelUpRequest.h"

#include "net/api/MessageHandlers.h"
#include "net/protocol/LevelUpRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/EconomyEvents.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

void OnWrestlerLeveledUp(const WrestlerLeveledUpMessage& message) {
    GRResourceData& inventory = GRResourceData::Current();
    // The inventory takes a list, so the single record is wrapped. This comes before the lookup,
    // so that the tracking sees the updated wrestler.
    inventory.ProcessUpdateWrestlers(JsonArray(1, message.wrestler));
    if (const WrestlerPtr wrestler = inventory.GetWrestler(QZUtils::LoadString(message.wrestler, "ID", "")))
        Analytics::TrackCharacterLevelup(*wrestler, inventory.OnGoingTransactionID);
}
MESSAGE_HANDLER(OnWrestlerLeveledUp);

void TutorialLevelUp(const WrestlerPtr& wrestler, std::span<const LevelUp::XpItem> items) {
    GRResourceData& inventory = GRResourceData::Current();
    const GRAnalyticsTransaction transaction("progression", "Superstar Level Up", {{"context", wrestler->Form->ID}});
    const int xp = LevelUp::GetUsedXp(items);
    // The price is worked out from the wrestler as he is before AddXp changes him.
    inventory.ConsumeCurrencyFromInventoryLocal("SoftCurrency", LevelUp::GetCost(*wrestler, xp), transaction);
    for (const LevelUp::XpItem& item : items)
        inventory.ConsumeCurrencyFromInventoryLocal(item.currency->ID, item.used, transaction);
    LevelUp::AddXp(*wrestler, xp);
    // An injured wrestler gets the experience but stays injured.
    if (!wrestler->IsInjured()) wrestler->RestoreFullHealth();
    // Raised last, so that listeners find the items spent and the experience added.
    inventory.onWrestlerUpdated.Raise(wrestler);
}

}  // namespace

void LevelUpWrestler(const WrestlerPtr& wrestler, std::span<const LevelUp::XpItem> items, Completion raised) {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) {
        TutorialLevelUp(wrestler, items);
        return raised.Done();
    }
    // Taken before the request is sent, while the wrestler still has his old stats.
    Analytics::TakeCharacterStatsSnapshot(*wrestler);
    Analytics::SetCharacterUpgradeCost(LevelUp::GetCost(*wrestler, LevelUp::GetUsedXp(items)));
    GRResourceData::Current().OnGoingTransactionSubType = wrestler->Form->ID;
    // The callback holds its own copy of `raised`, since the answer may come after this function
    // has returned.
    MakeOp(LevelUpWrestlerRequest{wrestler->Form->ID, LevelUp::GetUsedAmounts(items)}, [raised](bool succeeded,
                                                                                                const JsonObject&) {
        succeeded ? raised.Done() : raised.Fail();
    })->ExecuteBlocking();
}
