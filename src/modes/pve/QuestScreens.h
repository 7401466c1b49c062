#pragma once

#include <string>
#include <vector>

#include "loot/rules/RewardEntry.h"
#include "superstars/rules/IWrestlerOwner.h"

class QuestData;

/// Whether the loot popup also offers to skip the battle.
enum class LootInfoMode { SIM_NOT_AVAILABLE, SIM_AVAILABLE };

// The ways to a quest's screens, and what those screens show of a quest. The difficulty is that of the quest's row.
namespace QuestScreens {

/// Makes the quest the pending battle, and opens "frontEnd_event", or behind its gate "frontEnd_preMatch". Both get
/// "isPVE", "Quest" (a `const QuestData*`) and "Difficulty".
void OpenPreMatch(const QuestData& quest);
/// Opens "frontEnd_loot_info" with "quest" (a `const QuestData*`), "mode" and "difficulty".
void OpenLootInfo(const QuestData& quest, LootInfoMode mode);

// A quest of a fight card takes these three from its card.

/// Those of the first wave.
std::vector<WrestlerPtr> GetOpponents(const QuestData& quest);
std::optional<RewardEntry> GetGuaranteedReward(const QuestData& quest);
/// The best reward of each loot box that has one.
std::vector<RewardEntry> GetTopLoot(const QuestData& quest);

}  // namespace QuestScreens
