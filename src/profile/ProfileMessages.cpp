// What the server's messages about the account, the amounts and the roster do to the profile.

#include "loot/evolution/EvoSequenceController.h"
#include "loot/rules/RewardEntry.h"
#include "modes/events/IWinStreak.h"
#include "modes/fightcards/IFightCards.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RosterRecords.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/FreshNews.h"
#include "profile/tables/CurrencyData.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "social/factions/IFactions.h"
#include "social/feud/IFeud.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"

namespace {

GRResourceData& Inventory() {
    return GRResourceData::Current();
}

// A message without a transaction is processed with a default one, so the handlers need not tell
// the two cases apart.
GRAnalyticsTransaction ReadTransaction(const std::optional<JsonObject>& json) {
    return json ? GRAnalyticsTransaction::FromServer(*json) : GRAnalyticsTransaction();
}

// The account

void OnPlayerProfile(const PlayerProfileMessage& message) {
    for (const JsonValue& part : message.parts) {
        // Nothing here tells whose data a part holds, so each object is offered to both the win
        // streak and the factions. Parts that are not objects are skipped, as get_object needs
        // one.
        if (!part.is_object()) continue;
        Neighbour<IWinStreak>().LoadWinStreak(part.get_object());
        Neighbour<IFactions>().LoadPlayerPart(part.get_object());
    }
    PlayerInfoScript::SaveGR();
}
MESSAGE_HANDLER(OnPlayerProfile);

void OnBanStatus(const BanStatusMessage& message) {
    GRPlayerData::Current().LoadBanStatus(message.isBanned, message.banType, message.banEnd, message.banReason);
}
MESSAGE_HANDLER(OnBanStatus);

void OnDailyGachaToken(const GetDailyGachaTokenRequest::Reply&) {
    GRPlayerData::Current().ResetDailyGachaRespawnTime();
    // The badges may not exist at this moment. The respawn time is reset before this test, so it
    // does not depend on them.
    if (const auto badges = StackCountManager::Instance()) badges->UpdateStackBubble(StackCountType::Stack_DailyGacha);
}
MESSAGE_HANDLER(OnDailyGachaToken);

void OnUserReset(const ResetUserFromTutorialRequest::Reply&) {
    PlayerInfoScript::SaveGR();
}
MESSAGE_HANDLER(OnUserReset);

void OnRankXP(const RankXPMessage& message) {
    // News that is not fresh is dropped, and the XP held locally stays.
    if (FreshNews::IsFresh(InventoryUpdate::rankXP)) GRPlayerData::Current().RankXP = message.xp;
}
MESSAGE_HANDLER(OnRankXP);

// Amounts. Several messages have the payload and the effect of another, so their handlers are templates.

void ApplyUpdate(const InventoryUpdateMessage& message, const GRAnalyticsTransaction& transaction, bool isPartial) {
    // The inventory is changed before either event is raised, so listeners find the new amounts.
    // The first event tells a partial update from a full one; the second hands on the rewards that
    // the processing returned.
    const auto rewards = Inventory().ProcessUpdateInventory(InventoryUpdate::FromJson(message.update), transaction);
    Inventory().onProcessInventoryUpdate.Raise(isPartial);
    Inventory().onInventoryUpdateCallbackForPresentation.Raise(rewards);
}

void OnInventoryUpdate(const InventoryUpdateMessage& message) {
    GRAnalyticsTransaction transaction = ReadTransaction(message.transaction);
    // The subtype was left by whoever began the transaction. Taking it also clears it, so it
    // labels this one update and not the next.
    transaction.subType = std::exchange(Inventory().OnGoingTransactionSubType, {});
    // Set before the update is applied, so that listeners called from there can already read it.
    Inventory().OnGoingTransactionID = transaction.id;
    ApplyUpdate(message, transaction, true);
}
MESSAGE_HANDLER(OnInventoryUpdate);

void OnFullInventoryUpdate(const FullInventoryUpdateMessage& message) {
    ApplyUpdate(message, ReadTransaction(message.transaction), false);
}
MESSAGE_HANDLER(OnFullInventoryUpdate);

void OnAllCurrency(const AllCurrencyMessage& message) {
    GRResourceData::Amounts amounts(message.amounts.begin(), message.amounts.end());
    // Starts from the server's amounts and puts the local one back wherever the news is not fresh.
    // Say the message has 100 of A and 5 of B, while 80 of A and 9 of B are held and the news
    // about B is not fresh: the result is 100 of A and 9 of B. A held currency that the message
    // leaves out disappears, unless its news is not fresh.
    for (const auto& [currencyId, amount] : Inventory().CurrencyInventory) {
        if (!FreshNews::IsFresh(currencyId)) amounts[currencyId] = amount;
    }
    Inventory().ReplaceCurrencyInventory(std::move(amounts));
}
MESSAGE_HANDLER(OnAllCurrency);

template <class Message>
void SetAmounts(const Message& message) {
    for (const auto& [currencyId, amount] : message.amounts) {
        if (!FreshNews::IsFresh(currencyId)) continue;
        // The amount is set and not added, for an AddCurrencyMessage too: its number is taken as
        // the new total.
        Inventory().SetCurrencyToInventoryLocal(currencyId, amount, GRAnalyticsTransaction::IGNORE);
    }
}

template <class Message>
void SetTimers(const Message& message) {
    SetAmounts(message);
    RegenerationTimers& timers = Inventory().Timers;
    for (const auto& [currencyId, time] : message.times) {
        // The time has a key of its own beside the currency's id, which SetAmounts has used for
        // the amount. Each is judged by itself, so an outdated amount does not hold back a fresh
        // time.
        if (!FreshNews::IsFresh(currencyId + " timer")) continue;
        timers.RegenerationCurrencyTimers[currencyId] = time;
        // The health pack's time is kept in a second place as well, the same one that
        // OnHealthPackTimestamp updates.
        if (currencyId == CurrencyIds::HealthPack) timers.UpdateHealthPackUpdatedTime(time);
    }
}

template <class Message>
void SetPosters(const Message& message) {
    for (const auto& [posterId, count] : message.counts) {
        const PosterData* poster = PosterDataManager::Instance().GetData(posterId, AllowNull);
        // A poster that is missing from the client's table is skipped, and the rest of the message
        // still counts.
        if (poster && FreshNews::IsFresh(posterId)) Inventory().LoadPosterCount(*poster, count);
    }
}

// Registers the template handlers while static objects are set up; nothing reads the constant
// itself. The calls are chained with &&, so each one runs only if the one before returned true.
[[maybe_unused]] const bool sharedHandlersAreKnown =
    MessageHandlers::Add(SetAmounts<CurrencyMessage>) && MessageHandlers::Add(SetAmounts<AddCurrencyMessage>) &&
    MessageHandlers::Add(SetAmounts<SetCurrencyMessage>) &&
    MessageHandlers::Add(SetTimers<RegenerationTimersMessage>) &&
    MessageHandlers::Add(SetTimers<AllRegenerationTimersMessage>) && MessageHandlers::Add(SetPosters<PostersMessage>) &&
    MessageHandlers::Add(SetPosters<AddPostersMessage>) && MessageHandlers::Add(SetPosters<AllPostersMessage>);

void OnHealthPackTimestamp(const HealthPackTimestampMessage& message) {
    Inventory().Timers.UpdateHealthPackUpdatedTime(message.time);
}
MESSAGE_HANDLER(OnHealthPackTimestamp);

// Weapons and superstars

void OnAllWeapons(const AllWeaponsMessage& message) {
    Inventory().DeserializeWeapons(message.weapons);
}
MESSAGE_HANDLER(OnAllWeapons);

void OnWeaponLimit(const WeaponLimitMessage& message) {
    Inventory().WeaponInventorySpace = message.limit;
}
MESSAGE_HANDLER(OnWeaponLimit);

void ApplyRoster(const JsonArray& records) {
    // The roster has to be replaced first: the listeners, the feud and the fight cards refresh
    // after it and would otherwise work from the old superstars.
    Inventory().DeserializeWrestlers(records);
    Inventory().onGetAllWrestlers.Raise();
    Neighbour<IFeud>().RefreshFeudRoster();
    Neighbour<IFightCards>().RefreshWrestlerListInFightCards();
    Analytics::TrackRemoteVarsRoster();
}

void OnAllWrestlers(const AllWrestlersMessage& message) {
    ApplyRoster(message.wrestlers);
}
MESSAGE_HANDLER(OnAllWrestlers);

void OnLegacyRoster(const LegacyRosterMessage& message) {
    ApplyRoster(message.wrestlers);
    // This reply brings amounts along with the roster. They replace the held ones as a whole,
    // without the test for each currency that OnAllCurrency makes.
    Inventory().ReplaceCurrencyInventory({message.amounts.begin(), message.amounts.end()});
}
MESSAGE_HANDLER(OnLegacyRoster);

void OnWrestlerUnlocked(const WrestlerUnlockedMessage& message) {
    const WrestlerPtr wrestler = Inventory().ProcessUnlockWrestler(message.wrestler);
    // Without a superstar from the processing there is nothing to present or to report.
    if (!wrestler) return;
    EvoSequenceController::QueueActivatePresentation(wrestler->Form->SSGroupID);
    Analytics::TrackCharacterActivate(*wrestler, ReadTransaction(message.transaction).id);
}
MESSAGE_HANDLER(OnWrestlerUnlocked);

void OnWrestlerRecruited(const WrestlerRecruitedMessage& message) {
    // A recruit without a transaction from the server gets a named one instead of the empty
    // default. It goes into the processing, whereas OnWrestlerUnlocked uses only the transaction's
    // id, for its analytics call.
    const auto transaction = message.transaction ? GRAnalyticsTransaction::FromServer(*message.transaction)
                                                 : GRAnalyticsTransaction("progression", "Superstar Recruit");
    const WrestlerPtr wrestler = Inventory().ProcessRecruitWrestler(message.wrestler, transaction);
    if (wrestler) EvoSequenceController::QueueActivatePresentation(wrestler->Form->SSGroupID);
}
MESSAGE_HANDLER(OnWrestlerRecruited);

void OnWrestlerRemoved(const WrestlerRemovedMessage& message) {
    Inventory().ProcessRemoveWrestler(message.wrestler, ReadTransaction(message.transaction));
}
MESSAGE_HANDLER(OnWrestlerRemoved);

void OnWrestlersUpdated(const WrestlersUpdatedMessage& message) {
    Inventory().ProcessUpdateWrestlers(message.wrestlers);
}
MESSAGE_HANDLER(OnWrestlersUpdated);

}  // namespace
