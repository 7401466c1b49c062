#pragma once

#include "core/tables/GroupedDataManager.h"
#include "core/time/DateTime.h"

class PVPLeaderboardRewardData;
class PVPMilestoneRewardData;
class QuestData;

/// One tournament: a row of the schedule, or the same columns as the server sends them for the one that runs.
struct PVPTournamentEntry {
    JsonObject columns;
    std::string TournamentID;
    std::string SeasonID;
    // These two are text keys.
    std::string TournamentName;
    std::string SeasonName;
    DateTime TournamentStartTime = zeroDateTime;
    DateTime TournamentEndTime = zeroDateTime;
    /// Where its matches take place, and the rank experience that a win brings. It is null if no quest has the id.
    const QuestData* Quest = nullptr;
    // These two may be null.
    const PVPMilestoneRewardData* MilestoneReward = nullptr;
    const PVPLeaderboardRewardData* LeaderboardReward = nullptr;
    std::string EventCarouselID;
    // Each path is empty where its column is.
    std::string BackgroundArt;
    std::string BannerArt;
    std::string LogoArt;
    /// The short name of its card in home's carousel. An empty one leaves the carousel's own.
    std::string AdvertisementTemplate;
    /// The season has never been there before.
    bool IsNewSeason = false;
    /// Those of the tournament unless the server says otherwise.
    DateTime SeasonStartTime = zeroDateTime;
    DateTime SeasonEndTime = zeroDateTime;

    PVPTournamentEntry() = default;
    explicit PVPTournamentEntry(const JsonObject& row);

    /// Never below 0.
    int64_t GetSecondsUntilTournamentEnd() const;
};

/// A season of one or several tournaments.
class PVPScheduleData : public LoadableData {
public:
    static constexpr std::string_view groupColumn = "SeasonID";

    std::vector<PVPTournamentEntry> Tournaments;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& ownRow);
};

/// By this table the server chooses the running tournament. Its columns have the wall clock of the US Pacific coast,
/// and its entries UTC.
class PVPScheduleDataManager : public GroupedDataManager<PVPScheduleDataManager, PVPScheduleData> {
public:
    PVPScheduleDataManager();

    /// When the last tournament is over, the schedule begins anew. Each run of a tournament has times and ids of its
    /// own. None between two tournaments.
    std::optional<PVPTournamentEntry> FindTournamentAt(DateTime time) const;
};
