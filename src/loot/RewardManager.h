#pragma once

#include <array>
#include <span>
#include <vector>

#include "loot/rules/RewardEntry.h"

class BattleTeams;
struct GRBattleReward;

/// What a fight has brought the player.
struct QuestRewards {
    /// This is rank experience.
    int XP = 0;
    std::optional<RewardEntry> GuaranteedRewardEntry;
    /// In the server's order: the base rewards, and then what the loot boxes held. An unknown one has no item.
    std::vector<RewardEntry> ItemLooted;
    int BaseRewardsCount = 3;

    std::vector<RewardEntry> GetBaseRewardsOnly() const;
    std::vector<RewardEntry> GetLootBoxRewardsOnly() const;
};

/// Keeps the rewards of the last fight for its result screens. The server's reply gives them; only those of the
/// tutorial are put together here. What it needs to know of the fight is passed in.
namespace RewardManager {

QuestRewards& Current();

/// Grants the quest's rewards on this device alone, and makes them the current ones.
void TutorialPVERewards(std::string_view questId);

/// The rank points that a match has moved on the opponent's side, whoever has won. They are not the player's rewards,
/// so they do not become the current ones.
QuestRewards GetPVPOpponentRankReward(const GRBattleReward& battleReward);

/// It takes the health of each of the player's wrestlers at the end of the fight.
int GetStarCount(bool win, std::span<const int> healths);
/// The times that the opponents, and that the player's wrestlers, have been pinned.
int GetPinCount(const BattleTeams& teams);
int GetPinnedCount(const BattleTeams& teams);
int GetDestroyedLootGemCount(const BattleTeams& teams);
/// The loot gems that the first, second and third loot box take.
std::array<int, 3> GetListOfRequiredGemCount();
/// The loot boxes that the player has earned so far.
int GetLootCount(const BattleTeams& teams);

}  // namespace RewardManager
