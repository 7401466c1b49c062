#pragma once

#include "core/tables/ParamsDataManager.h"

/// The tuning values of the tutorial.
class TutorialParamsDataManager : public ParamsDataManager<TutorialParamsDataManager> {
public:
    TutorialParamsDataManager() : ParamsDataManager("db_TutorialParams.json") {}

    /// The first quest after the first-time experience, which the conditions on quests mean when they name none.
    std::string FirstPostFtueQuest;

protected:
    void PostLoad() override;
    void OnUnload() override { FirstPostFtueQuest.clear(); }
};
