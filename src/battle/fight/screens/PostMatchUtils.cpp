#include "battle/fight/screens/PostMatchUtils.h"

#include <fmt/ranges.h>

#include "battle/controller/BattleEvents.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/QelLocalization.h"
#include "engine/routines/Waits.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/loading/ScreenFades.h"
#include "loot/RewardManager.h"
#include "modes/events/IAchievements.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/IPvp.h"
#include "net/api/YKMultiplayer.h"
#include "net/scenes/GotoFrontEnd.h"
#include "net/scenes/SceneFlowManager.h"
#include "profile/PlayerInfoScript.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/platform/IAdverts.h"
#include "services/segmentation/QelSegmentationManager.h"
#include "social/factions/IFactions.h"
#include "social/feud/IFeud.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(PostMatchUIScreen);

namespace {

constexpr std::string_view victoryScreen = "battle_postmatch_victory";
constexpr std::string_view defeatScreen = "battle_postmatch_defeat";

GameStateData& Battle() {
    return PlayerInfoScript::Instance()->StateData;
}

std::string GetQuestId() {
    return Battle().CurrentActiveQuest ? Battle().CurrentActiveQuest->ID : "";
}

void Count(const char* property) {
    GRAnalyticsManager::Instance()->UpdateProperty(property, 1);
}

void ReportCompletedQuest() {
    const BattleQuest quest = Battle().CurrentActiveQuest.value_or(BattleQuest{});
    const GRPVEProgressionData& progress = Campaign::Progress();
    QelSegmentationManager& segmentation = QelSegmentationManager::Instance();
    segmentation.SetUserAttribute("lp.completed_quest", JsonValue(quest.ID));
    segmentation.SetUserAttribute(
        "lp.completed_circuit", JsonValue(progress.GetUnlockFeature(progress.UNLOCK_LEAGUE_KEY) ? quest.leagueId : ""));
    segmentation.SetUserAttribute("lp.completed_tour",
                                  JsonValue(progress.GetUnlockFeature(progress.UNLOCK_BOOK_KEY) ? quest.bookId : ""));
}

void RecordWin(int starCount) {
    const GameStateData& battle = Battle();
    IAchievements& achievements = Neighbour<IAchievements>();
    if (battle.IsPVP) return achievements.SetAchievement(AchievementConditionType::Win_PVP, 1);
    achievements.SetAchievement(AchievementConditionType::Win_PVE, 1);
    achievements.SetAchievement(AchievementConditionType::Daily_Win_PVE, 1);
    if (battle.CurrentActiveQuest && !battle.IsFightCard) achievements.CheckPVE_FactionMS(GetQuestId());
    if (!battle.IsFactionFeud) Campaign::ProcessUnlocks(GetQuestId(), starCount, battle.IsFightCard);
}

void AssembleRewards(const PostMatchUtils::FightSummary& summary) {
    const FightResult& result = PostMatchUtils::Result();
    if (Battle().IsPVP) {
        RewardManager::GetClientQuestReward(summary.xp, true, result.resultWin);
        if (result.resultReceived) RewardManager::AddPVPBattleReward(summary.lootGemCount);
    } else if (Battle().IsFactionFeud && result.resultWin) {
        RewardManager::Current() = {};
        for (const int amount : {2, 3, 5}) {
            if (const auto box = RewardEntry::TryMake("FF_LootBox_Health", amount))
                RewardManager::Current().ItemLooted.push_back(*box);
        }
    }
}

std::string JoinOpponentNames() {
    std::vector<std::string> names;
    for (const WrestlerPtr& opponent : Battle().OpponentWrestlers) {
        if (opponent) names.push_back(opponent->Form->Name());
    }
    return fmt::to_string(fmt::join(names, " / "));
}

void JumpTo(ReturnLocation location) {
    SceneFlowManager::Instance()->mReturnLocation = ReturnLocation::NotSet;
    GotoFrontEnd::To(location);
}

void JumpToFeud(ReturnLocation location) {
    JumpTo(Neighbour<IFactions>().GetPlayerAllianceName().empty() ? ReturnLocation::MainMenu : location);
}

void EndPostMatch(ReturnLocation location) {
    if (location == ReturnLocation::FightMenu || location == ReturnLocation::FightCardHub) return JumpTo(location);
    if (location == ReturnLocation::FactionFeudPrep) return JumpToFeud(location);
    if (location == ReturnLocation::NotSet) {
        const bool followsLink = !DeepLinkManager::CachedTargetURI().empty();
        if (std::exchange(Battle().IsFactionFeud, false) && !followsLink)
            return JumpToFeud(ReturnLocation::FactionFeud);
        if (Battle().IsPVP && !followsLink) location = ReturnLocation::Pvp;
    }
    if (location != ReturnLocation::NotSet) SceneFlowManager::Instance()->mReturnLocation = location;
    ScreenFadeController::Instance()->ShowBlackFade(Completion([](Outcome outcome) {
        if (outcome == Outcome::Done) PostMatchUtils::LoadFrontEndSceneAfterFade();
    }));
}

// A lost fight completes no block of the tutorial, so only a win waits for one.
Routine EndFirstTimeFight(ReturnLocation location) {
    static const std::map<std::string, std::string> blocks{
        {"Q_FTUE_000", "Fight1_v2"}, {"Q_FTUE_001", "Fight2_v2"}, {"Q_FTUE_002", "Fight3_v2"}};
    const auto block = blocks.find(GetQuestId());
    if (block != blocks.end() && PostMatchUtils::Result().resultWin)
        co_await Until([&] { return Neighbour<ITutorial>().IsBlockComplete(block->second); });
    co_await Until([] { return !YKMultiplayer::Instance()->IsBlocked(); });
    EndPostMatch(location);
}

}  // namespace

FightResult& PostMatchUtils::Result() {
    static FightResult result;
    return result;
}

Event<>& PostMatchUtils::OnMatchResultReceived() {
    static Event<> event;
    return event;
}

void PostMatchUtils::ResetEndMatchResult() {
    Result() = {};
}

void PostMatchUtils::StartPostMatch(bool win) {
    Result().resultWin = win;
    UIManager::Instance()->QueuePush(win ? victoryScreen : defeatScreen);
}

Ref<UIScreen> PostMatchUtils::GetScreen() {
    const Ref<UIScreen> victory = UIManager::Instance()->GetScreen(victoryScreen);
    return victory ? victory : UIManager::Instance()->GetScreen(defeatScreen);
}

PostMatchUtils::Titles PostMatchUtils::GetTitles() {
    const GameStateData& battle = Battle();
    if (battle.IsPVP) {
        const IPvp& pvp = Neighbour<IPvp>();
        return {pvp.GetSelectedOpponentName().value_or(JoinOpponentNames()), pvp.GetLeagueName().value_or("Unranked")};
    }
    if (battle.IsFactionFeud) {
        const std::optional<IFeud::FeudOpponent> opponent = Neighbour<IFeud>().GetFeudOpponent();
        if (!opponent) return {};
        return opponent->memberName.empty() ? Titles{JoinOpponentNames(), ""}
                                            : Titles{opponent->memberName, opponent->factionName};
    }
    if (!battle.CurrentActiveQuest) return {};
    const BattleQuest& quest = *battle.CurrentActiveQuest;
    const QuestData* row = Campaign::GetActiveQuest();
    if (!row) return {};
    Titles titles{QelLocalization::Get(row->LevelName), ""};
    if (!quest.levelNumber.empty()) titles.title = quest.levelNumber + "  -  " + titles.title;
    if (row->League)
        titles.subtitle = QelLocalization::Get(battle.IsFightCard ? "!!NAV_TITLE_FIGHT_CLUB" : row->League->BookName);
    return titles;
}

void PostMatchUtils::MatchResultReceived(const FightSummary& summary) {
    const bool win = Result().resultWin;
    IAdverts& adverts = Neighbour<IAdverts>();
    if (FeatureSwitches::InterstitialAds_Active() && adverts.IsAdvertPlacementActive("Interstitial"))
        adverts.LoadInterstitial();
    Analytics::SetWinForBattleDataTrack(win);
    Campaign::Progress().RatingRequestTrigger = win;
    if (win) RecordWin(summary.starCount);
    if (win && !Battle().IsPVP) HandleAnalytics(true);
    AssembleRewards(summary);
    Analytics::TrackBattleComplete(win, summary.starCount, summary.lootGemCount, Result().matchWarScore.value_or(0));
    PlayerInfoScript::SaveGR();
    OnMatchResultReceived().Raise();
}

void PostMatchUtils::HandleAnalytics(bool win) {
    GameStateData& battle = Battle();
    Count("battles_completed");
    Count(battle.IsPVP ? "num_pvp_played" : "num_pve_played");
    if (win && !Neighbour<ITutorial>().IsFTUEComplete()) return;

    const bool failedBefore = battle.PreviouslyFailedQuestID == GetQuestId();
    battle.FailedQuestCount = win ? 0 : 1 + (failedBefore ? battle.FailedQuestCount : 0);
    battle.PreviouslyFailedQuestID = win ? "" : GetQuestId();
    QelSegmentationManager::Instance().SetUserAttribute("lp.failed_same_quest_count", battle.FailedQuestCount);
    Count(win ? "battles_won" : "battles_lost");
    if (win) {
        Count(battle.IsPVP ? "num_pvp_won" : "num_pve_won");
        ReportCompletedQuest();
    }
    QelSegmentationManager::Instance().ForceContentUpdate();
}

void PostMatchUtils::Exit(ReturnLocation returnLocation) {
    if (Neighbour<ITutorial>().IsFTUEComplete()) {
        Campaign::RefreshPVEProgress();
        return EndPostMatch(returnLocation);
    }
    if (const Ref<UIScreen> screen = GetScreen()) screen->StartRoutine(EndFirstTimeFight(returnLocation));
}

void PostMatchUtils::LoadFrontEndSceneAfterFade() {
    Neighbour<ITutorial>().OnFightLeft();
    UIManager::Instance()->ForceClearQueue();
    SceneFlowManager::Instance()->LoadFrontEndScene();
}

void PostMatchUIScreen::ManagedUpdate() {
    if (mExitTriggeredByDeepLink || DeepLinkManager::CachedTargetURI().empty()) return;
    mExitTriggeredByDeepLink = true;
    SimplePopupController::Instance()->ShowPrompt({.title = "!!GIVE_UP_TITLE",
                                                   .body = Battle().IsPVP ? "!!GIVE_UP_PROMPT2" : "!!GIVE_UP_PROMPT1",
                                                   .negativeCallback = [] { PostMatchUtils::Exit(); },
                                                   .buttonText = "!!BUTTON_STAY",
                                                   .noButtonText = "!!BUTTON_QUIT",
                                                   .ignoreBackButton = true});
}

void PostMatchUIScreen::Back() {
    if (PostMatchUtils::Result().resultReceived) PostMatchUtils::Exit();
}
