#include "modes/fightcards/FightCardMatch.h"

#include "battle/fight/rules/FightSetup.h"
#include "core/text/QelLocalization.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/QuestData.h"

// The opponents are those of the pending battle, as the last attempt left them. No others follow.
void FightCardMatch::Stage(FightSetup& setup) const {
    QuestMatch::Stage(setup);
    setup.waves.resize(1);
    setup.terms = {.canRevive = false, .earnsStars = false};
}

void FightCardMatch::DescribeBattle(JsonObject& event) const {
    event["battle_type"] = "fight_card";
    QuestMatch::DescribeBattle(event);
}

void FightCardMatch::DescribeEnd(const FightState& fight, const GRBattleResult& result, EndMatchRequest& report) {
    QuestMatch::DescribeEnd(fight, result, report);
    DescribeOpponents(fight, report);
}

// The server keeps the wounds and the beaten, and tells them with the campaign's progress.
void FightCardMatch::Record(const GRBattleResult& result, std::span<const JsonValue> results, Completion recorded) {
    QuestMatch::Record(result, results, {});
    Campaign::RefreshPVEProgress(std::move(recorded));
}

void FightCardMatch::RecordWin(int starCount) {
    QuestMatch::RecordWin(starCount);
    if (card) card->RecordPlayerVictory(quest);
}

MatchKind::Titles FightCardMatch::GetTitles() const {
    return {QuestMatch::GetTitles().title, QelLocalization::Get("!!NAV_TITLE_FIGHT_CLUB")};
}
