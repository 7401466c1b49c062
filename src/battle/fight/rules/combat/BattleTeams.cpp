#include "battle/fight/rules/combat/BattleTeams.h"

#include <algorithm>

bool TeamInfo::HasAvailableTeammate() const {
    return std::ranges::any_of(
        players, [this](const auto& player) { return player.get() != &GetActive() && !player->Eliminated(); });
}

bool TeamInfo::CanTakeActiveTurn() const {
    return std::ranges::any_of(GetStanding(), &PlayerState::CanTakeActiveTurn);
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
    const auto first = std::ranges::find_if_not(team.players, &PlayerState::Eliminated);
    if (first != team.players.end()) team.activeIndex = static_cast<int>(first - team.players.begin());
}

PlayerState& BattleTeams::AddUser(std::shared_ptr<const WrestlerItem> wrestler) {
    auto& players = Get(PlayerType::User).players;
    players.push_back(std::make_unique<PlayerState>(PlayerType::User, std::move(wrestler), conditions));
    players.back()->isGuest = true;
    UpdateAllPlayer();
    return *players.back();
}

std::unique_ptr<PlayerState> BattleTeams::RemoveUser(const PlayerState& player) {
    TeamInfo& team = Get(PlayerType::User);
    std::unique_ptr<PlayerState> removed = std::move(team.players.at(player.teamIndex));
    team.players.erase(team.players.begin() + player.teamIndex);
    if (team.activeIndex > player.teamIndex) --team.activeIndex;
    UpdateAllPlayer();
    return removed;
}

void BattleTeams::UpdateAllPlayer() {
    AllPlayers.clear();
    for (TeamInfo& team : teams) {
        team.currentTargets.assign(team.players.size(), nullptr);
        for (int place = 0; const std::unique_ptr<PlayerState>& player : team.players) {
            player->teamIndex = place++;
            player->allPlayersIndex = static_cast<int>(AllPlayers.size());
            AllPlayers.push_back(player.get());
        }
    }
}
