#include "modes/events/rules/RBEUser.h"

namespace {

using Type = RBEPointMethodEntry::Type;

int FindCount(const std::map<std::string, int>& counts, std::string_view methodId) {
    const auto found = counts.find(std::string(methodId));
    return found == counts.end() ? 0 : found->second;
}

}  // namespace

RBEUser::RBEUser(RBEEventPtr event, EventProgressRecord progress)
    : Event(std::move(event)), Progress(std::move(progress)) {
    for (const int number : Progress.claimableMilestones) {
        const auto* milestone = RBEMilestoneDataManager::Instance().GetMilestoneEntryOfNumberID(number);
        if (milestone) ClaimableMilestones.push_back(milestone);
    }
    std::ranges::stable_sort(ClaimableMilestones, {}, &RBEMilestoneEntry::MilestonePoint);
}

const RBESegmentEntry* RBEUser::GetSegment() const {
    return Event->SegmentData ? &Event->SegmentData->GetSegment(Progress.segment) : nullptr;
}

const RBEMilestoneData* RBEUser::GetMilestones() const {
    return GetSegment() ? GetSegment()->MilestoneReward : nullptr;
}

const RBEMilestoneEntry* RBEUser::GetLastClaimed() const {
    const RBEMilestoneData* milestones = GetMilestones();
    if (!milestones || !SharesRewards()) return nullptr;
    return GetNextClaimable() ? milestones->GetPreviousMilestoneEntry(GetNextClaimable()->MilestonePoint)
                              : milestones->GetCurrentMilestoneEntry(Progress.score);
}

bool RBEUser::HasAllRewards() const {
    const RBEMilestoneEntry* last = GetLastClaimed();
    return last && last == &GetMilestones()->MilestoneEntries.back();
}

bool RBEUser::SharesRewards() const {
    const auto hasScored = [this](const RBEPointMethodEntry& entry) { return GetProgressPoint(entry) > 0; };
    return Event->EventType != RBEEventType::Faction || std::ranges::any_of(GetAllMethodList(), hasScored);
}

int RBEUser::GetActionCount(std::string_view methodId) const {
    return FindCount(Progress.eventPoints, methodId);
}

int RBEUser::GetCompletionCountProgress(const RBEPointMethodEntry& entry) const {
    if (entry.MethodType == Type::Bonus) return FindCount(Progress.bonusPoints, entry.Data->ID);
    return GetActionCount(entry.Data->ID) % std::max(entry.Data->CompletionCount, 1);
}

int RBEUser::GetProgressPoint(const RBEPointMethodEntry& entry) const {
    if (entry.MethodType == Type::Bonus) return GetCompletedCount(entry.Data->ID) * entry.Data->Score;
    return entry.Data->GetScore(GetActionCount(entry.Data->ID));
}

int RBEUser::GetCompletedCount(std::string_view methodId) const {
    return FindCount(Progress.bonusCompletions, methodId);
}

std::vector<RBEPointMethodEntry> RBEUser::GetAllMethodList() const {
    std::vector<RBEPointMethodEntry> methods;
    const auto add = [&](std::string_view methodId, Type type, bool isCompleted) {
        const auto* method = RBEPointMethodDataManager::Instance().GetData(methodId, AllowNull);
        const bool isListed = std::ranges::count(methods, method, &RBEPointMethodEntry::Data) > 0;
        if (method && !isListed) methods.push_back({method, type, isCompleted});
    };
    for (const auto& [id, count] : Progress.bonusPoints) add(id, Type::Bonus, false);
    if (Event->PointMethodGroup) {
        for (const RBEPointMethodData* method : Event->PointMethodGroup->MethodEntries)
            add(method->ID, Type::Primary, false);
    }
    for (const auto& [id, count] : Progress.bonusCompletions) add(id, Type::Bonus, true);
    return methods;
}
