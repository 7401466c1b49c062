#include "battle/fight/controller/BattleServerController.h"
#include "battle/controller/BattleEvents.h"
#include "battle/fight/rules/LootTiers.h"
#include "battle/fight/rules/combat/FightState.h"
#include "battle/fight/screens/PostMatchUtils.h"
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "engine/base/Guard.h"
#include "engine/routines/Waits.h"
#include "frontend/loading/ScreenFades.h"
#include "inventory/ConsumableSelectionManager.h"
#include "loot/RewardManager.h"
#include "modes/events/IWinStreak.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/FightRecords.h"
#include "profile/PlayerInfoScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

using enum PlayerType;

/// The server hears of loot boxes as the loot gems that open so many. Each star opens one, and so does each tier of the
/// loot gems that the player has burst.
int CountLootGems(const GRBattleResult& result, int lootGemCount) {
    if (MiscParams::ForcedNumberOfLootGemsBroken() >= 0) return MiscParams::ForcedNumberOfLootGemsBroken();
    if (result.starCount < 1) return 0;
    const int boxes = result.starCount + LootTiers::GetEarnedLootCountForNumDestroyedLootGems(lootGemCount);
    return LootTiers::GetRequiredLootGemCount(std::min(boxes, LootTiers::count) - 1);
}

// A guest who has joined during the fight is nobody's, even if the player has such a wrestler too.
void AddDamage(const TeamInfo& users, EndMatchRequest& report) {
    for (const auto& player : users.players) {
        if (!player->Wrestler->IsPlayerOwned()) continue;
        report.wrestlerIds.push_back(player->Wrestler->Form->ID);
        report.damageList.push_back(Neighbour<ITutorial>().IsFTUEComplete() ? FightState::GetHealthLost(*player) : 0);
    }
}

void MatchEndErrorHandler() {
    Homecoming::Set({ReturnLocation::MainMenu});
    PostMatchUtils::LoadFrontEndSceneAfterFade();
}

std::string MatchStartError(int errorCode, const auto& request) {
    if (errorCode != ErrorCode::QuestLocked) return YKMultiplayer::DescribeRefusal(errorCode);
    return FillText("!!QUEST_IS_LOCKED", {request.bookId, request.difficulty, request.leagueId, request.questId});
}

StartMatchRequest MakeStartRequest() {
    const GameStateData& battle = GameStateData::Current();
    StartMatchRequest request;
    for (const WrestlerPtr& wrestler : battle.PlayerWrestlers) {
        if (wrestler && wrestler->IsPlayerOwned()) request.wrestlerIds[wrestler->Form->ID] = wrestler->GetTrainerIDs();
    }
    ConsumableSelectionManager::CleanSelectedConsumables();
    request.consumableIds = GRPlayerData::Current().SelectedConsumableIDs;
    if (const auto streak = Neighbour<IWinStreak>().GetRunningWinStreak()) request.streakEventId = streak->eventId;
    battle.GetKind().DescribeStart(request);
    return request;
}

void FinishStartMatch() {
    PostMatchUtils::ResetEndMatchResult();
    GRPlayerData::Current().PreMatchRankXP = GRPlayerData::Current().RankXP;
    Homecoming::Set({ReturnLocation::Map});
    GameStateData::Current().GetKind().OnStarted();
    PlayerInfoScript::SaveGR();
}

Routine AskToStart(StartMatchRequest request, Completion accepted) {
    const auto op = MakeOp(request);
    op->tellsRefusal = false;
    co_await op->SendAndBlock();
    if (!op->succeeded) {
        SimplePopupController::Instance()->ShowServerErrorMessage(
            "!!ERROR_MATCH_START", MatchStartError(op->errorCode, request), [accepted] { accepted.Fail(); });
        co_return;
    }
    const InputLock::Hold lock;
    GRResourceData::Current().ProcessUpdateWrestlers(op->reply.wrestlers);
    FinishStartMatch();
    accepted.Done();
    if (const auto fade = ScreenFadeController::Instance())
        co_await Answer([fade](Completion covered) { fade->ShowBlackFade(covered); });
    SceneFlowManager::Instance()->LoadFightScene();
}

Routine SendReport(EndMatchRequest report, GRBattleResult result, int lootGemCount) {
    const auto op = MakeOp(report);
    op->tellsRefusal = false;
    co_await op->SendAndBlock();
    if (!op->succeeded) {
        SimplePopupController::Instance()->ShowServerErrorMessage(
            "!!MATCH_END_ERROR", MatchStartError(op->errorCode, report), MatchEndErrorHandler);
        co_return;
    }
    // The result screens wait for this, so results that cannot be read count as none.
    co_await Answer([&](Completion recorded) {
        RewardManager::Current() = {};
        Guarded(nullptr, "Recording a match",
                [&] { GameStateData::Current().GetKind().Record(result, op->reply.results, std::move(recorded)); });
    });
    PostMatchUtils::MatchResultReceived(result, lootGemCount);
}

}  // namespace

void BattleServerController::StartMatch(Completion accepted) {
    YKMultiplayer::Instance()->StartRoutine(AskToStart(MakeStartRequest(), std::move(accepted)));
}

void BattleServerController::StartTutorialMatch() {
    FinishStartMatch();
    SceneFlowManager::Instance()->LoadFightScene();
}

void BattleServerController::PayForResurrection(const FightState& fight, Completion paid) {
    const std::optional<BattleQuest>& quest = GameStateData::Current().CurrentActiveQuest;
    const ResurrectRequest request{.wrestlerId = fight.teams.Get(User).players.front()->Wrestler->Form->ID,
                                   .resurrectCount = fight.Continues,
                                   .battleId = Analytics::GetBattleID(),
                                   .stageId = quest ? quest->ID : ""};
    const auto op = MakeOp(request, [paid](bool succeeded, const JsonObject&) {
        if (succeeded) return paid.Done();
        SimplePopupController::Instance()->ShowServerErrorMessage("!!RESCUE_FAILED", "!!RESCUE_FAILED_DESC",
                                                                  [paid] { paid.Fail(); });
    });
    op->tellsRefusal = false;
    op->ExecuteBlocking();
}

EndMatchRequest BattleServerController::MakeReport(const FightState& fight, GRBattleResult result) {
    const TeamInfo& users = fight.teams.Get(User);
    EndMatchRequest report{.difficulty = GRPlayerData::Current().GameDifficulty,
                           .stars = result.starCount,
                           .win = fight.GetOutcomeTrigger() == OutcomeTrigger::quit ? -1 : result.winorlose,
                           .lootGemsDestroyed = CountLootGems(result, users.lootGemCount),
                           .totalPlayerTalent = GRResourceData::GetTotalTalentOfWrestlersOnTeam(true),
                           .totalOpponentTalent = GRResourceData::GetTotalTalentOfWrestlersOnTeam(false),
                           .battleId = Analytics::GetBattleID()};
    AddDamage(users, report);
    if (FeatureSwitches::FactionWars_r14_Active()) {
        report.opponentWrestlerIds.emplace();
        report.fourMatches = users.fourMatchCount;
        report.fiveMatches = users.fiveMatchCount;
    }
    if (const auto streak = Neighbour<IWinStreak>().GetRunningWinStreak()) report.streakEventId = streak->eventId;
    GameStateData::Current().GetKind().DescribeEnd(fight, result, report);
    return report;
}

void BattleServerController::OnMatchOver(const FightState& fight, GRBattleResult result) {
    const EndMatchRequest report = MakeReport(fight, result);
    const TeamInfo& users = fight.teams.Get(User);
    PostMatchUtils::Result().starCount = result.starCount;
    PostMatchUtils::Result().lastInRing = users.GetActive().Wrestler;
    PostMatchUtils::StartPostMatch(result.winorlose);
    if (Neighbour<ITutorial>().IsFTUEComplete()) {
        YKMultiplayer::Instance()->StartRoutine(SendReport(report, result, users.lootGemCount));
    } else {
        PostMatchUtils::Result().resultReceived = true;
        RewardManager::TutorialPVERewards(report.questId);
    }
}
