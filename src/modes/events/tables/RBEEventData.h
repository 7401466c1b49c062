#pragma once

#include "core/tables/GroupedDataManager.h"
#include "core/time/DateTime.h"
#include "core/util/NamedEnum.h"

class RBELeaderboardData;
class RBEMilestoneData;
class RBEPointMethodGroupData;

NAMED_ENUM(RBEEventType, Individual, Faction, FTUE_Achievement, Achievement, Mission);

/// What an event pays to the players of one range of levels. The server chooses the segment of each player.
struct RBESegmentEntry {
    std::string SegmentID;
    int SegmentMin = 0;
    int SegmentMax = 0;
    // Each may be null.
    const RBEMilestoneData* MilestoneReward = nullptr;
    const RBELeaderboardData* LeaderboardReward = nullptr;
    const RBEPointMethodGroupData* BonusMethod = nullptr;
    int SegmentBonusObjectiveCount = 0;
};

class RBESegmentData : public LoadableData {
public:
    static constexpr std::string_view groupColumn = "SegmentGroup";

    std::vector<RBESegmentEntry> SegmentEntries;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& row);

    /// An id without an entry gives the first.
    const RBESegmentEntry& GetSegment(std::string_view segmentId) const;
};

class RBESegmentDataManager : public GroupedDataManager<RBESegmentDataManager, RBESegmentData> {
public:
    RBESegmentDataManager();
};

/// A live event, an achievement or a mission: the player scores in it by the point methods of its group. The rows of
/// the table say what there is; the server's list says what runs, and is read into records of the same kind.
class RBEEventData : public LoadableData {
public:
    /// The placement of events that are in no category.
    static constexpr std::string_view valueRegularRBEPlacement = "Main";

    /// All columns, as the server sends them to the client.
    JsonObject columns;
    RBEEventType EventType = RBEEventType::Individual;
    // Both may be null.
    const RBEPointMethodGroupData* PointMethodGroup = nullptr;
    const RBESegmentData* SegmentData = nullptr;
    // These are text keys.
    std::string EventName;
    std::string Description;
    std::string EventIcon;
    std::string EventMarqueeText;
    std::string EventHubBannerTexture;
    std::string EventSidebarIcon;
    std::string EventCarouselID;
    std::string EventPlacement;
    /// Higher comes first.
    int ListPriority = 0;
    DateTime StartTime = zeroDateTime;
    DateTime EndTime = zeroDateTime;
    /// The event begins anew every week. The two times are then those of the run that ends next.
    bool RepeatsWeekly = false;
    bool IsActive = true;

    void Populate(const JsonObject& row) override;
};

class RBEEventDataManager : public DataManager<RBEEventDataManager, RBEEventData> {
public:
    RBEEventDataManager();

    /// When the event runs: now, or else next.
    struct Run {
        DateTime start;
        DateTime end;

        /// Both ends belong to it.
        bool IsLiveAt(int64_t time) const;
    };
    static Run GetRun(const RBEEventData& event);
    /// The same for another moment than now, in Unix seconds.
    static Run GetRun(const RBEEventData& event, int64_t time);

    static bool EventLiveNow(const RBEEventData& event);
    // These two are never below 0.
    static int SecondsUntilEventStart(const RBEEventData& event);
    static int SecondsUntilEventEnd(const RBEEventData& event);
};
