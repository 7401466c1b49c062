#pragma once

#include "core/tables/DataManager.h"
#include "engine/base/Color.h"

/// A league of the tournaments. The server places each player by his rank points.
class PVPLeaderboardData : public LoadableData {
public:
    static constexpr std::string_view unrankedId = "Unranked";

    /// A text key.
    std::string LeagueName;
    int RankPointRangeStart = 0;
    /// Below 1 the league is open upwards.
    int RankPointRangeEnd = 0;
    std::string IconTexture;
    /// The plate behind the league's name.
    std::string GemTexture;
    Color GemColor;
    /// The talents of the teams that the server's own players have at both ends of the league.
    int BotMinTalent = 0;
    int BotMaxTalent = 0;

    void Populate(const JsonObject& row) override;

    /// "1000 - 1199", or "1500+" for the highest.
    std::string GetRangeText() const;
};

/// The lowest first.
class PVPLeaderboardDataManager : public DataManager<PVPLeaderboardDataManager, PVPLeaderboardData> {
public:
    PVPLeaderboardDataManager() : DataManager("db_PVPLeaderboard.json") {}

    /// The highest one whose range the points have reached. The table must have rows.
    const PVPLeaderboardData& GetLeagueFor(int rankPoints) const;
    /// The lowest is the first.
    int GetNumber(const PVPLeaderboardData& league) const;
    /// Null for the highest.
    const PVPLeaderboardData* GetLeagueAbove(const PVPLeaderboardData& league) const;
};
