#pragma once

#include "core/tables/DataManager.h"

/// What a faction wins in a feud and keeps until the next one ends. Its boosts help all members in every fight.
class FactionFeudTrophyData : public LoadableData {
public:
    /// The ids of boosts, separated by ";".
    std::string trophyBoost;
    /// It is empty for a trophy without a picture.
    std::string trophyArt;

    void Populate(const JsonObject& row) override;

    /// The text with what the trophy's boosts do; empty if it has none.
    std::string DescribeBoosts(std::string_view textKey) const;
};

class FactionFeudTrophyDataManager : public DataManager<FactionFeudTrophyDataManager, FactionFeudTrophyData> {
public:
    FactionFeudTrophyDataManager() : DataManager("db_FactionWarTrophies.json") {}
};
