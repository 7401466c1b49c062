#include "modes/pvp/TournamentMatch.h"

#include "battle/fight/rules/FightSetup.h"
#include "loot/RewardManager.h"
#include "modes/events/IAchievements.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/tables/PVPConfigData.h"

void TournamentMatch::DescribeStart(StartMatchRequest& request) const {
    request.matchType = "pvp";
    request.consumableIds.clear();
}

void TournamentMatch::Stage(FightSetup& setup) const {
    setup.terms = {.canRevive = false, .earnsStars = false, .allowsConsumables = false};
    setup.consumables.clear();
    const auto& priorities = PVPConfigDataManager::Get().moveTrayPriorities;
    setup.conditions.moveTrayPriorities.assign(priorities.begin(), priorities.end());
}

void TournamentMatch::DescribeBattle(JsonObject& event) const {
    event["battle_type"] = "PvP";
    event["opponent_id"] = rival.id;
    if (!rival.revengeId.empty()) event["battle_subtype"] = "revenge";
    event["team_2_elo_start"] = rival.elo;
    event["team_2_power"] = rival.talent;
}

void TournamentMatch::DescribeEnd(const FightState&, const GRBattleResult& result, EndMatchRequest& report) {
    report.matchType = "pvp";
    report.pins = result.pinCount;
    report.pinned = result.pinnedCount;
}

void TournamentMatch::Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) {
    const auto read = [&] { reward = FromWire<GRBattleReward>(results.front()); };
    const bool isKnown = !results.empty() && WireValues::TryRead(WireSource::Reply, "results", read);
    // Without a result that can be read, the player keeps the points that he had.
    if (const auto tournaments = PVPHubController::Instance())
        isKnown ? tournaments->ApplyResult(reward) : tournaments->RequestedOpponents.clear();
    RewardManager::Current() = {.XP = reward.xp};
    if (result.winorlose && isKnown) {
        RewardManager::Current().ItemLooted = {RewardEntry("PVPFamePoint", reward.famepointdelta),
                                               RewardEntry("PVPRankPoint", reward.rankpointdelta)};
    }
    if (result.winorlose) Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Win_PVP, 1);
    recorded.Done();
}

void TournamentMatch::DescribeOutcome(JsonObject& event) const {
    event["team_2_elo_end"] = reward.rankpointopponent;
}

MatchKind::Titles TournamentMatch::GetTitles() const {
    return {rival.name.empty() ? GetOpponentNames() : rival.name, leagueName};
}

std::optional<RewardEntry> TournamentMatch::GetLoss() const {
    return reward.rankpointdelta < 0 ? RewardEntry::TryMake("PVPRankPoint", reward.rankpointdelta) : std::nullopt;
}
