#pragma once

#include "battle/GameStateData.h"
#include "battle/fight/MatchKind.h"

class QuestData;

/// A fight for a quest of the campaign.
class QuestMatch : public MatchKind {
public:
    explicit QuestMatch(const QuestData& quest, MatchMode mode = MatchMode::PVE) : MatchKind(mode), quest(quest) {}

    void DescribeStart(StartMatchRequest& request) const override;
    void OnStarted() override;
    /// Adds the quest's further waves.
    void Stage(FightSetup& setup) const override;
    Scenery GetScenery() const override;
    void DescribeBattle(JsonObject& event) const override;
    void DescribeEnd(const FightState& fight, const GRBattleResult& result, EndMatchRequest& report) override;
    void Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) override;
    Titles GetTitles() const override;
    std::string GetGiveUpWarning() const override;
    int GetXP() const override;
    /// A team that is not fit for the same fight comes back to the screen before it.
    std::optional<ReturnLocation> StageRematch() override;

protected:
    /// Counts the win for the achievements, and opens what it leads to.
    virtual void RecordWin(int starCount);

    const QuestData& quest;

private:
    /// The player's own. A story's guests come and go during the fight.
    GameStateData::Team team;
};
