#pragma once

#include "core/time/DateTime.h"
#include "modes/events/tables/MissionData.h"

struct MissionRecord;

/// An odd job as it stands for the player.
struct MissionInfo {
    const MissionData* Data = nullptr;
    int Progress = 0;
    int Target = 0;
    /// It has been paid, and comes again then.
    std::optional<DateTime> DumpTimer = {};
    /// The end of a job that is there for a limited time.
    std::optional<DateTime> TimeLimit = {};

    /// None for a mission that the table lacks.
    static std::optional<MissionInfo> GetMissionInfo(const MissionRecord& record);

    bool CanClaim() const { return !DumpTimer && Progress >= Target; }
};
