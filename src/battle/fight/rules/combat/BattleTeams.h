#pragma once

#include <ranges>
#include <span>

#include "battle/fight/rules/combat/PlayerState.h"

/// One side of a fight.
struct TeamInfo {
    struct ConsumableInfo {
        std::string consumableId;
        int count = 0;
        AbilityState abilityState;
    };

    std::vector<std::unique_ptr<PlayerState>> players;
    /// The place in `players` of the one who is in the ring.
    int activeIndex = 0;
    /// One entry for each of the `players`.
    std::vector<PlayerState*> currentTargets;
    std::vector<ConsumableInfo> Consumables;

    /// The turns until the next tag.
    int tagCooldown = 0;
    /// What the side has suffered in this turn.
    int accumulatedDamage = 0;
    int gemCount = 0;
    int lootGemCount = 0;
    int pinnedCount = 0;
    int pinnedKickoutCount = 0;
    int fourMatchCount = 0;
    int fiveMatchCount = 0;

    /// It needs a player.
    PlayerState& GetActive() const { return *players.at(activeIndex); }
    /// Those who are not eliminated, in their order.
    auto GetStanding() const {
        return players | std::views::transform([](const auto& player) -> PlayerState& { return *player; }) |
               std::views::filter([](const PlayerState& player) { return !player.Eliminated(); });
    }
    bool IsBeaten() const { return GetStanding().empty(); }
    bool CanTakeActiveTurn() const;
    /// Whether somebody besides the one in the ring can still fight.
    bool HasAvailableTeammate() const;
    /// It takes nothing, and says so, when the slot holds less than `amount`.
    bool ReduceConsumableCount(int slot, int amount);
};

/// The two sides of a fight and their combatants.
class BattleTeams {
public:
    /// An empty place of a line-up is skipped.
    using LineUp = std::span<const std::shared_ptr<WrestlerItem>>;

    /// The user's combatants and then the opponents', each at his `allPlayersIndex`.
    std::vector<PlayerState*> AllPlayers;

    BattleTeams(LineUp users, LineUp opponents, CombatConditions conditions);

    TeamInfo& Get(PlayerType side) { return teams[static_cast<size_t>(side)]; }
    const TeamInfo& Get(PlayerType side) const { return teams[static_cast<size_t>(side)]; }
    // After each of these, the indices are new and nobody has a target.
    /// Replaces the opponents with those of the next wave. The first who has health is in the ring.
    void UpdateOpponents(LineUp opponents);
    /// Lets a guest join.
    PlayerState& AddUser(std::shared_ptr<const WrestlerItem> wrestler);
    /// He is not in the ring.
    std::unique_ptr<PlayerState> RemoveUser(const PlayerState& player);

private:
    void Fill(PlayerType side, LineUp lineUp);
    void UpdateAllPlayer();

    CombatConditions conditions;
    std::array<TeamInfo, 2> teams;
};
