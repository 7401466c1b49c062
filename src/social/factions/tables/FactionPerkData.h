#pragma once

#include "core/tables/DataManager.h"

/// A level of factions. Its id is the level's number.
class FactionPerkDataItem : public LoadableData {
public:
    int Level = 1;
    /// The text key of what the level brings.
    std::string Description;
    /// The experience that leads here from the level below.
    int Exp = 999999;
    /// How many members a faction of this level can have. Not every table says it.
    int MemberLimit = 30;

    void Populate(const JsonObject& row) override;
};

class FactionPerksDataManager : public DataManager<FactionPerksDataManager, FactionPerkDataItem> {
public:
    FactionPerksDataManager() : DataManager("db_FactionPerks.json") {}

    /// Null for a level that does not exist.
    const FactionPerkDataItem* GetLevel(int level) const;
    /// Returns 0 at the highest level. In the two below, that stands for "no next level".
    int GetExpToNext(int level) const;
    /// The level of a faction that has gained so much experience since it was founded; 0 for a table without rows.
    int GetFactionLevelFromExp(int exp) const;
    /// What leads from the first level to the highest. Without rows nothing does, and it is the largest number.
    int GetFactionExpMax() const;

    /// "40 / 100"
    static std::string GetFactionExpStrings(int exp, int expToNext);
    /// Returns a fraction from 0 to 1.
    static float GetFactionExpPercent(int exp, int expToNext);
};
