/*
 * Reads events and their player segments, and works out when an event runs. Both kinds of row name
 * rows of other tables, which are resolved to pointers while reading, so the managers declare
 * those tables as dependencies. The time questions go through GetRun, which moves a weekly event
 * to its present or next run; the stored times are never changed.
 */
#include "modes/events/tables/RBEEventData.h"

#include "core/json/EnumReaders.h"
#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "modes/events/tables/RBEBoardData.h"
#include "modes/events/tables/RBEPointMethodData.h"
#include "profile/tables/Cells.h"

TABLE(RBESegmentDataManager);
TABLE(RBEEventDataManager);

namespace {

int GetSecondsUntil(DateTime moment) {
    const int64_t left = QZUtils::EpochTime(moment) - QZUtils::EpochTime();
    // The difference is taken in 64 bits and then limited: a past moment gives 0, and one too far
    // off for an int gives the largest int.
    return static_cast<int>(std::clamp<int64_t>(left, 0, std::numeric_limits<int>::max()));
}

}  // namespace

void RBESegmentData::AddRow(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    SegmentEntries.push_back({
        .SegmentID = text("SegmentsID"),
        .SegmentMin = QZUtils::LoadInt(row, "SegmentMin", 0),
        .SegmentMax = QZUtils::LoadInt(row, "SegmentMax", 0),
        .MilestoneReward = FindReferencedRow<RBEMilestoneDataManager>(*this, text("Milestone")),
        .LeaderboardReward = FindReferencedRow<RBELeaderboardDataManager>(*this, text("Leaderboard")),
        .BonusMethod = FindReferencedRow<RBEPointMethodGroupDataBonusManager>(*this, text("PointMethodGroupBonus")),
        .SegmentBonusObjectiveCount = QZUtils::LoadInt(row, "SegmentBonusObjectiveCount", 0),
    });
}

// The fallback to the first entry needs a group with at least one.
const RBESegmentEntry& RBESegmentData::GetSegment(std::string_view segmentId) const {
    const auto found = std::ranges::find(SegmentEntries, segmentId, &RBESegmentEntry::SegmentID);
    return found == SegmentEntries.end() ? SegmentEntries.front() : *found;
}

RBESegmentDataManager::RBESegmentDataManager() : GroupedDataManager("db_RBESegments.json") {
    AddDependency(RBEPointMethodGroupDataBonusManager::Instance());
    AddDependency(RBEMilestoneDataManager::Instance());
    AddDependency(RBELeaderboardDataManager::Instance());
}

void RBEEventData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return Cells::LoadText(row, key); };
    columns = row;
    ID = text("EventID");
    // A missing or unknown type is read as Individual and does not reject the row.
    EventType = QZUtils::TryParseEnum<RBEEventType>(text("EventType")).value_or(RBEEventType::Individual);
    PointMethodGroup = FindReferencedRow<RBEPointMethodGroupDataManager>(*this, text("PointMethodGroup"));
    SegmentData = FindReferencedRow<RBESegmentDataManager>(*this, text("RBESegmentGroup"));
    EventName = text("EventName");
    Description = text("EventDescription");
    EventIcon = Cells::LoadPath(row, "EventIcon", "UI/RBE/");
    EventMarqueeText = text("EventMarqueeText");
    EventHubBannerTexture = Cells::LoadPath(row, "EventHubBannerTexture", "UI/RBE/");
    EventSidebarIcon = Cells::LoadPath(row, "EventSidebarIcon", "UI/RBE/");
    EventCarouselID = text("CarouselID");
    // The default applies when the column is missing; a cell that is there is used as read.
    EventPlacement = row.contains("Placement") ? text("Placement") : valueRegularRBEPlacement;
    // A row without a readable priority gets the highest one and so comes first.
    ListPriority = QZUtils::GetIntValue(text("ListPriority"), std::numeric_limits<int>::max());
    StartTime = QZUtils::LoadDateTime(row, "StartTime");
    EndTime = QZUtils::LoadDateTime(row, "EndTime");
    RepeatsWeekly = QZUtils::GetBoolValue(text("RepeatsWeekly"), false);
    IsActive = QZUtils::GetBoolValue(text("active"), true);
}

RBEEventDataManager::RBEEventDataManager() : DataManager("db_RBEEvents.json") {
    AddDependency(RBEPointMethodGroupDataManager::Instance());
    AddDependency(RBESegmentDataManager::Instance());
}

bool RBEEventDataManager::Run::IsLiveAt(int64_t time) const {
    return QZUtils::EpochTime(start) <= time && time <= QZUtils::EpochTime(end);
}

RBEEventDataManager::Run RBEEventDataManager::GetRun(const RBEEventData& event) {
    return GetRun(event, QZUtils::EpochTime());
}

// Shifts a weekly event by the whole weeks needed for its end not to lie before the given time.
// Asked 8 days after the stored end, it rounds up to 2 weeks, so the run ends 6 days from then.
// Exactly at the end the shift is 0, which keeps that last second in the current run.
RBEEventDataManager::Run RBEEventDataManager::GetRun(const RBEEventData& event, int64_t time) {
    if (!event.RepeatsWeekly) return {event.StartTime, event.EndTime};
    const std::chrono::seconds late(time - QZUtils::EpochTime(event.EndTime));
    // Before the stored end the rounded value may be negative. The limit of 0 keeps a future event
    // from being pulled forward.
    const auto missed = std::max(std::chrono::ceil<std::chrono::weeks>(late), std::chrono::weeks(0));
    return {event.StartTime + missed, event.EndTime + missed};
}

bool RBEEventDataManager::EventLiveNow(const RBEEventData& event) {
    return GetRun(event).IsLiveAt(QZUtils::EpochTime());
}

// Gives 0 while the event is live. After a weekly event's end it counts towards the next start,
// but a one-time event stays at 0.
int RBEEventDataManager::SecondsUntilEventStart(const RBEEventData& event) {
    return GetSecondsUntil(GetRun(event).start);
}

int RBEEventDataManager::SecondsUntilEventEnd(const RBEEventData& event) {
    return GetSecondsUntil(GetRun(event).end);
}
