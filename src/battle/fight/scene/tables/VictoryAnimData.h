#pragma once

#include "core/tables/DataManager.h"

/// One way to celebrate a win.
class VictoryAnimData : public LoadableData {
public:
    /// It names the act.
    std::string PrefabFileName;
    /// The victory belongs to the wrestler of `WrestlerA_GroupID` alone.
    bool Exclusive = false;
    /// The victory takes both of the wrestlers below.
    bool Tag = false;
    std::string WrestlerA_GroupID;
    std::string WrestlerB_GroupID;

    void Populate(const JsonObject& row) override;
};

class VictoryAnimDataManager : public DataManager<VictoryAnimDataManager, VictoryAnimData> {
public:
    VictoryAnimDataManager() : DataManager("db_VictoryAnim.json") {}

    /// The victories that anybody may perform alone.
    std::vector<const VictoryAnimData*> GetVictoryLists() const;
    /// The group's first exclusive victory, or else one of the common ones by chance. It is null if there is neither.
    const VictoryAnimData* ChooseVictory(std::string_view groupId) const;
};
