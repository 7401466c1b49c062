#include "battle/fight/controller/BattleServerController.h"
#include "battle/controller/BattleEvents.h"
#include "battle/fight/rules/combat/FightState.h"
#include "battle/fight/screens/PostMatchUtils.h"
#include "core/gates/FeatureSwitches.h"
#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "engine/routines/Waits.h"
#include "frontend/loading/ScreenFades.h"
#include "inventory/ConsumableSelectionManager.h"
#include "loot/RewardManager.h"
#include "loot/rules/RewardRecords.h"
#include "modes/events/IWinStreak.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/FightRecords.h"
#include "net/scenes/SceneFlowManager.h"
#include "profile/PlayerInfoScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/input/InputLock.h"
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

std::string GetMatchType(MatchMode mode) {
    if (mode == MatchMode::PVP) return "pvp";
    return mode == MatchMode::FF ? "ff" : "pve";
}

void AddQuest(const BattleQuest& quest, auto& report) {
    report.questId = quest.ID;
    if (!quest.bookId.empty()) report.bookId = quest.bookId;
    if (!quest.leagueId.empty()) report.leagueId = quest.leagueId;
}

void MatchEndErrorHandler() {
    SceneFlowManager::Instance()->mReturnLocation = ReturnLocation::MainMenu;
    PostMatchUtils::LoadFrontEndSceneAfterFade();
}

std::string MatchStartError(int errorCode, const auto& request) {
    if (errorCode != ErrorCode::QuestLocked) return YKMultiplayer::DescribeRefusal(errorCode);
    return FillText("!!QUEST_IS_LOCKED", {request.bookId, request.difficulty, request.leagueId, request.questId});
}

StartMatchRequest MakeStartRequest() {
    const GameStateData& battle = GetBattle();
    StartMatchRequest request{.wrestlerIds = {}, .matchType = GetMatchType(battle.GetMatchMode())};
    for (const WrestlerPtr& wrestler : battle.PlayerWrestlers) {
        if (wrestler && wrestler->IsPlayerOwned()) request.wrestlerIds[wrestler->Form->ID] = wrestler->GetTrainerIDs();
    }
    if (request.matchType == "pve" && battle.CurrentActiveQuest) {
        AddQuest(*battle.CurrentActiveQuest, request);
        request.difficulty = GRPlayerData::Current().GameDifficulty;
    }
    if (!battle.IsPVP) {
        ConsumableSelectionManager::CleanSelectedConsumables();
        request.consumableIds = GRPlayerData::Current().SelectedConsumableIDs;
    }
    if (const auto streak = Neighbour<IWinStreak>().GetRunningWinStreak()) request.streakEventId = streak->eventId;
    return request;
}

void FinishStartMatch() {
    PostMatchUtils::ResetEndMatchResult();
    GRPlayerData::Current().PreMatchRankXP = GRPlayerData::Current().RankXP;
    SceneFlowManager::Instance()->mReturnLocation = ReturnLocation::Map;
    if (const std::optional<BattleQuest>& quest = GetBattle().CurrentActiveQuest) Campaign::OnQuestStarted(quest->ID);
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

int ReadNumber(std::span<const JsonValue> values, size_t position, int fallback) {
    return position < values.size() && values[position].is_int64() ? static_cast<int>(values[position].get_int64())
                                                                   : fallback;
}

std::span<const JsonValue> ReadList(std::span<const JsonValue> values, size_t position) {
    if (position >= values.size() || !values[position].is_array()) return {};
    return values[position].get_array();
}

QuestRewards ParsePVERewards(std::span<const JsonValue> results) {
    const std::span<const JsonValue> list = ReadList(results, 0);
    if (list.size() < 2) return {};
    return {.XP = ReadNumber(list, list.size() - 2, 0),
            .GuaranteedRewardEntry = RewardRecords::Read(list.back()),
            .ItemLooted = RewardRecords::ReadAll(list.first(list.size() - 2)),
            .BaseRewardsCount = ReadNumber(results, 2, QuestRewards().BaseRewardsCount)};
}

void ReadFeudResult(std::span<const JsonValue> results, int firstHP) {
    FightResult& result = PostMatchUtils::Result();
    const std::span<const JsonValue> team = ReadList(results, 0);
    if (!team.empty() && team.front().is_object())
        result.factionFeudPlayerHPDelta = QZUtils::LoadInt(team.front().get_object(), "CurrentHP", firstHP) - firstHP;
    result.matchWarScore = ReadNumber(results, 1, 0);
    if (results.size() > 2 && results[2].is_object()) result.scoreBreakdown = results[2].get_object();
}

void ReadResults(const EndMatchRequest::Reply& reply, PostMatchUtils::FightSummary& summary) {
    if (reply.matchType == "pve") RewardManager::Current() = ParsePVERewards(reply.results);
    if (reply.matchType == "ff") ReadFeudResult(reply.results, summary.firstHP);
    if (reply.matchType == "pvp" && !reply.results.empty()) {
        const auto reward = FromWire<GRBattleReward>(reply.results.front(), WireSource::Reply);
        PostMatchUtils::Result().fameChange = reward.famepointdelta;
        summary.xp = reward.xp;
    }
}

Routine SendReport(EndMatchRequest report, PostMatchUtils::FightSummary summary, bool isFightCard) {
    const auto op = MakeOp(report);
    op->tellsRefusal = false;
    co_await op->SendAndBlock();
    if (!op->succeeded) {
        SimplePopupController::Instance()->ShowServerErrorMessage(
            "!!MATCH_END_ERROR", MatchStartError(op->errorCode, report), MatchEndErrorHandler);
        co_return;
    }
    ReadResults(op->reply, summary);
    if (isFightCard) co_await Answer([](Completion loaded) { Campaign::RefreshPVEProgress(loaded); });
    PostMatchUtils::Result().resultReceived = true;
    PostMatchUtils::MatchResultReceived(summary);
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
    const std::optional<BattleQuest>& quest = GetBattle().CurrentActiveQuest;
    const ResurrectRequest request{.wrestlerId = fight.teams.Get(User).players.front()->Wrestler->Form->ID,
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
    EndMatchRequest report{.matchType = GetMatchType(fight.mode),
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
    if (const auto streak = Neighbour<IWinStreak>().GetRunningWinStreak()) report.streakEventId = streak->eventId;
    return report;
}

void BattleServerController::OnMatchOver(const FightState& fight, GRBattleResult result) {
    const EndMatchRequest report = MakeReport(fight, result);
    const TeamInfo& users = fight.teams.Get(User);
    PostMatchUtils::Result().starCount = result.starCount;
    PostMatchUtils::Result().lastInRing = users.GetActive().Wrestler;
    PostMatchUtils::StartPostMatch(result.winorlose);
    if (report.matchType == "pve" && !Neighbour<ITutorial>().IsFTUEComplete()) {
        PostMatchUtils::Result().resultReceived = true;
        return RewardManager::TutorialPVERewards(report.questId);
    }

    const bool isFightCard = fight.mode == MatchMode::FC;
    const TeamInfo& opponents = fight.teams.Get(Opponent);
    if (isFightCard)
        Neighbour<IFightCards>().UpdateOpponentHealth(report.leagueId, report.questId, GetHealthFractions(opponents));
    if (isFightCard && result.winorlose) Neighbour<IFightCards>().RecordPlayerVictory(GetWrestlerIds(opponents));
    const PostMatchUtils::FightSummary summary{
        .starCount = result.starCount, .lootGemCount = users.lootGemCount, .firstHP = users.players.front()->HP};
    YKMultiplayer::Instance()->StartRoutine(SendReport(report, summary, isFightCard));
}
