#include "battle/controller/BattleServerController.h"
#include "battle/controller/BattleEvents.h"
#include "battle/rules/combat/FightState.h"
#include "battle/screens/results/PostMatchUtils.h"
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "engine/routines/Waits.h"
#include "loot/ILoot.h"
#include "modes/events/ILiveEvents.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/ICampaign.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/FightRecords.h"
#include "net/scenes/SceneFlowManager.h"
#include "profile/PlayerInfoScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

using enum PlayerType;

const GameStateData& GetBattle() {
    return PlayerInfoScript::Instance()->StateData;
}

WrestlerPtr FindOwned(const PlayerState& player) {
    return GRResourceData::Current().GetWrestler(player.Wrestler->Form->ID);
}

int GetLootGemThreshold(int stars) {
    if (MiscParams::ForcedNumberOfLootGemsBroken() >= 0) return MiscParams::ForcedNumberOfLootGemsBroken();
    const std::array byStars{0, MiscParams::OneLootDropReq(), MiscParams::TwoLootDropReq(),
                             MiscParams::ThreeLootDropReq()};
    return byStars[std::clamp(stars, 0, 3)];
}

std::vector<float> GetHealthFractions(const TeamInfo& team) {
    std::vector<float> fractions;
    for (const auto& player : team.players)
        fractions.push_back(static_cast<float>(player->HP) / static_cast<float>(player->Wrestler->HP()));
    return fractions;
}

std::vector<std::string> GetWrestlerIds(const TeamInfo& team) {
    std::vector<std::string> ids;
    for (const auto& player : team.players) ids.push_back(player->Wrestler->Form->ID);
    return ids;
}

void AddDamage(const TeamInfo& users, EndMatchRequest& report) {
    for (const auto& player : users.players) {
        if (!FindOwned(*player)) continue;
        report.wrestlerIds.push_back(player->Wrestler->Form->ID);
        report.damageList.push_back(Neighbour<ITutorial>().IsFTUEComplete() ? FightState::GetHealthLost(*player) : 0);
    }
}

void AddQuest(const BattleQuest& quest, EndMatchRequest& report) {
    report.questId = quest.ID;
    if (!quest.bookId.empty()) report.bookId = quest.bookId;
    if (!quest.leagueId.empty()) report.leagueId = quest.leagueId;
}

void MatchEndErrorHandler() {
    SceneFlowManager::Instance()->mReturnLocation = ReturnLocation::MainMenu;
    PostMatchUtils::LoadFrontEndSceneAfterFade();
}

// The mode of the match has read its part of the reply by the time when the routine goes on.
Routine SendReport(EndMatchRequest report, PostMatchUtils::FightSummary summary, bool isFightCard) {
    const auto op = MakeOp(report);
    op->tellsRefusal = false;
    co_await op->SendAndBlock();
    if (!op->succeeded) {
        SimplePopupController::Instance()->ShowServerErrorMessage(
            "!!MATCH_END_ERROR", YKMultiplayer::DescribeRefusal(op->errorCode), MatchEndErrorHandler);
        co_return;
    }
    if (isFightCard) co_await Answer([](Completion loaded) { Neighbour<ICampaign>().LoadProgress(loaded); });
    PostMatchUtils::Result().resultReceived = true;
    PostMatchUtils::MatchResultReceived(summary);
}

}  // namespace

void BattleServerController::FinishStartMatch(bool skipLoadBattleScene) {
    PostMatchUtils::ResetEndMatchResult();
    if (!skipLoadBattleScene) SceneFlowManager::Instance()->LoadBattleScene(false, false);
    if (const std::optional<BattleQuest>& quest = GetBattle().CurrentActiveQuest)
        Neighbour<ICampaign>().OnQuestStarted(quest->ID);
    PlayerInfoScript::SaveGR();
}

void BattleServerController::PayForResurrection(const FightState& fight, Completion paid) {
    const std::optional<BattleQuest>& quest = GetBattle().CurrentActiveQuest;
    const ResurrectRequest request{.wrestlerId = fight.teams.Get(User).GetActive().Wrestler->Form->ID,
                                   .resurrectCount = fight.Continues,
                                   .battleId = Analytics::GetBattleID(),
                                   .stageId = quest && fight.mode != MatchMode::PVP ? quest->ID : ""};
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
    const TeamInfo& opponents = fight.teams.Get(Opponent);
    const bool isFeud = fight.mode == MatchMode::FF;
    const bool isAgainstPlayer = isFeud || fight.mode == MatchMode::PVP;
    EndMatchRequest report{.matchType = !isAgainstPlayer ? "pve"
                                        : isFeud         ? "ff"
                                                         : "pvp",
                           .difficulty = GRPlayerData::Current().GameDifficulty,
                           .stars = result.starCount,
                           .pins = isAgainstPlayer ? result.pinCount : 0,
                           .pinned = isAgainstPlayer ? result.pinnedCount : 0,
                           .win = fight.GetOutcomeTrigger() == OutcomeTrigger::quit ? -1 : result.winorlose,
                           .lootGemsDestroyed = GetLootGemThreshold(result.starCount),
                           .totalPlayerTalent = GRResourceData::GetTotalTalentOfWrestlersOnTeam(true),
                           .totalOpponentTalent = GRResourceData::GetTotalTalentOfWrestlersOnTeam(false),
                           .battleId = Analytics::GetBattleID()};
    AddDamage(users, report);
    if (GetBattle().CurrentActiveQuest) AddQuest(*GetBattle().CurrentActiveQuest, report);
    if (isFeud) report.opponentDamageList = GetHealthFractions(opponents);
    if (FeatureSwitches::FactionWars_r14_Active()) {
        report.opponentWrestlerIds = isFeud ? GetWrestlerIds(opponents) : std::vector<std::string>();
        report.fourMatches = users.fourMatchCount;
        report.fiveMatches = users.fiveMatchCount;
    }
    if (const auto streak = Neighbour<ILiveEvents>().GetRunningWinStreak()) report.streakEventId = streak->eventId;
    return report;
}

void BattleServerController::OnMatchOver(const FightState& fight, GRBattleResult result) {
    const EndMatchRequest report = MakeReport(fight, result);
    PostMatchUtils::StartPostMatch(result.winorlose);
    if (report.matchType == "pve" && !Neighbour<ITutorial>().IsFTUEComplete()) {
        PostMatchUtils::Result().resultReceived = true;
        return Neighbour<ILoot>().TutorialPVERewards(report.questId);
    }

    const bool isFightCard = fight.mode == MatchMode::FC;
    const TeamInfo& opponents = fight.teams.Get(Opponent);
    if (isFightCard)
        Neighbour<IFightCards>().UpdateOpponentHealth(report.leagueId, report.questId, GetHealthFractions(opponents));
    if (isFightCard && result.winorlose) Neighbour<IFightCards>().RecordPlayerVictory(GetWrestlerIds(opponents));
    const PostMatchUtils::FightSummary summary{result.starCount, fight.teams.Get(User).lootGemCount};
    YKMultiplayer::Instance()->StartRoutine(SendReport(report, summary, isFightCard));
}

void BattleServerController::ProcessLossByGiveup(const FightState& fight) {
    for (const auto& player : fight.teams.Get(User).players) {
        if (const WrestlerPtr owned = FindOwned(*player)) owned->SetCurrentHP(0);
    }
    PlayerInfoScript::SaveGR();
}
