// Lessons that wait until the player has come so far in the campaign. Without an argument, the first quest after the
// first-time experience is meant.

#include "battle/GameStateData.h"
#include "core/params/MiscParams.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "tutorial/tables/TutorialParams.h"

namespace {

const QuestData* ReadQuest(const TutorialArguments& arguments) {
    const std::string id = arguments.GetString(0, TutorialParamsDataManager::Instance().FirstPostFtueQuest);
    return QuestDataManager::GetDataWithDifficulty(id, arguments.GetInt(1));
}

int CountStars(const TutorialArguments& arguments) {
    return Campaign::Progress().GetQuestStarCount(arguments.GetInt(1), ReadQuest(arguments));
}

bool CurrentQuest(const TutorialArguments& arguments) {
    const QuestData* active = Campaign::GetActiveQuest();
    const QuestData* quest = ReadQuest(arguments);
    return active && quest && active->ID == quest->ID;
}

bool CurrentLeague(const TutorialArguments& arguments) {
    const QuestData* active = Campaign::GetActiveQuest();
    const QuestData* usual = ReadQuest(TutorialArguments(""));
    const std::string fallback = usual && usual->League ? usual->League->ID : "";
    return active && active->League && active->League->ID == arguments.GetString(0, fallback);
}

/// "quest,difficulty,stars"
bool CompleteQuest(const TutorialArguments& arguments) {
    return CountStars(arguments) >= std::max(arguments.GetInt(2, 1), 0);
}

bool QuestUnlocked(const TutorialArguments& arguments) {
    return Campaign::Progress().IsQuestUnlocked(arguments.GetInt(1), ReadQuest(arguments));
}

bool LeagueUnlocked(const TutorialArguments& arguments) {
    const LeagueData* league = LeagueDataManager::Instance().GetData(arguments.GetString(0), AllowNull);
    return Campaign::Progress().IsLeagueUnlocked(arguments.GetInt(1), league);
}

/// The chosen quest can be skipped.
bool SimAvailable(const TutorialArguments&) {
    const QuestData* active = Campaign::GetActiveQuest();
    return active && Campaign::CanSkip(*active);
}

const TutorialTriggers campaignTriggers{
    {"CurrentQuest", CurrentQuest},   {"CurrentLeague", CurrentLeague},   {"CompleteQuest", CompleteQuest},
    {"QuestUnlocked", QuestUnlocked}, {"LeagueUnlocked", LeagueUnlocked}, {"SimAvailable", SimAvailable},
};

bool IsQuestComplete(const TutorialArguments& arguments) {
    return CountStars(arguments) > 0;
}

const TutorialConditions campaignConditions{{"IsQuestComplete", IsQuestComplete}};

}  // namespace
