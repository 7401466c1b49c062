#include "server/events/EventProgress.h"

#include "modes/events/rules/Deed.h"
#include "modes/events/tables/RBEBoardData.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"

namespace {

// Both are far above anything that can be played.
constexpr int largestCount = 1'000'000;
constexpr int largestScore = 1'000'000'000;

bool AddTo(std::map<std::string, int>& counts, const std::string& methodId, int count) {
    if (count < 1) return false;
    int& total = counts[methodId];
    total = static_cast<int>(std::min<int64_t>(int64_t{total} + count, largestCount));
    return true;
}

const RBESegmentEntry& FindSegment(const RBESegmentData& segments, int playerLevel) {
    const auto holdsLevel = [&](const RBESegmentEntry& entry) {
        return entry.SegmentMin <= playerLevel && playerLevel <= entry.SegmentMax;
    };
    const auto found = std::ranges::find_if(segments.SegmentEntries, holdsLevel);
    return found == segments.SegmentEntries.end() ? segments.GetSegment("") : *found;
}

/// The first method of the group from `position` on that does not run yet.
const RBEPointMethodData* FindNextBonus(const RBEPointMethodGroupData& group, const std::map<std::string, int>& running,
                                        size_t position) {
    for (size_t i = 0; i < group.MethodEntries.size(); ++i) {
        const RBEPointMethodData* method = group.MethodEntries[(position + i) % group.MethodEntries.size()];
        if (!running.contains(method->ID)) return method;
    }
    return nullptr;
}

}  // namespace

EventProgress EventProgress::Begin(const RunningEvent& running, int playerLevel) {
    EventProgress progress{.start = running.start, .end = running.end};
    if (!running.event->SegmentData) return progress;
    const RBESegmentEntry& segment = FindSegment(*running.event->SegmentData, playerLevel);
    progress.segment = segment.SegmentID;
    for (int i = 0; segment.BonusMethod && i < segment.SegmentBonusObjectiveCount; ++i) {
        if (const auto* bonus = FindNextBonus(*segment.BonusMethod, progress.bonusCounts, i))
            progress.bonusCounts[bonus->ID] = 0;
    }
    return progress;
}

bool EventProgress::Count(const RBEEventData& event, const Deed& deed) {
    bool hasCounted = CountBonuses(event, deed);
    if (!event.PointMethodGroup) return hasCounted;
    for (const RBEPointMethodData* method : event.PointMethodGroup->MethodEntries)
        hasCounted |= AddTo(counts, method->ID, method->Validate(deed));
    return hasCounted;
}

// A completed objective makes way for the next one of its group.
bool EventProgress::CountBonuses(const RBEEventData& event, const Deed& deed) {
    const RBEPointMethodGroupData* group =
        event.SegmentData ? event.SegmentData->GetSegment(segment).BonusMethod : nullptr;
    if (!group) return false;
    bool hasCounted = false;
    for (const auto& [id, countBefore] : std::map(bonusCounts)) {
        const auto method = std::ranges::find(group->MethodEntries, id, &RBEPointMethodData::ID);
        if (method == group->MethodEntries.end() || !AddTo(bonusCounts, id, (*method)->Validate(deed))) continue;
        hasCounted = true;
        if (bonusCounts[id] < (*method)->CompletionCount) continue;
        AddTo(bonusCompletions, id, 1);
        const auto* next = FindNextBonus(*group, bonusCounts, method - group->MethodEntries.begin() + 1);
        bonusCounts.erase(id);
        bonusCounts[next ? next->ID : id] = 0;
    }
    return hasCounted;
}

int EventProgress::GetScore() const {
    int64_t score = 0;
    const auto& methods = RBEPointMethodDataManager::Instance();
    for (const auto& [id, count] : counts) {
        if (const RBEPointMethodData* method = methods.GetData(id, AllowNull)) score += method->GetScore(count);
    }
    for (const auto& [id, completions] : bonusCompletions) {
        if (const RBEPointMethodData* method = methods.GetData(id, AllowNull))
            score += int64_t{completions} * method->Score;
    }
    return static_cast<int>(std::min<int64_t>(score, largestScore));
}

std::string EventProgress::GetFactionId() const {
    const auto most = std::ranges::max_element(factionPoints, {}, &std::pair<const std::string, int>::second);
    return most == factionPoints.end() ? "" : most->first;
}

const RBEMilestoneData* EventProgress::GetMilestones(const RBEEventData& event) const {
    return event.SegmentData ? event.SegmentData->GetSegment(segment).MilestoneReward : nullptr;
}

std::vector<const RBEMilestoneEntry*> EventProgress::ListClaimable(const RBEEventData& event, int score) const {
    std::vector<const RBEMilestoneEntry*> claimable;
    const RBEMilestoneData* milestones = GetMilestones(event);
    if (!milestones) return claimable;
    for (const RBEMilestoneEntry& milestone : milestones->MilestoneEntries) {
        const bool isClaimed = std::ranges::count(claimedMilestones, milestone.MilestoneNumID) > 0;
        if (!isClaimed && milestone.MilestonePoint <= score) claimable.push_back(&milestone);
    }
    return claimable;
}

bool EventProgress::IsComplete(const RBEEventData& event) const {
    const RBEMilestoneData* milestones = GetMilestones(event);
    return milestones && !milestones->GetNextMilestoneEntry(GetScore());
}

EventProgressRecord EventProgress::ToRecord(const std::string& eventId, int score) const {
    return {.eventID = eventId,
            .segment = segment,
            .score = score,
            .eventPoints = counts,
            .bonusPoints = bonusCounts,
            .bonusCompletions = bonusCompletions};
}
