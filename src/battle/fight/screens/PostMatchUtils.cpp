/*
 * Carries the player from the end of a fight through its result screen to the front end.
 * StartPostMatch queues the victory or defeat screen, MatchResultReceived marks the shared
 * FightResult as received, updates the counters, saves and raises the event, and Exit settles
 * where to go. The screen can be up before the result is received, and until then the back key
 * does nothing. Most of the state sits in FightResult and GameStateData, so the steps depend on
 * being called in that order.
 */
#include "battle/fight/screens/PostMatchUtils.h"

#include "app/scenes/GotoFrontEnd.h"
#include "battle/controller/BattleEvents.h"
#include "engine/base/Log.h"
#include "engine/base/WhenDone.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/loading/ScreenFades.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "net/api/YKMultiplayer.h"
#include "profile/PlayerInfoScript.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/segmentation/QelSegmentationManager.h"
#include "social/factions/IFactions.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(PostMatchUIScreen);

namespace {

constexpr std::string_view victoryScreen = "battle_postmatch_victory";
constexpr std::string_view defeatScreen = "battle_postmatch_defeat";

// Gives an empty ID when no quest is active, so that callers can compare and look up without a
// test of their own.
std::string GetQuestId() {
    return GameStateData::Current().CurrentActiveQuest ? GameStateData::Current().CurrentActiveQuest->ID : "";
}

void Count(std::string property) {
    GRAnalyticsManager::Instance()->UpdateProperty(std::move(property), 1);
}

void ReportCompletedQuest() {
    const BattleQuest quest = GameStateData::Current().CurrentActiveQuest.value_or(BattleQuest{});
    const GRPVEProgressionData& progress = Campaign::Progress();
    QelSegmentationManager& segmentation = QelSegmentationManager::Instance();
    segmentation.SetUserAttribute("lp.completed_quest", JsonValue(quest.ID));
    // The circuit, and below it the tour, is sent as an empty string until its feature is
    // unlocked.
    segmentation.SetUserAttribute(
        "lp.completed_circuit", JsonValue(progress.GetUnlockFeature(progress.UNLOCK_LEAGUE_KEY) ? quest.leagueId : ""));
    segmentation.SetUserAttribute("lp.completed_tour",
                                  JsonValue(progress.GetUnlockFeature(progress.UNLOCK_BOOK_KEY) ? quest.bookId : ""));
}

void EndPostMatch(ReturnLocation location) {
    using enum ReturnLocation;
    // With a deep link waiting, NotSet stays NotSet: no homecoming is set below, and the front end
    // simply loads after the fade. Without one, the match's kind names the place.
    if (location == NotSet && DeepLinkManager::CachedTargetURI().empty())
        location = GameStateData::Current().GetKind().GetWayHome();
    // A feud goes on without a player who has lost his faction during the fight.
    const bool isFeud = location == FactionFeud || location == FactionFeudPrep;
    if (isFeud && Neighbour<IFactions>().GetPlayerAllianceID().empty()) location = MainMenu;
    // These four places are reached through GotoFrontEnd and return before the fade. Any other
    // place is left in Homecoming first, and then the fade leads to the load.
    for (const ReturnLocation deepPlace : {FightMenu, FightCardHub, FactionFeud, FactionFeudPrep}) {
        if (location == deepPlace) return GotoFrontEnd::To(location);
    }
    if (location != NotSet) Homecoming::Set({location});
    ScreenFadeController::Instance()->ShowBlackFade(WhenDone([] { PostMatchUtils::LoadFrontEndSceneAfterFade(); }));
}

// A lost fight completes no block of the tutorial, so only a win waits for one.
Routine EndFirstTimeFight(ReturnLocation location) {
    static const std::map<std::string, std::string> blocks{
        {"Q_FTUE_000", "Fight1_v2"}, {"Q_FTUE_001", "Fight2_v2"}, {"Q_FTUE_002", "Fight3_v2"}};
    const auto block = blocks.find(GetQuestId());
    // The lambda holds the found entry by reference. That works because the coroutine keeps its
    // locals alive while it waits.
    if (block != blocks.end() && PostMatchUtils::Result().resultWin)
        co_await Until([&] { return Neighbour<ITutorial>().IsBlockComplete(block->second); });
    // This wait applies to every first-time fight, won or lost, whether or not its quest is in the
    // table.
    co_await Until([] { return !YKMultiplayer::Instance()->IsBlocked(); });
    EndPostMatch(location);
}

}  // namespace

FightResult& PostMatchUtils::Result() {
    return WorldService<FightResult>();
}

Event<>& PostMatchUtils::OnMatchResultReceived() {
    static Event<> event;
    return event;
}

void PostMatchUtils::ResetEndMatchResult() {
    // This also clears resultReceived, so the back key is shut again until the next result is in.
    Result() = {};
}

// Sets only the win. If the screen cannot be queued, the front end is loaded at once and without a
// fade, so that the player is not left in a finished fight.
void PostMatchUtils::StartPostMatch(bool win) {
    Result().resultWin = win;
    try {
        UIManager::Instance()->QueuePush(win ? victoryScreen : defeatScreen);
    } catch (const std::exception& error) {
        Log::Error("The fight ends without its results: {}", error.what());
        LoadFrontEndSceneAfterFade();
    }
}

Ref<UIScreen> PostMatchUtils::GetScreen() {
    const Ref<UIScreen> victory = UIManager::Instance()->GetScreen(victoryScreen);
    return victory ? victory : UIManager::Instance()->GetScreen(defeatScreen);
}

// The win used here comes from the server's record. Result().resultWin is not touched and keeps
// what StartPostMatch was told, which is also what the tutorial's wait goes by.
void PostMatchUtils::MatchResultReceived(const GRBattleResult& result, int lootGemCount) {
    const bool win = result.winorlose;
    Result().resultReceived = true;
    Analytics::SetWinForBattleDataTrack(win);
    Campaign::Progress().RatingRequestTrigger = win;
    HandleAnalytics(win);
    Analytics::TrackBattleComplete(win, result.starCount, lootGemCount);
    PlayerInfoScript::SaveGR();
    // Raised last, so that listeners find the result marked, the counters updated and the save
    // already requested.
    OnMatchResultReceived().Raise();
}

void PostMatchUtils::HandleAnalytics(bool win) {
    GameStateData& battle = GameStateData::Current();
    Count("battles_completed");
    const std::string tally = battle.GetKind().GetTally();
    Count(fmt::format("num_{}_played", tally));
    // A win during the first-time flow counts only as completed and played. A loss goes on and is
    // counted in full.
    if (win && !Neighbour<ITutorial>().IsFTUEComplete()) return;

    // The comparison must come before the stored ID is overwritten below. Losing quest A twice
    // gives 1 and then 2, losing quest B after that gives 1 again, and a win sets 0 and clears the
    // ID.
    const bool failedBefore = battle.PreviouslyFailedQuestID == GetQuestId();
    battle.FailedQuestCount = win ? 0 : 1 + (failedBefore ? battle.FailedQuestCount : 0);
    battle.PreviouslyFailedQuestID = win ? "" : GetQuestId();
    QelSegmentationManager::Instance().SetUserAttribute("lp.failed_same_quest_count", battle.FailedQuestCount);
    Count(win ? "battles_won" : "battles_lost");
    if (win) {
        Count(fmt::format("num_{}_won", tally));
        ReportCompletedQuest();
    }
    QelSegmentationManager::Instance().ForceContentUpdate();
}

void PostMatchUtils::Exit(ReturnLocation returnLocation) {
    if (Neighbour<ITutorial>().IsFTUEComplete()) {
        Campaign::RefreshPVEProgress();
        return EndPostMatch(returnLocation);
    }
    // The wait runs as a routine of the result screen, so it needs one of the two on the stack.
    if (const Ref<UIScreen> screen = GetScreen()) screen->StartRoutine(EndFirstTimeFight(returnLocation));
}

void PostMatchUtils::LoadFrontEndSceneAfterFade() {
    // Screens still queued are dropped before the load, since they belong to the scene that is
    // being left.
    UIManager::Instance()->ForceClearQueue();
    SceneFlowManager::Instance()->LoadFrontEndScene();
}

void PostMatchUIScreen::ManagedUpdate() {
    if (mExitTriggeredByDeepLink || DeepLinkManager::CachedTargetURI().empty()) return;
    // The flag is set before the prompt opens and is not cleared here, so a player who chooses to
    // stay is not asked again on every update. Quitting calls Exit with NotSet.
    mExitTriggeredByDeepLink = true;
    SimplePopupController::Instance()->ShowPrompt({.title = "!!GIVE_UP_TITLE",
                                                   .body = "!!LEAVE_RESULT_PROMPT",
                                                   .negativeCallback = [] { PostMatchUtils::Exit(); },
                                                   .buttonText = "!!BUTTON_STAY",
                                                   .noButtonText = "!!BUTTON_QUIT",
                                                   .ignoreBackButton = true});
}

void PostMatchUIScreen::Back() {
    if (PostMatchUtils::Result().resultReceived) PostMatchUtils::Exit();
}
