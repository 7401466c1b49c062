#pragma once

#include <string>
#include <vector>

#include "loot/rules/RewardEntry.h"
#include "superstars/rules/IWrestlerOwner.h"

class GachaWeightTable;
class LeagueData;
class MatchKind;
class QuestData;

/// What the loot popup shows below the loot: why the battle cannot be skipped, the offer to skip it, the rewards of a
/// skip, those of a skip that cannot be repeated, or nothing.
enum class LootInfoMode { SIM_NOT_AVAILABLE, SIM_AVAILABLE, SIM_RESULT, SIM_COMPLETE, LOOT };

// The ways to a quest's screens, and what those screens show of a quest. The difficulty is that of the quest's row.
namespace QuestScreens {

/// Opens the list of the campaign's books, or that of the events. The league's tile comes into view.
void OpenLeagueList(bool ofEvents, const LeagueData* focus);
/// Selects the difficulty and opens the league's map, on which `target` is then selected.
void OpenMap(const LeagueData& league, int difficulty, const QuestData* target);
/// Opens "frontEnd_event", or behind its gate "frontEnd_preMatch". Both get "Quest" (a `const QuestData*`) and "Kind",
/// and stage that as `Campaign::StageQuest` does.
void OpenPreMatch(const QuestData& quest, std::shared_ptr<MatchKind> kind = {});
/// Opens "frontEnd_loot_info" with "quest" (a `const QuestData*`) and "mode".
void OpenLootInfo(const QuestData& quest, LootInfoMode mode);

/// The quest's number, if it has one, and its translated name.
std::string GetMatchName(const QuestData& quest);
/// The same, and a difficulty above normal, for places that do not show the difficulty by themselves.
std::string GetMatchNameWithDifficulty(const QuestData& quest);

// A quest of a fight card takes these four from its card.

/// Those of the first wave.
std::vector<WrestlerPtr> GetOpponents(const QuestData& quest);
std::optional<RewardEntry> GetGuaranteedReward(const QuestData& quest);
/// The best reward of each loot box that has one.
std::vector<RewardEntry> GetTopLoot(const QuestData& quest);
/// No table is null.
struct LootTables {
    std::vector<const GachaWeightTable*> boxes;
    std::vector<const GachaWeightTable*> base;
};
LootTables GetLootTables(const QuestData& quest);

}  // namespace QuestScreens
