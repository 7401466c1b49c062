#pragma once

#include "core/tables/DataManager.h"

/// The tuning values of the tournaments: `PVPConfigDataManager::Get().maxWinStreak`. For a table without rows all are
/// 0.
class PVPConfigDataManager : public DataManager<PVPConfigDataManager, DummyData> {
public:
    struct Values {
        /// The wins in a row from which on the streak counts as the longest.
        int maxWinStreak = 0;
        /// The priorities of the first three moves of everybody in a match.
        std::array<int, 3> moveTrayPriorities = {};

        // What only the server needs. The fame of a match and the pause after it are in `MiscParams`.

        /// The rank points with which everybody begins.
        int startPoints = 0;
        /// The most that one match can move.
        int mostPointsAMatch = 0;
        int opponentCount = 0;
        // These are in minutes.
        /// Nobody can attack the same player again for so long.
        int shield = 0;
        /// A streak is over when the next win takes longer.
        int winStreakLasts = 0;
    };

    PVPConfigDataManager() : DataManager("db_PVPConfig.json") {}

    static const Values& Get() { return Instance().values; }

private:
    void ParseRows(const JsonArray& jsonRows) override;
    void OnUnload() override { values = {}; }

    Values values;
};

/// A group of wrestlers whom the teams of the server's own players may use.
class PVPBotConfigData : public LoadableData {
public:
    int RarityMin = 0;
    int RarityMax = 0;
    /// The level to which such a wrestler is raised at most.
    int MaxLevel = 0;

    void Populate(const JsonObject& row) override;
};

/// By the id of a wrestler's group.
class PVPBotConfigDataManager : public DataManager<PVPBotConfigDataManager, PVPBotConfigData> {
public:
    PVPBotConfigDataManager() : DataManager("db_PVPBotConfig.json") {}

    bool IsValidForPVP(std::string_view ssGroupID, int rarity) const;
};
