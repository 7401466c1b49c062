#include "modes/events/rules/MissionTileCell.h"

#include "core/text/FillText.h"

MissionTileCell::MissionTileCell(RBEEventPtr event, RBEUserPtr progress)
    : Event(std::move(event)), Progress(std::move(progress)) {
    const RBEPointMethodGroupData* methods = Event->PointMethodGroup;
    if (methods && !methods->MethodEntries.empty()) PointMethod = methods->MethodEntries.front();
    if (Progress) {
        point = Progress->Progress.score;
        MSClaimableEntry = Progress->GetNextClaimable();
    }
    MSEntry = MSClaimableEntry;
    const RBEMilestoneData* milestones = GetMSData();
    if (!MSEntry && milestones) MSEntry = milestones->GetNextMilestoneEntry(point);
    if (!MSEntry && milestones) MSEntry = &milestones->MilestoneEntries.back();
    if (MSEntry) target = MSEntry->MilestonePoint;
}

const RBEMilestoneData* MissionTileCell::GetMSData() const {
    if (!Event->SegmentData) return nullptr;
    return Event->SegmentData->GetSegment(Progress ? Progress->Progress.segment : "").MilestoneReward;
}

std::string MissionTileCell::GetDescription() const {
    return FillText(PointMethod ? PointMethod->GetDescription() : Event->Description, {{"target", target}});
}

int MissionTileCell::GetTotalMilestoneCount() const {
    return GetMSData() ? static_cast<int>(GetMSData()->MilestoneEntries.size()) : 0;
}

int MissionTileCell::GetReachedMilestoneCount() const {
    const RBEMilestoneEntry* reached = GetMSData() ? GetMSData()->GetCurrentMilestoneEntry(point) : nullptr;
    return reached ? reached->MilestoneIndex : 0;
}

void MissionTileCell::SetForceClaimableFlag() {
    if (GetMSData()) MSClaimableEntry = &GetMSData()->MilestoneEntries.front();
    point = target;
}
