#pragma once

#include <string_view>
#include <vector>

class LeagueData;
class QuestData;

// The order of the campaign, which the tables alone decide: the paths of a league's map lead from quest to quest, and
// its boss leads to the next league. In a league without a map layout, the quests follow each other in table order.
namespace CampaignRoute {

/// The quest whose id ends in "01", or else the one on the map's node "Q1", or else the first in the table.
const QuestData* GetFirstQuest(const LeagueData& league, int difficulty);
/// The quests that a win unlocks, at the same difficulty.
std::vector<const QuestData*> GetNextQuests(const QuestData& quest);
bool IsOnMainPath(const QuestData& quest);
/// Whether it is a normal quest of the league with which the campaign begins. These fights cost no health.
bool IsForBeginners(const QuestData& quest);

/// The league of a normal quest and all that follow it by their bosses. The list is empty for an unknown quest.
std::vector<const LeagueData*> GetChainFrom(std::string_view firstQuestId);
/// The boss of the main chain's last league, or the campaign's first quest if there is no such boss.
const QuestData* FindLastQuest(int difficulty);
/// The last quest at the hardest difficulty that is open. Nothing comes after it.
const QuestData* FindFinale();

}  // namespace CampaignRoute
