#include "modes/events/EventScreens.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/scene/Transform.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuScreens.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/RewardPresentation.h"
#include "modes/events/EventAnalytics.h"
#include "modes/events/EventMemory.h"
#include "modes/events/RBEManager.h"
#include "net/transport/QZServerOp.h"
#include "profile/inventory/GRResourceData.h"
#include "social/names/PlayerName.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/UIManager.h"

namespace EventScreens {

namespace {

Routine ClaimAndShow(RBEUserPtr user, Ref<SceneObject> source, Completion claimed) {
    const RBEMilestoneEntry* milestone = user->GetNextClaimable();
    if (!milestone) co_return claimed.Fail();
    const std::vector<RewardEntry> rewards = milestone->RewardEntries;
    LetRewardsFlyFrom(source);
    const auto op = MakeOp(ClaimRulesBasedEventMilestoneRewardRequest{user->Event->ID});
    const RBEEventData& event = *user->Event;
    const bool isOver = event.EndTime != zeroDateTime && event.EndTime <= QZUtils::ServerTimeUtc();
    op->tellsRefusal = !isOver;
    co_await op->SendAndBlock();
    if (!op->succeeded) {
        if (isOver) TellEnd(event);
        co_return claimed.Fail();
    }
    Analytics::TrackRBEReward(*user);
    // Our server has told the new progress already, but others wait to be asked.
    co_await MakeOp(GetRulesBasedEventsProgressRequest())->SendAndBlock();
    claimed.Done();
    RewardPresentation::Start(rewards);
}

}  // namespace

std::string_view GetSimpleName(const RBEEventData& event) {
    return event.EventType == RBEEventType::Faction ? "frontEnd_rbe_simple_event_faction" : "frontEnd_rbe_simple_event";
}

void OpenSimple(const RBEEventPtr& event) {
    UIManager::Instance()->QueuePush(GetSimpleName(*event), ScreenInfo().Add("Event", event));
}

void OpenDetails(Mode mode, const std::vector<RBEEventPtr>& events) {
    const bool isTournament = mode == Mode::Tournament;
    UIManager::Instance()->QueuePush(
        isTournament ? "frontEnd_rbe_tournament_event_details" : "frontEnd_rbe_event_details",
        ScreenInfo().Add("Mode", mode).Add("Events", events));
}

void OpenRewards(Mode mode, const RBEEventPtr& event, Panel panel) {
    UIManager::Instance()->QueuePush(mode == Mode::Tournament ? "frontEnd_tournament_rewards" : "frontEnd_rbe_rewards",
                                     ScreenInfo().Add("PopupMode", mode).Add("Event", event).Add("PanelMode", panel));
}

void OpenMissions(MissionTab tab) {
    if (!BottomMenuController::IsMenuUnlocked(MenuType::Missions))
        return Neighbour<IBottomBar>().HandleOnClickLockedMenu(MenuType::Missions);
    UIManager::Instance()->QueuePush(MenuScreens::GetTemplateID(MenuType::Missions),
                                     ScreenInfo().Add("startTabType", tab));
}

void OpenFactionSearch() {
    if (!BottomMenuController::IsMenuUnlocked(MenuType::Alliance))
        return Neighbour<IBottomBar>().HandleOnClickLockedMenu(MenuType::Alliance);
    PlayerName::Require(
        WhenDone([] { UIManager::Instance()->QueuePush(MenuScreens::GetTemplateID(MenuType::No_Alliance)); }));
}

void TellEnd(const RBEEventData& event) {
    ToastController::ShowSimpleText(
        FillText("!!RBE_EVENT_EXPIRED_REWARDS_MAILED", {QelLocalization::Get(event.EventName)}));
    EventMemory::MarkEndAsTold(event);
}

void LetRewardsFlyFrom(Ref<SceneObject> source) {
    GRResourceData::Current().TrackCurrentShardAmounts();
    const Ref<TopMenuController> topBar = TopMenuController::Instance();
    if (topBar && source) topBar->SetOverrideFromTransform(source->GetTransform().GetPosition());
}

void Claim(const RBEUserPtr& user, Ref<SceneObject> source, Completion claimed) {
    UIManager::Instance()->StartRoutine(ClaimAndShow(user, source, claimed));
}

}  // namespace EventScreens
