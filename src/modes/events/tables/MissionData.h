#pragma once

#include "modes/events/tables/RBEBoardData.h"
#include "modes/events/tables/RBEPointMethodData.h"

/// An odd job: a mission that pays once a day at most, and then also counts for the grab bag.
class MissionData : public LoadableData {
public:
    /// The category of missions that are there only at the weekend.
    static constexpr std::string_view weekendCategory = "weekend";
    /// So many paid missions fill the bag.
    static constexpr int missionsForABag = 5;
    static constexpr std::string_view rewardBag = "JobBag";

    // These are text keys. The description may name the `<target>`, which is the number of actions.
    std::string Title;
    std::string Description;
    RBEBoardEntry Reward;
    std::string Category;
    /// What counts, and how many times it must be done.
    RBEPointMethodData Method;
    // The levels of the players who get it.
    int MinLevel = 0;
    int MaxLevel = 0;

    void Populate(const JsonObject& row) override;
};

class MissionDataDataManager : public DataManager<MissionDataDataManager, MissionData> {
public:
    MissionDataDataManager() : DataManager("db_Missions.json") {}
};
