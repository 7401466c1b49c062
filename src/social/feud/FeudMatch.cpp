#include "social/feud/FeudMatch.h"

#include "battle/controller/BattleEvents.h"
#include "battle/fight/rules/FightSetup.h"
#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "loot/RewardManager.h"
#include "modes/events/IAchievements.h"
#include "net/protocol/FightRecords.h"

void FeudMatch::DescribeStart(StartMatchRequest& request) const {
    request.matchType = "ff";
}

void FeudMatch::Stage(FightSetup& setup) const {
    setup.terms = {.canRevive = false, .earnsStars = false, .deadline = brawlEnd};
}

void FeudMatch::DescribeBattle(JsonObject& event) const {
    event["battle_type"] = "faction_feud";
    event["match_type"] = XvYMatchType::SINGLE.ToString();
}

void FeudMatch::DescribeEnd(const FightState& fight, const GRBattleResult& result, EndMatchRequest& report) {
    report.matchType = "ff";
    report.pins = result.pinCount;
    report.pinned = result.pinnedCount;
    DescribeOpponents(fight, report);
    finalHealth = fight.teams.Get(PlayerType::User).players.front()->HP;
}

/// The results are the records of the team, the war score and its breakdown.
void FeudMatch::Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) {
    if (!results.empty() && results[0].is_array() && !results[0].get_array().empty() && results[0].at(0).is_object())
        healthChange = QZUtils::LoadInt(results[0].at(0).get_object(), "CurrentHP", finalHealth) - finalHealth;
    if (results.size() > 1 && results[1].is_int64()) warScore = static_cast<int>(results[1].get_int64());
    if (results.size() > 2 && results[2].is_object()) scoreBreakdown = results[2].get_object();
    Analytics::SetBattleWarScore(warScore);

    RewardManager::Current() = {};
    if (result.winorlose) {
        for (const int amount : MiscParams::LootBoxHealBonus()) {
            if (const auto box = RewardEntry::TryMake("FF_LootBox_Health", amount))
                RewardManager::Current().ItemLooted.push_back(*box);
        }
        Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Win_PVE, 1);
        Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Daily_Win_PVE, 1);
    }
    recorded.Done();
}

MatchKind::Titles FeudMatch::GetTitles() const {
    return rival.memberName.empty() ? Titles{GetOpponentNames(), ""} : Titles{rival.memberName, rival.factionName};
}
