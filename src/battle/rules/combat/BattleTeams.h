#pragma once

#include <span>

#include "battle/rules/combat/PlayerState.h"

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
    PlayerState* intendedTarget = nullptr;
    /// Both have one entry for each of the `players`.
    std::vector<PlayerState*> currentTargets;
    std::vector<bool> lockedTarget;
    std::vector<ConsumableInfo> Consumables;

    int accumulatedDamage = 0;
    int gemCount = 0;
    int lootGemCount = 0;
    int destroyedLootGemCount = 0;
    int pinnedKickoutCount = 0;
    int fourMatchCount = 0;
    int fiveMatchCount = 0;

    /// These two need a player.
    PlayerState& GetActive() const { return *players.at(activeIndex); }
    int GetNextIndex() const { return (activeIndex + 1) % static_cast<int>(players.size()); }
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
    /// Replaces the opponents with those of the next wave. Nobody has a target afterwards.
    void UpdateOpponents(LineUp opponents);

private:
    void Fill(PlayerType side, LineUp lineUp);
    void UpdateAllPlayer();

    CombatConditions conditions;
    std::array<TeamInfo, 2> teams;
};
