// What the sidebar, the badges and the links of the front end show and open of the live events.

#include "modes/events/RBEManager.h"
#include "battle/board/tables/LevelSequenceData.h"
#include "battle/level/rules/LevelRun.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "frontend/sidebar/tables/SidebarLinkData.h"
#include "modes/events/EventAnalytics.h"
#include "modes/events/EventMemory.h"
#include "modes/events/EventScreens.h"
#include "modes/events/rules/BoardPoints.h"
#include "modes/events/rules/MissionTileCell.h"
#include "modes/events/rules/RBEEventSaveData.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "profile/StackCountManager.h"
#include "profile/save/Saved.h"
#include "social/factions/IFactions.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

void SetForceShowStatus(std::string_view eventId, ForceShownStatus status) {
    RBEEventStatus* stored = Saved<RBEEventSaveData>().Find(eventId);
    if (!stored || stored->ForceShowStatus == status) return;
    stored->ForceShowStatus = status;
    PlayerInfoScript::SaveGR();
}

int CountMissions() {
    const Ref<RBEManager> events = RBEManager::Instance();
    return events ? events->GetMissionBadgeCount() : 0;
}
BADGE(Stack_Missions, CountMissions);

int CountEvents() {
    const Ref<RBEManager> events = RBEManager::Instance();
    return events ? events->GetCurrentRBEStackCount() : 0;
}
BADGE(Stack_RBEEvents, CountEvents);

/// It is -1 outside the tournament.
int CountTournamentOfChampions() {
    const Ref<RBEManager> events = RBEManager::Instance();
    const LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
    if (!events || !LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress)) return -1;
    const std::string& category = MiscParams::TournamentOfChampsLevelSequenceGroupID();
    return events->GetCurrentCategoryRBEStackCount(category).value_or(-1);
}
BADGE(Stack_TournamentOfChamps, CountTournamentOfChampions);
BADGE(Stack_RBEEvent_ToC, CountTournamentOfChampions);

}  // namespace

std::shared_ptr<QZServerOp> RBEManager::GetRBEEvents() {
    return MakeOp(GetRulesBasedEventsRequest{});
}

std::shared_ptr<QZServerOp> RBEManager::GetRBEEventProgress() {
    return MakeOp(GetRulesBasedEventsProgressRequest{});
}

bool RBEManager::HasPlate(const RBEEventData& event) {
    return IsListed(event, RBEEventData::valueRegularRBEPlacement) && event.EndTime > QZUtils::ServerTimeUtc() &&
           event.SegmentData->GetSegment("").SegmentMin < GRPlayerData::Current().currentLevel;
}

std::vector<RBEEventPtr> RBEManager::GetCurrentRBEs(SidebarLinkSubtype subtype) const {
    const bool isFaction = subtype == SidebarLinkSubtype::Faction;
    if (!isFaction && subtype != SidebarLinkSubtype::Individual) return {};
    std::vector<RBEEventPtr> current;
    std::ranges::copy_if(events, std::back_inserter(current), [isFaction](const RBEEventPtr& event) {
        return (event->EventType == RBEEventType::Faction) == isFaction && HasPlate(*event);
    });
    std::ranges::stable_sort(current, std::greater(), [](const auto& event) { return event->ListPriority; });
    return current;
}

int RBEManager::GetNumCurrentRunningRBEofType(SidebarLinkSubtype subtype) const {
    return static_cast<int>(GetCurrentRBEs(subtype).size());
}

std::vector<std::string> RBEManager::GetCurrentRBEIds(SidebarLinkSubtype subtype) const {
    std::vector<std::string> ids;
    for (const RBEEventPtr& event : GetCurrentRBEs(subtype)) ids.push_back(event->ID);
    return ids;
}

std::optional<ILiveEvents::SidebarEvent> RBEManager::GetCurrentRBE(std::string_view eventId) const {
    const RBEEventPtr event = FindEvent(eventId);
    if (!event) return std::nullopt;
    const RBEUserPtr user = GetRBEUser(event->ID);
    const RBEGoal goal = RBEGoal::Of(*event, user.get());
    const RBEEventStatus* status = Saved<RBEEventSaveData>().Find(event->ID);
    return SidebarEvent{.icon = event->EventSidebarIcon,
                        .end = event->EndTime,
                        .progress = goal.score,
                        .progressNeeded = goal.needed,
                        .lastShownProgress = status ? status->LastShownProgressCount : 0,
                        .isFinished = user && user->HasAllRewards()};
}

DateTime RBEManager::GetFirstEndOfCurrentRBEs() const {
    DateTime first = DateTime::max();
    for (const RBEEventPtr& event : events) {
        if (HasPlate(*event)) first = std::min(first, event->EndTime);
    }
    return first;
}

void RBEManager::MarkProgressShown(std::string_view eventId) {
    const RBEEventPtr event = FindEvent(eventId);
    RBEEventStatus* status = event ? Saved<RBEEventSaveData>().Find(event->ID) : nullptr;
    if (!status) return;
    status->LastShownProgressCount = RBEGoal::Of(*event, GetRBEUser(event->ID).get()).score;
    PlayerInfoScript::SaveGR();
}

// One toast is enough after a long absence.
void RBEManager::TellEnds() {
    Ref<ToastController> toasts = ToastController::Instance();
    for (const std::string& id : EventMemory::TakeEnded()) {
        const RBEEventData* event = RBEEventDataManager::Instance().GetData(id, AllowNull);
        if (!event) continue;
        if (event->EventPlacement != RBEEventData::valueRegularRBEPlacement) {
            UIScreenNoticeNode::CreateUIScreenNotice("frontEnd_rbe_tournamentRewards");
        } else if (const Ref<ToastController> toast = std::exchange(toasts, nullptr)) {
            toast->Show({.configName = "News",
                         .text = FillText("!!RBE_EVENT_END", {QelLocalization::Get(event->EventName)}),
                         .onClickDeepLinkUri = "grindle://dat.Action.rbe/" + id});
        }
    }
}

void RBEManager::AnnounceEvents() {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return;
    for (const SidebarLinkSubtype subtype : {SidebarLinkSubtype::Individual, SidebarLinkSubtype::Faction}) {
        const std::vector<RBEEventPtr> current = GetCurrentRBEs(subtype);
        if (Saved<RBEEventSaveData>().Place(current)) PlayerInfoScript::SaveGR();
        for (const RBEEventPtr& event : current) {
            if (const RBEUserPtr user = GetRBEUser(event->ID)) CheckForceShow(user);
        }
    }
}

// The notice waits until home is at rest.
void RBEManager::CheckForceShow(const RBEUserPtr& user) {
    const RBEEventPtr& event = user->Event;
    const RBEEventStatus* status = Saved<RBEEventSaveData>().Find(event->ID);
    const bool hasReward = user->GetNextClaimable() != nullptr;
    const ForceShownStatus wanted = hasReward ? ForceShownStatus::CompleteShown : ForceShownStatus::NewShown;
    const bool isNew = status->ForceShowStatus == ForceShownStatus::NewUnshown;
    if (!isNew && !hasReward) return SetForceShowStatus(event->ID, ForceShownStatus::NewShown);
    if (status->ForceShowStatus == wanted) return;
    const std::string screen(EventScreens::GetSimpleName(*event));
    const Completion shown(this, [user, wanted](Outcome outcome) {
        if (outcome != Outcome::Done) return;
        SetForceShowStatus(user->Event->ID, wanted);
        Analytics::TrackRBEOpen(*user);
    });
    std::make_shared<UIScreenNoticeNode>(screen, ScreenInfo().Add("Event", event))
        ->PopulateAndContinue({.ID = UIScreenNoticeNode::GetNoticeID(screen + event->ID),
                               .triggerContext = GameNoticeTriggerContext::MainMenuEnter,
                               .onNoticeComplete = shown});
}

int RBEManager::GetCurrentRBEStackCount() const {
    return CountBadge(GetLiveEvents(RBEEventData::valueRegularRBEPlacement));
}

std::optional<int> RBEManager::GetCurrentCategoryRBEStackCount(std::string_view category) const {
    const std::vector<RBEEventPtr> listed = GetLiveEvents(category);
    return listed.empty() ? std::nullopt : std::optional(CountBadge(listed));
}

// News outweigh a number.
int RBEManager::CountBadge(const std::vector<RBEEventPtr>& listed) const {
    int claimable = 0;
    for (const RBEEventPtr& event : listed) {
        const int count = GetRBEStackCountForEvent(*event);
        if (count < 0 && event->EndTime > QZUtils::ServerTimeUtc()) return -1;
        claimable += std::max(count, 0);
    }
    return claimable;
}

std::vector<ILiveEvents::Prize> RBEManager::FindPrizes(const std::function<bool(const RewardEntry&)>& isWanted) const {
    std::vector<RBEEventPtr> running = GetAllCurrentRBEs();
    std::ranges::copy(GetEvents(RBEEventType::Mission), std::back_inserter(running));
    std::vector<Prize> prizes;
    for (const RBEEventPtr& event : running) {
        const RBEUserPtr user = GetRBEUser(event->ID);
        const RBEMilestoneData* milestones = user ? user->GetMilestones() : nullptr;
        if (!milestones) continue;
        const int collected = user->GetLastClaimed() ? user->GetLastClaimed()->MilestonePoint : 0;
        const auto holdsWanted = [&](const RBEMilestoneEntry& milestone) {
            return milestone.MilestonePoint > collected && std::ranges::any_of(milestone.RewardEntries, isWanted);
        };
        if (std::ranges::none_of(milestones->MilestoneEntries, holdsWanted)) continue;
        const bool isMission = event->EventType == RBEEventType::Mission;
        prizes.push_back(
            {.eventId = event->ID,
             .name = isMission ? MissionTileCell(event, user).GetDescription() : QelLocalization::Get(event->EventName),
             .icon = event->EventIcon,
             .end = event->EndTime,
             .isMission = isMission});
    }
    return prizes;
}

void RBEManager::OpenEvent(std::string_view eventId) {
    if (const RBEEventPtr event = FindEvent(eventId)) EventScreens::OpenSimple(event);
}

void RBEManager::OpenEventDetails(std::string_view eventId) {
    StartRoutine(OpenAfterRefresh(std::string(eventId)));
}

void RBEManager::OpenEventList() {
    StartRoutine(OpenAfterRefresh(""));
}

void RBEManager::OpenCategoryEvents(std::string_view category) {
    const std::vector<RBEEventPtr> listed = GetLiveEvents(category);
    if (!listed.empty()) EventScreens::OpenDetails(EventScreens::Mode::Tournament, listed);
}

// A link may come before home has asked for the events, or lead to one that is over. What is known is shown, even if
// the server does not answer.
Routine RBEManager::OpenAfterRefresh(std::string eventId) {
    if (events.empty()) co_await MakeOp(GetRulesBasedEventsRequest{})->SendAndBlock();
    const RBEEventPtr event = FindEvent(eventId);
    if (event && event->EventType == RBEEventType::Achievement)
        co_return EventScreens::OpenMissions(EventScreens::MissionTab::Achievements);
    if (event && event->EventType == RBEEventType::Mission)
        co_return EventScreens::OpenMissions(EventScreens::MissionTab::Missions);
    if (event && std::ranges::count(GetLiveEvents(event->EventPlacement), event) > 0) {
        const auto op = MakeOp(GetRulesBasedEventProgressRequest{eventId});
        op->tellsRefusal = false;
        co_await op->SendAndBlock();
        EventScreens::OpenDetails(EventScreens::Mode::RBE, {event});
    } else {
        co_await MakeOp(GetRulesBasedEventsProgressRequest{})->SendAndBlock();
        UIManager::Instance()->QueuePush(EventScreens::listName);
    }
}

std::optional<std::string> RBEManager::FindMissionDescription(std::string_view missionID) const {
    const RBEEventPtr mission = FindEvent(missionID);
    return mission ? std::optional(MissionTileCell(mission, GetRBEUser(missionID)).GetDescription()) : std::nullopt;
}

bool RBEManager::ReturnToEventDetails() {
    return EventScreens::ReturnToDetails();
}

std::vector<RBEEventPtr> RBEManager::GetAllCurrentRBEs() const {
    std::vector<RBEEventPtr> current = GetCurrentRBEs(SidebarLinkSubtype::Individual);
    std::ranges::copy(GetCurrentRBEs(SidebarLinkSubtype::Faction), std::back_inserter(current));
    return current;
}

void RBEManager::FollowLevel(LevelRun& run, std::string wrestlerID) {
    level = run.weak_from_this();
    levelWrestlerID = std::move(wrestlerID);
}

std::vector<std::string> RBEManager::GetPointLossIcons() const {
    const std::shared_ptr<LevelRun> run = level.lock();
    const bool isInFaction = !Neighbour<IFactions>().GetPlayerAllianceID().empty();
    std::vector<std::string> icons;
    for (const RBEEventPtr& event : GetAllCurrentRBEs()) {
        if (event->EventType == RBEEventType::Faction && !isInFaction) continue;
        if (!run || GetBoardPoints(*event, *run, levelWrestlerID) < 1) continue;
        const std::string& ownIcon = event->PointMethodGroup->MethodEntries.front()->PointTypeLossIcon;
        icons.push_back(ownIcon.empty() ? event->EventIcon : ownIcon);
    }
    return icons;
}

RBEGoal RBEGoal::Of(const RBEEventData& event, const RBEUser* user) {
    RBEGoal goal{.score = user ? user->Progress.score : 0};
    const RBEMilestoneData* milestones = user                ? user->GetMilestones()
                                         : event.SegmentData ? event.SegmentData->GetSegment("").MilestoneReward
                                                             : nullptr;
    if (!milestones) return goal;
    goal.milestone = user ? user->GetNextClaimable() : nullptr;
    if (!goal.milestone) goal.milestone = milestones->GetNextMilestoneEntry(goal.score);
    if (!goal.milestone) goal.milestone = &milestones->MilestoneEntries.back();
    goal.needed = goal.milestone->MilestonePoint;
    return goal;
}
