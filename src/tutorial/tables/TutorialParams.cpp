#include "tutorial/tables/TutorialParams.h"

TABLE(TutorialParamsDataManager);

void TutorialParamsDataManager::PostLoad() {
    FirstPostFtueQuest = LoadString("FirstPostFTUEQuest", "");
}
