#include "social/feud/FeudMatch.h"

#include "battle/controller/BattleEvents.h"
#include "battle/fight/rules/FightSetup.h"
#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "loot/RewardManager.h"
#include "modes/events/IAchievements.h"
#include "net/protocol/FeudRecords.h"
#include "net/protocol/FightRecords.h"
#include "social/feud/FactionFeudManager.h"

void FeudMatch::DescribeStart(StartMatchRequest& request) const {
    request.matchType = "ff";
}

void FeudMatch::Stage(FightSetup& setup) const {
    setup.terms = {.canRevive = false, .earnsStars = false, .deadline = brawlEnd, .grace = graceOfFeudFights};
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
}

/// The results are the records of the team, which have come by themselves, the war score and its breakdown.
void FeudMatch::Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) {
    warScore = results.size() > 1 ? FromWire<int>(results[1]) : 0;
    isTooLate = results.size() > 2 && results[2] == JsonValue(JsonObject());
    Analytics::SetBattleWarScore(warScore);

    QuestRewards& rewards = RewardManager::Current();
    rewards = {};
    if (result.winorlose) {
        const auto show = [&](std::string_view currencyId, int amount) {
            const std::optional<RewardEntry> reward = RewardEntry::TryMake(currencyId, amount);
            if (reward && amount > 0) rewards.ItemLooted.push_back(*reward);
        };
        show("FF_WarScore", warScore);
        for (const int percent : MiscParams::LootBoxHealBonus()) show("FF_LootBox_Health", percent);
        rewards.BaseRewardsCount = static_cast<int>(rewards.ItemLooted.size());
        Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Win_PVE, 1);
        Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Daily_Win_PVE, 1);
    }
    if (const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance()) feuds->Refresh();
    recorded.Done();
}

std::optional<RewardEntry> FeudMatch::GetLoss() const {
    return warScore > 0 ? RewardEntry::TryMake("FF_WarScore", warScore) : std::nullopt;
}

MatchKind::Titles FeudMatch::GetTitles() const {
    return rival.memberName.empty() ? Titles{GetOpponentNames(), ""} : Titles{rival.memberName, rival.factionName};
}
