#pragma once

#include "battle/fight/MatchKind.h"
#include "core/time/DateTime.h"

/// A fight in the brawl of a feud, against a member of the other faction.
class FeudMatch : public MatchKind {
public:
    struct Rival {
        std::string factionName;
        /// Empty unless the player has claimed him.
        std::string memberName;
    };

    explicit FeudMatch(Rival rival, std::optional<DateTime> brawlEnd = {})
        : MatchKind(MatchMode::FF), rival(std::move(rival)), brawlEnd(brawlEnd) {}

    void DescribeStart(StartMatchRequest& request) const override;
    void Stage(FightSetup& setup) const override;
    void DescribeBattle(JsonObject& event) const override;
    void DescribeEnd(const FightState& fight, const GRBattleResult& result, EndMatchRequest& report) override;
    void Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) override;
    Titles GetTitles() const override;
    bool HasLootBoxes() const override { return false; }
    std::string GetVictoryPanel() const override { return "feud/brawl-score"; }
    std::optional<RewardEntry> GetLoss() const override;
    ReturnLocation GetWayHome() const override { return ReturnLocation::FactionFeud; }
    /// The brawl had ended, or had gone on without the player. It is known once the fight is recorded.
    bool IsTooLate() const { return isTooLate; }

private:
    const Rival rival;
    const std::optional<DateTime> brawlEnd;
    /// What the fight has scored for the player's faction, also if it is lost.
    int warScore = 0;
    bool isTooLate = false;
};
