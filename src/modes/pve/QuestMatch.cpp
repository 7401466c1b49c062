#include "modes/pve/QuestMatch.h"

#include "battle/fight/rules/FightSetup.h"
#include "battle/level/LevelBoards.h"
#include "core/text/QelLocalization.h"
#include "loot/RewardManager.h"
#include "loot/rules/RewardRecords.h"
#include "modes/events/IAchievements.h"
#include "modes/lineup/rules/LineupRules.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/FightRecords.h"
#include "profile/account/GRPlayerData.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

void AddQuest(const QuestData& quest, auto& message) {
    message.questId = quest.ID;
    message.difficulty = quest.Difficulty;
    if (!quest.League) return;
    message.leagueId = quest.League->ID;
    if (quest.League->IsBook()) message.bookId = quest.League->BookID;
}

int ReadNumber(std::span<const JsonValue> values, size_t position, int fallback) {
    return position < values.size() && values[position].is_number() ? FromWire<int>(values[position]) : fallback;
}

/// The first of the results is a list: the rewards, the rank XP, and last the prize for the first win. The faction's XP
/// follows, and then the number of base rewards.
QuestRewards ReadRewards(std::span<const JsonValue> results) {
    if (results.empty() || !results[0].is_array() || results[0].get_array().size() < 2) return {};
    const std::span<const JsonValue> list = results[0].get_array();
    const std::span<const JsonValue> loot = list.first(list.size() - 2);
    const int baseCount =
        std::clamp(ReadNumber(results, 2, QuestRewards().BaseRewardsCount), 0, static_cast<int>(loot.size()));
    QuestRewards rewards{.XP = ReadNumber(list, list.size() - 2, 0),
                         .GuaranteedRewardEntry = RewardRecords::Read(list.back()),
                         .BaseRewardsCount = baseCount};
    // One that is unknown here leaves its place empty, so that each loot box shows its own.
    for (const JsonValue& record : loot)
        rewards.ItemLooted.push_back(RewardRecords::Read(record).value_or(RewardEntry()));
    return rewards;
}

}  // namespace

void QuestMatch::DescribeStart(StartMatchRequest& request) const {
    AddQuest(quest, request);
}

void QuestMatch::OnStarted() {
    team = GameStateData::Current().PlayerWrestlers;
    Campaign::OnQuestStarted(quest.ID);
}

void QuestMatch::Stage(FightSetup& setup) const {
    if (!quest.Board.empty()) setup.board = FightSetup::LoadBoard(LevelBoards::GetContent(), quest.Board);
    const std::vector<FightSetup::LineUp> waves = quest.BuildWaves();
    for (size_t wave = 1; wave < waves.size(); ++wave) setup.waves.push_back(waves[wave]);
    setup.conditions.opponentFactors = quest.ToBattleQuest().AIStatsFactors;
}

MatchKind::Scenery QuestMatch::GetScenery() const {
    return {quest.BattleBG, quest.League ? quest.League->Arena : "", quest.IsBoss};
}

void QuestMatch::DescribeBattle(JsonObject& event) const {
    if (quest.League && quest.League->IsLimitedTime()) event["battle_type"] = "Limited Time Quest";
    event["stage_id"] = quest.ID;
    event["level_difficulty"] = GRPlayerData::Current().GetGameDifficultyText();
    if (!quest.LevelNo.empty()) event["mission_number"] = quest.LevelNo;
}

void QuestMatch::DescribeEnd(const FightState&, const GRBattleResult&, EndMatchRequest& report) {
    AddQuest(quest, report);
}

void QuestMatch::Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) {
    RewardManager::Current() = ReadRewards(results);
    Campaign::Progress().EarnedFactionXP = ReadNumber(results, 1, 0);
    if (result.winorlose) RecordWin(result.starCount);
    recorded.Done();
}

void QuestMatch::RecordWin(int starCount) {
    IAchievements& achievements = Neighbour<IAchievements>();
    achievements.SetAchievement(AchievementConditionType::Win_PVE, 1);
    achievements.SetAchievement(AchievementConditionType::Daily_Win_PVE, 1);
    Campaign::ProcessUnlocks(quest.ID, starCount);
}

MatchKind::Titles QuestMatch::GetTitles() const {
    const std::string name = QelLocalization::Get(quest.LevelName);
    return {quest.LevelNo.empty() ? name : quest.LevelNo + "  -  " + name,
            quest.League ? QelLocalization::Get(quest.League->BookName) : ""};
}

int QuestMatch::GetXP() const {
    return quest.XPReward;
}

std::string QuestMatch::GetGiveUpWarning() const {
    return CampaignRoute::IsForBeginners(quest) ? "!!GIVE_UP_PROMPT_BEGINNER" : "!!GIVE_UP_PROMPT1";
}

std::optional<ReturnLocation> QuestMatch::StageRematch() {
    GameStateData::Current().PlayerWrestlers = team;
    if (LineupRules::Of(quest).Check(team) != LineupRules::Fault::None) return ReturnLocation::PVEPrep;
    Campaign::StageQuest(quest, GameStateData::Current().Kind);
    return {};
}
