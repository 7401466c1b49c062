#include "battle/rules/combat/BattleTeams.h"

#include <algorithm>

bool TeamInfo::HasAvailableTeammate() const {
    return std::ranges::any_of(
        players, [this](const auto& player) { return player.get() != &GetActive() && !player->Eliminated(); });
}

bool TeamInfo::ReduceConsumableCount(int slot, int amount) {
    if (slot < 0 || slot >= std::ssize(Consumables) || Consumables[slot].count < amount) return false;
    Consumables[slot].count -= amount;
    return true;
}

BattleTeams::BattleTeams(LineUp users, LineUp opponents, CombatConditions conditions) : conditions(conditions) {
    Fill(PlayerType::User, users);
    UpdateOpponents(opponents);
}

void BattleTeams::UpdateOpponents(LineUp opponents) {
    Fill(PlayerType::Opponent, opponents);
    UpdateAllPlayer();
}

void BattleTeams::Fill(PlayerType side, LineUp lineUp) {
    TeamInfo& team = Get(side);
    team.players.clear();
    team.activeIndex = 0;
    for (const std::shared_ptr<WrestlerItem>& wrestler : lineUp) {
        if (wrestler) team.players.push_back(std::make_unique<PlayerState>(side, wrestler, conditions));
    }
}

void BattleTeams::UpdateAllPlayer() {
    AllPlayers.clear();
    for (TeamInfo& team : teams) {
        team.intendedTarget = nullptr;
        team.currentTargets.assign(team.players.size(), nullptr);
        team.lockedTarget.assign(team.players.size(), false);
        for (int place = 0; const std::unique_ptr<PlayerState>& player : team.players) {
            player->teamIndex = place++;
            player->allPlayersIndex = static_cast<int>(AllPlayers.size());
            AllPlayers.push_back(player.get());
        }
    }
}
