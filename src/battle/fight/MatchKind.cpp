#include "battle/fight/MatchKind.h"

#include <fmt/ranges.h>

#include "battle/GameStateData.h"
#include "battle/fight/rules/combat/FightState.h"
#include "net/protocol/FightRecords.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"

std::string MatchKind::GetOpponentNames() {
    std::vector<std::string> names;
    for (const WrestlerPtr& opponent : GameStateData::Current().OpponentWrestlers) {
        if (opponent) names.push_back(opponent->Form->Name());
    }
    return fmt::to_string(fmt::join(names, " / "));
}

void MatchKind::DescribeOpponents(const FightState& fight, EndMatchRequest& report) {
    std::vector<std::string>& ids = report.opponentWrestlerIds.emplace();
    for (const auto& player : fight.teams.Get(PlayerType::Opponent).players) {
        ids.push_back(player->Wrestler->Form->ID);
        report.opponentDamageList.push_back(static_cast<float>(std::max(player->HP, 0)) /
                                            static_cast<float>(std::max(player->MaxHP, 1)));
    }
}
