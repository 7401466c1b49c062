/*
 * Copies the tutorial's parameters from their table into plain members when it loads, and empties
 * them again when it unloads. A missing text becomes an empty one.
 */
#include "tutorial/tables/TutorialParams.h"

#include "core/util/Strings.h"

TABLE(TutorialParamsDataManager);

void TutorialParamsDataManager::PostLoad() {
    FirstFtueQuest = LoadString("FirstFTUEQuest", "");
    LastFtueQuest = LoadString("LastFTUEQuest", "");
    FirstPostFtueQuest = LoadString("FirstPostFTUEQuest", "");
    const std::string gachas = LoadString("FTUEGachas", "");
    // An empty value leaves the list untouched, so it counts on `OnUnload` having emptied it.
    if (!gachas.empty()) FtueGachaIds = SplitTrimmed(gachas, ',');
    AdjustTrigger_FTUECompleteTutorialBlockID = LoadString("AdjustTrigger_FTUECompleteTutorialBlockID", "");
}

void TutorialParamsDataManager::OnUnload() {
    for (std::string* value :
         {&FirstFtueQuest, &LastFtueQuest, &FirstPostFtueQuest, &AdjustTrigger_FTUECompleteTutorialBlockID})
        value->clear();
    FtueGachaIds.clear();
}
