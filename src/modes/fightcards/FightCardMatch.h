#pragma once

#include "modes/fightcards/FightCard.h"
#include "modes/pve/QuestMatch.h"

/// A match on a fight card, against the card's own opponents, whose wounds last.
class FightCardMatch : public QuestMatch {
public:
    FightCardMatch(const QuestData& quest, FightCardPtr card)
        : QuestMatch(quest, MatchMode::FC), card(std::move(card)) {}

    void Stage(FightSetup& setup) const override;
    void DescribeBattle(JsonObject& event) const override;
    void DescribeEnd(const FightState& fight, const GRBattleResult& result, EndMatchRequest& report) override;
    void Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) override;
    Titles GetTitles() const override;
    std::optional<ReturnLocation> StageRematch() override { return GetWayHome(); }

protected:
    void RecordWin(int starCount) override;

private:
    /// The run that the match belongs to, which may end during the fight.
    const FightCardPtr card;
};
