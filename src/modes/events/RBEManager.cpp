#include "modes/events/RBEManager.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "engine/routines/Waits.h"
#include "frontend/home/MainMenuController.h"
#include "frontend/navigation/BottomMenuController.h"
#include "modes/events/EventAnalytics.h"
#include "modes/events/EventMemory.h"
#include "modes/events/MissionManager.h"
#include "modes/events/rules/MissionTileCell.h"
#include "net/api/MessageHandlers.h"
#include "net/api/StateRequests.h"
#include "profile/StackCountManager.h"
#include "ui/framework/screens/ITutorial.h"

GAME_FEATURE(RBEManager);
STATE_REQUEST(GetRulesBasedEventsRequest);
STATE_REQUEST(GetRulesBasedEventsProgressRequest);

namespace {

/// The server's clock may be a second behind ours.
constexpr std::chrono::seconds pauseAfterEnd(2);
constexpr std::chrono::seconds pauseBetweenTries(30);

void OnRulesBasedEvents(const RulesBasedEventsMessage& message) {
    if (const auto manager = RBEManager::Instance()) manager->ParseRBEEvents(message);
}
MESSAGE_HANDLER(OnRulesBasedEvents);

void OnMissions(const MissionsMessage& message) {
    OnRulesBasedEvents(message);
}
MESSAGE_HANDLER(OnMissions);

void OnRulesBasedEventsProgress(const RulesBasedEventsProgressMessage& message) {
    if (const auto manager = RBEManager::Instance()) manager->ParseRBEProgress(message.progress);
}
MESSAGE_HANDLER(OnRulesBasedEventsProgress);

void OnRulesBasedEventProgress(const GetRulesBasedEventProgressRequest::Reply& message) {
    if (const auto manager = RBEManager::Instance()) manager->ParseRBEProgress({message.progress});
}
MESSAGE_HANDLER(OnRulesBasedEventProgress);

void OnEventProgressChanged(const EventProgressChangedMessage& message) {
    if (const auto manager = RBEManager::Instance()) manager->ParsePartialUpdatedRBEProgress(message.progress);
}
MESSAGE_HANDLER(OnEventProgressChanged);

bool IsLiveEvent(const RBEEventData& event) {
    return event.EventType == RBEEventType::Individual || event.EventType == RBEEventType::Faction;
}

}  // namespace

Ref<RBEManager> RBEManager::Instance() {
    return GameFeatureManager::Find<RBEManager>();
}

void RBEManager::OnEnable() {
    StartRoutine(RefreshWhenEventsEnd());
}

// Whatever is shown of the events changes by itself when one ends, and with the missions' day, which some servers'
// missions outlast.
Routine RBEManager::RefreshWhenEventsEnd() {
    DateTime nextTry = zeroDateTime;
    while (true) {
        co_await RealSeconds(1);
        const DateTime now = QZUtils::ServerTimeUtc();
        // Some servers go on listing such an event, or tell no end.
        const auto hasEnded = [now](const RBEEventPtr& event) {
            return event->IsActive && event->EndTime != zeroDateTime && event->EndTime + pauseAfterEnd <= now;
        };
        const bool isOutOfDate = missionReset <= now - pauseAfterEnd || std::ranges::any_of(events, hasEnded);
        if (now < nextTry || !isOutOfDate || !MainMenuController::Instance()) continue;
        nextTry = now + pauseBetweenTries;
        GetRBEEvents()->ExecuteQuietly();
        GetRBEEventProgress()->ExecuteQuietly();
    }
}

std::vector<RBEEventPtr> RBEManager::GetEvents(RBEEventType type) const {
    std::vector<RBEEventPtr> found;
    std::ranges::copy_if(events, std::back_inserter(found),
                         [&](const auto& event) { return event->EventType == type; });
    return found;
}

bool RBEManager::IsListed(const RBEEventData& event, std::string_view placement) {
    if (!IsLiveEvent(event) || !event.SegmentData || event.EventPlacement != placement) return false;
    return event.EventType != RBEEventType::Faction || BottomMenuController::IsMenuUnlocked(MenuType::Alliance);
}

std::vector<RBEEventPtr> RBEManager::GetLiveEvents(std::string_view placement) const {
    std::vector<RBEEventPtr> found;
    std::ranges::copy_if(events, std::back_inserter(found),
                         [&](const RBEEventPtr& event) { return IsListed(*event, placement); });
    return found;
}

RBEEventPtr RBEManager::FindEvent(std::string_view eventId) const {
    const auto found =
        std::ranges::find(events, eventId, [](const auto& event) -> std::string_view { return event->ID; });
    return found == events.end() ? nullptr : *found;
}

RBEUserPtr RBEManager::GetRBEUser(std::string_view eventId) const {
    const auto found = users.find(eventId);
    return found == users.end() ? nullptr : found->second;
}

RBEUserPtr RBEManager::GetPresentedRBEUser(std::string_view eventId) const {
    const RBEEventPtr event = FindEvent(eventId);
    const auto record = event ? EventMemory::Find(EventMemory::Progress::Presented, *event) : std::nullopt;
    return record ? std::make_shared<RBEUser>(event, *record) : nullptr;
}

DateTime RBEManager::GetNextResetTime() const {
    const auto days = std::chrono::floor<std::chrono::days>(QZUtils::ServerTimeUtc());
    const DateTime today = days + std::chrono::hours(MiscParams::DailyMissionResetTimeInUTC());
    return today >= QZUtils::ServerTimeUtc() ? today : today + std::chrono::days(1);
}

int RBEManager::GetRBEStackCountForEvent(const RBEEventData& event) const {
    const RBEUserPtr user = GetRBEUser(event.ID);
    if (user && !user->ClaimableMilestones.empty()) return static_cast<int>(user->ClaimableMilestones.size());
    return EventMemory::HasBeenLookedAt(event) ? 0 : -1;
}

void RBEManager::ParseRBEEvents(const RulesBasedEventsMessage& message) {
    missionReset = GetNextResetTime();
    events.clear();
    for (const JsonObject& row : message.events) {
        Guarded(this, "Reading one of the server's events", [&] {
            const auto event = std::make_shared<RBEEventData>();
            event->Populate(row);
            events.push_back(event);
        });
    }
    // The progress in an event that has begun anew is told apart from that of its last run by the start.
    for (const auto& [id, user] : std::exchange(users, {})) {
        const RBEEventPtr event = FindEvent(id);
        if (event && event->StartTime == user->Event->StartTime)
            users[id] = std::make_shared<RBEUser>(event, user->Progress);
    }
    AnnounceChange();
}

void RBEManager::ParseRBEProgress(const std::vector<EventProgressRecord>& records) {
    for (const EventProgressRecord& record : records) {
        const RBEEventPtr event = FindEvent(record.eventID);
        if (!event) continue;
        const auto user = std::make_shared<RBEUser>(event, record);
        users[event->ID] = user;
        if (IsLiveEvent(*event)) RememberProgress(*user);
    }
    AnnounceChange();
}

void RBEManager::ParsePartialUpdatedRBEProgress(const std::vector<EventProgressRecord>& records) {
    const std::map<std::string, RBEUserPtr, std::less<>> before = users;
    ParseRBEProgress(records);
    for (const EventProgressRecord& record : records) {
        const RBEUserPtr user = GetRBEUser(record.eventID);
        if (!user) continue;
        const auto known = before.find(record.eventID);
        const RBEUserPtr last = known == before.end() ? nullptr : known->second;
        if (!IsLiveEvent(*user->Event)) Analytics::TrackMissionProgress({user->Event, last}, {user->Event, user});
        for (const auto& [methodId, count] : record.eventPoints)
            incrementalProgress.Handle(methodId, count - (last ? last->GetActionCount(methodId) : 0));
    }
}

void RBEManager::RememberProgress(const RBEUser& user) {
    using EventMemory::Progress;
    const auto reported = EventMemory::Find(Progress::Reported, *user.Event);
    // `TellEnds` would tell again of the end of one that is over, and that some servers still list.
    const bool isOver = user.Event->EndTime <= QZUtils::ServerTimeUtc();
    if (!isOver && Analytics::TrackRBEProgress(user, reported ? reported->score : 0))
        EventMemory::Keep(Progress::Reported, user);
    // Whatever comes after the first news of an event is presented as new.
    if (!EventMemory::Find(Progress::Presented, *user.Event)) EventMemory::Keep(Progress::Presented, user);
}

void RBEManager::AnnounceChange() {
    RBEDataUpdated.Raise();
    if (const Ref<MainMenuController> home = MainMenuController::Instance()) {
        TellEnds();
        AnnounceEvents();
        home->UpdateOffers();
    }
    const Ref<StackCountManager> badges = StackCountManager::Instance();
    if (!badges) return;
    for (const StackCountType badge :
         {StackCountType::Stack_Missions, StackCountType::Stack_RBEEvents, StackCountType::Stack_TournamentOfChamps})
        badges->UpdateStackBubble(badge);
}

RBEProgressStatus RBEManager::GetProgressStatusType(std::string_view eventId) const {
    const RBEUserPtr user = GetRBEUser(eventId);
    if (user && user->GetNextClaimable()) return RBEProgressStatus::Claim;
    return user && user->Progress.score > 0 ? RBEProgressStatus::Progress : RBEProgressStatus::Open;
}

int RBEManager::GetProgressScore(std::string_view eventId) const {
    const RBEUserPtr seen = GetPresentedRBEUser(eventId);
    return seen ? seen->Progress.score : 0;
}

int RBEManager::CountClaimable(RBEEventType type) const {
    int count = 0;
    for (const auto& [id, user] : users) {
        if (user->Event->EventType == type) count += static_cast<int>(user->ClaimableMilestones.size());
    }
    return count;
}

int RBEManager::GetMissionBadgeCount() const {
    const bool isFirstTime = !Neighbour<ITutorial>().IsFTUEComplete();
    const Ref<MissionManager> jobs = MissionManager::Instance();
    return CountClaimable(RBEEventType::Achievement) + CountClaimable(RBEEventType::Mission) +
           (isFirstTime ? CountClaimable(RBEEventType::FTUE_Achievement) : 0) + (jobs ? jobs->CountClaimable() : 0);
}
