#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Completion.h"

class GRPVEProgressionData;
class LeagueData;
class MatchKind;
class QuestData;
class RewardEntry;

// What the rest of the game asks of the campaign: the player's progress, the quest of the pending battle, and the
// campaign's requests. "The player's difficulty" is `GRPlayerData::GameDifficulty`.
namespace Campaign {

/// The short name of the screen on which a league is chosen.
inline constexpr char modeSelectName[] = "frontEnd_battle_pve";

GRPVEProgressionData& Progress();
/// The id of the quest on which the map centres.
std::string& LastActiveQuest();
/// Records the quest's result at its difficulty, and marks as new what that unlocks.
void RecordResult(const QuestData* quest, int stars);
/// Opens the league at the normal difficulty.
void UnlockLeague(const LeagueData* league);
/// Asks the server for the progress while input is locked. `loaded` fails if the server refuses.
void RefreshPVEProgress(Completion loaded = {});
/// Pays the quest's price for new plays, and then refreshes the progress.
void RefreshPVELimitByHC(const QuestData& quest, Completion refreshed);
/// Whether the player has the stars to skip the quest. Tickets and the replay limit are not looked at.
bool CanSkip(const QuestData& quest);
/// Spends tickets on fights that are not played, and records them as won. `skipped` gets the rewards of all of them,
/// after a replay limit has been refreshed, and is not called if the server refuses.
void SimulateMatch(const QuestData& quest, int count, Callback<const std::vector<RewardEntry>&> skipped);

/// The row at the player's difficulty, or null.
const QuestData* FindQuest(std::string_view questId);
/// What a quest always gives.
struct QuestReward {
    std::string itemId;
    int amount = 0;
    int rankXP = 0;
};
/// The first-time flow grants this itself. It is that of the normal difficulty, and nothing for an unknown quest.
QuestReward GetQuestReward(std::string_view questId);
/// The tutorial's league is active only until the tutorial is complete.
bool IsLeagueActive(const LeagueData* league);
/// The league of the main line that the player has reached at a difficulty.
const LeagueData* FindFurthestLeague(int difficulty);
/// The quest to play next in a league at the player's difficulty, or without a league in the furthest one at normal.
const QuestData* FindFurthestQuest(const LeagueData* league = nullptr);
/// The furthest quest at normal until it is won, and then the first of the main line that is left to win at a higher
/// difficulty.
const QuestData* FindNextMatch();
/// Sets the difficulty that is played and the one that is shown as chosen.
void SelectDifficulty(int difficulty);
/// It is translated.
std::string GetDifficultyName(int difficulty);
/// The player has beaten the first boss, and has a star in the league after him.
bool IsRatingRequestRequired();

/// Makes the quest the pending battle, against new opponents of its first wave, and selects its difficulty. The
/// player's team stays as it is. Without a kind, it is a match of the campaign, or of the quest's fight card.
void StageQuest(const QuestData& quest, std::shared_ptr<MatchKind> kind = {});
/// The row of the pending battle's quest, or null.
const QuestData* GetActiveQuest();
/// That of the pending battle's quest; none without a quest.
std::optional<int> GetActiveQuestTeamSize();
/// Whether there is a pending quest, and its current wave sets one wrestler against one.
bool IsActiveQuestOneOnOne();

/// Counts the quest as played, takes the "new" marks off it and its league, and centres the map on it.
void OnQuestStarted(std::string_view questId);
/// Records a won quest at the player's difficulty. Unless it was a fight card's, the map celebrates it.
void ProcessUnlocks(std::string_view questId, int stars);
/// Pops all screens above the one on which a league is chosen. If there is no such screen, it takes the top one's
/// place.
void ReturnToModeSelect();

}  // namespace Campaign
