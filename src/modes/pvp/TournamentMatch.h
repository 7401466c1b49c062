#pragma once

#include "battle/fight/MatchKind.h"
#include "net/protocol/FightRecords.h"

/// A match of a tournament, against another player's stored team.
class TournamentMatch : public MatchKind {
public:
    struct Rival {
        std::string id;
        std::string name = {};
        int elo = 0;
        int talent = 0;
        /// The entry of the battle log that this match avenges; empty for any other match.
        std::string revengeId = {};
    };

    /// `leagueName` is that of the player's own league, and `arena` the id of the tournament's.
    TournamentMatch(Rival rival, std::string leagueName, std::string arena = {})
        : MatchKind(MatchMode::PVP),
          rival(std::move(rival)),
          leagueName(std::move(leagueName)),
          arena(std::move(arena)) {}

    void DescribeStart(StartMatchRequest& request) const override;
    void Stage(FightSetup& setup) const override;
    Scenery GetScenery() const override { return {.arena = arena}; }
    void DescribeBattle(JsonObject& event) const override;
    void DescribeEnd(const FightState& fight, const GRBattleResult& result, EndMatchRequest& report) override;
    void Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) override;
    void DescribeOutcome(JsonObject& event) const override;
    std::string GetTally() const override { return "pvp"; }
    Titles GetTitles() const override;
    std::string GetGiveUpWarning() const override { return "!!GIVE_UP_PROMPT2"; }
    bool HasLootBoxes() const override { return false; }
    std::string GetVictoryPanel() const override { return "pvp/league-standing"; }
    std::optional<RewardEntry> GetLoss() const override;
    ReturnLocation GetWayHome() const override { return ReturnLocation::Pvp; }

private:
    const Rival rival;
    const std::string leagueName;
    const std::string arena;
    GRBattleReward reward;
};
