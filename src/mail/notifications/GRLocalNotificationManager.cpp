#include "mail/notifications/GRLocalNotificationManager.h"

#include <set>

#include "battle/board/tables/LevelData.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/WinStreakTables.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/GRResourceData.h"
#include "services/platform/IAdverts.h"
#include "services/platform/ILocalNotifications.h"
#include "social/factions/IFactions.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/SeasonClock.h"
#include "ui/framework/screens/ITutorial.h"

GAME_FEATURE(GRLocalNotificationManager);

namespace {

using enum DisableNotificationType;

constexpr int64_t hourSeconds = 60 * 60;
constexpr int64_t daySeconds = 24 * hourSeconds;

}  // namespace

void GRLocalNotificationManager::ScheduleLocalNotifications() {
    CancelLocalNotifications();
    if (!Neighbour<ITutorial>().IsFTUEComplete() || !GRPlayerData::Current().Settings.LocalNotificationsEnabled) return;
    AddEvents();
    AddWinStreaks();
    AddSupplies();
    AddNewLevels();
    AddOffers();
    AddAbsence();
    scheduled = ReminderQueue::ThinOut(std::move(scheduled));
    for (const Reminder& reminder : scheduled)
        Neighbour<ILocalNotifications>().ScheduleNotification(reminder.message, reminder.secondsFromNow);
}

void GRLocalNotificationManager::CancelLocalNotifications() {
    scheduled.clear();
    Neighbour<ILocalNotifications>().CancelAllNotifications();
}

void GRLocalNotificationManager::Add(int64_t secondsFromNow, DisableNotificationType type, std::string_view text) {
    if (secondsFromNow <= 0 || GRPlayerData::Current().Settings.disableNotifications.contains(type)) return;
    scheduled.push_back({secondsFromNow, QelLocalization::Get(text)});
}

// Of the usual events only the first to begin and the first to end are announced, a day before. Of one that is shorter
// than a day, only the beginning is.
void GRLocalNotificationManager::AddEvents() {
    constexpr size_t mostTournaments = 5;
    const bool hasWonAllLevels =
        LevelDataManager::Instance().AtEndOfContent(GRPlayerData::Current().GetLevelProgress());
    const bool isInFaction = !Neighbour<IFactions>().GetPlayerAllianceID().empty();
    std::set<int64_t> tournamentStarts;
    std::set<int64_t> starts;
    std::set<int64_t> ends;
    for (const RBEEventData* event : RBEEventDataManager::Instance().GetDatabase()) {
        const int64_t start = RBEEventDataManager::SecondsUntilEventStart(*event);
        const int64_t end = RBEEventDataManager::SecondsUntilEventEnd(*event);
        if (event->EventPlacement == MiscParams::TournamentOfChampsLevelSequenceGroupID()) {
            if (hasWonAllLevels && start > 0) tournamentStarts.insert(start);
        } else if (event->EventType != RBEEventType::Faction || isInFaction) {
            if (start > daySeconds) starts.insert(start - daySeconds);
            if (end - daySeconds > start) ends.insert(end - daySeconds);
        }
    }
    while (tournamentStarts.size() > mostTournaments) tournamentStarts.erase(std::prev(tournamentStarts.end()));
    for (const int64_t start : tournamentStarts) Add(start, NewToC, "!!LOCAL_PUSH_NEW_TOC_EVENT");
    if (!starts.empty()) Add(*starts.begin(), RBE, "!!LOCAL_PUSH_START_RBE");
    if (!ends.empty()) Add(*ends.begin(), RBE, "!!LOCAL_PUSH_END_RBE");
}

void GRLocalNotificationManager::AddWinStreaks() {
    const WinStreakEventsDataManager& events = WinStreakEventsDataManager::Instance();
    const int level = GRPlayerData::Current().currentLevel;
    const auto running = events.GetCurrentScheduledWinStreak(level);
    const auto next = events.GetNextStartingWinStreak(level);
    for (const WinStreakNotifcationsData* reminder : WinStreakNotificationsDataManager::Instance().GetDatabase()) {
        std::optional<DateTime> moment;
        if (reminder->AtEnd && running) moment = running->window.end;
        if (!reminder->AtEnd && next) moment = next->window.start;
        if (!moment) continue;
        const int64_t secondsLeft = QZUtils::EpochTime(*moment) - QZUtils::EpochTime();
        Add(secondsLeft - reminder->HoursBefore * hourSeconds, WinStreaks, reminder->NotificationText);
    }
}

void GRLocalNotificationManager::AddSupplies() {
    const GRPlayerData& player = GRPlayerData::Current();
    GRResourceData& inventory = GRResourceData::Current();
    Add(inventory.Timers.GetTimeUntilMaxHealthPack(), HealthMax, "!!LOCAL_PUSH_FULL_HEALTH");
    Add(player.GetDailyGachaTokenAvailableTime(), FreeLoot, "!!LOCAL_PUSH_FREE_LOOT");
    if (player.CashContract && !player.CashContract->IsContractFinished())
        Add(player.CashContract->GetNextBagAvailableTime(), CashContractBagReady,
            "!!LOCAL_PUSH_CASHCONTRACT_BAG_READY");
    if (!Neighbour<IFactions>().GetPlayerAllianceID().empty() && inventory.IsHealthPackBankMax()) {
        Add(daySeconds, NoHealthShare, "!!LOCAL_NO_HEALTH_SHARE_1");
        Add(2 * daySeconds, NoHealthShare, "!!LOCAL_NO_HEALTH_SHARE_2");
    }
}

void GRLocalNotificationManager::AddNewLevels() {
    GRPlayerData& player = GRPlayerData::Current();
    const int count = LevelDataManager::Instance().GetLevelCount();
    const int seen = std::exchange(player.numLevelsSeen, count);
    if (seen == count) return;
    if (seen > 0) Add(hourSeconds, NewLevels, "!!LOCAL_PUSH_NEW_LEVELS");
    PlayerInfoScript::SaveGR();
}

void GRLocalNotificationManager::AddOffers() {
    const GRPlayerData& player = GRPlayerData::Current();
    if (player.seasonStoreRefreshTime >= 0) {
        Add(SeasonClock::GetSeasonStoreRefreshTimer(player.seasonStoreRefreshTime), SeasonStore,
            "!!LOCAL_SEASON_STORE_REFRESH_EVENT");
    }
    const OfferPtr bank = OffersDataManager::Instance()->GetRunningBankOffer();
    if (bank && bank->stock > 0 && bank->CurrentFill > 0) {
        Add(bank->GetBankSecondsLeft() - daySeconds, PiggyBank,
            bank->IsOfferFull() ? "!!LOCAL_PIGGYBANK_END_FILLED" : "!!LOCAL_PIGGYBANK_END_FILLING");
    }
    const int theaterSeconds = static_cast<int>(player.Adverts.AdsTheaterExpirationTime - QZUtils::EpochTime());
    const int watched = player.Adverts.AdsTheaterLastWatchedIndex;
    if (watched >= Neighbour<IAdverts>().GetTheaterVideoCount()) {
        Add(theaterSeconds, AdsTheater, "!!LOCAL_PUSH_ADS_THEATER_REFRESH_EVENT");
    } else if (watched >= 1 && watched <= 3) {
        Add(theaterSeconds - hourSeconds / 2, AdsTheater, "!!LOCAL_PUSH_ADS_THEATER_UNWATCHED_ADS_EVENT");
    }
}

void GRLocalNotificationManager::AddAbsence() {
    const std::pair<int, const char*> reminders[] = {{MiscParams::InactiveTime_1(), "!!LOCAL_PUSH_INACTIVE_1"},
                                                     {MiscParams::InactiveTime_2(), "!!LOCAL_PUSH_INACTIVE_2"},
                                                     {MiscParams::InactiveTime_3(), "!!LOCAL_PUSH_INACTIVE_3"},
                                                     {MiscParams::InactiveTime_4(), "!!LOCAL_PUSH_INACTIVE_4"}};
    for (const auto& [minutes, text] : reminders) Add(int64_t{60} * minutes, DisableNotificationType::Inactive, text);
}
