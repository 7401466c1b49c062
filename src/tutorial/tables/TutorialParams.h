#pragma once

#include "core/tables/ParamsDataManager.h"

/// The tuning values of the tutorial.
class TutorialParamsDataManager : public ParamsDataManager<TutorialParamsDataManager> {
public:
    TutorialParamsDataManager() : ParamsDataManager("db_TutorialParams.json") {}

    // The quests with which the first-time experience begins and ends.
    std::string FirstFtueQuest;
    std::string LastFtueQuest;
    /// The first quest after it, which the conditions on quests mean when they name none.
    std::string FirstPostFtueQuest;
    /// The boxes that a player opens in it.
    std::vector<std::string> FtueGachaIds;
    /// Who measures campaigns counts a player from this lesson on.
    std::string AdjustTrigger_FTUECompleteTutorialBlockID;

protected:
    void PostLoad() override;
    void OnUnload() override;
};
