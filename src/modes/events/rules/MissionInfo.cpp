#include "modes/events/rules/MissionInfo.h"

#include "core/time/ServerClock.h"
#include "net/protocol/MissionRecords.h"

std::optional<MissionInfo> MissionInfo::GetMissionInfo(const MissionRecord& record) {
    const MissionData* data = MissionDataDataManager::Instance().GetData(record.id, AllowNull);
    if (!data) return std::nullopt;
    const DateTime now = QZUtils::ServerTimeUtc();
    MissionInfo info{.Data = data, .Progress = record.progress.progress, .Target = record.progress.total};
    const std::optional<DateTime> coolDownEnd = QZUtils::TryParseDateTime(record.coolDownEnd);
    if (coolDownEnd && *coolDownEnd > now) info.DumpTimer = coolDownEnd;
    if (record.isLimitedTime) info.TimeLimit = now + std::chrono::seconds(record.progress.timeLeft);
    return info;
}
