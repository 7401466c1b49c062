#pragma once

#include "core/tables/DataManager.h"
#include "superstars/tables/XPLevelData.h"

/// One column of the experience file: the total experience that each level takes. The player's rank is counted with
/// the one named "PlayerRank". A negative cap means none.
class XPTableData : public LoadableData {
public:
    /// Level 1 is at position 0.
    std::vector<int> XPToReachLevel;

    void Populate(const JsonObject&) override {}

    int GetMaxLevel() const { return static_cast<int>(XPToReachLevel.size()); }
    /// A level that the table does not have gives -1.
    int GetXpToReachLevel(int level) const;
    /// The experience of the nearest level that the table has; 0 below level 1.
    int GetXpForCurrentLevel(int level) const;
    /// This is 0 while the experience does not reach level 1.
    int GetCurrentLevel(int currentXP, int levelCap = -1) const;
    /// The level that is reached when soft currency is spent as experience, one for one.
    int GetMaxLevelWithCurrentInventory(int currentXP, int softCurrency, int maxLevel) const;
    XPLevelData GetLevelData(int currentXP, int levelCap = -1) const;
};

/// Its file has one row for each level and one column for each table.
class XPTableDataManager : public DataManager<XPTableDataManager, XPTableData> {
public:
    XPTableDataManager() : DataManager("db_XPTables.json") {}

private:
    void ParseRows(const JsonArray& jsonRows) override;
};
