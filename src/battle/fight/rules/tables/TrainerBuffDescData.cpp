#include "battle/fight/rules/tables/TrainerBuffDescData.h"

#include "battle/board/tables/GemModifierData.h"
#include "core/text/QelLocalization.h"

TABLE(TrainerBuffDescDataManager);

void TrainerBuffDescData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    desc = QZUtils::LoadLocalizedString(row, "Desc", "");
    descAI = QZUtils::LoadLocalizedString(row, "DescAI", "");
}

TrainerBuffDescDataManager::TrainerBuffDescDataManager() : DataManager("db_TrainerBuffDesc.json") {
    // Whoever fills in these texts needs the names of the colours and the gem modifiers.
    AddDependency(GemModifierDataManager::Instance());
}
