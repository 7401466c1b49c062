#include "server/feud/FeudCalendar.h"

#include "social/feud/tables/FactionFeudData.h"

FeudRunRecord FeudCalendar::FindRun(int64_t time) {
    constexpr int64_t secondsOfRest = 60;
    const std::vector<const FactionFeudData*>& feuds = FactionFeudDataManager::Instance().GetDatabase();
    if (feuds.empty()) return {};
    const int64_t first = QZUtils::EpochTime(feuds.front()->priorTime);
    const int64_t round = QZUtils::EpochTime(feuds.back()->endTime) + secondsOfRest - first;
    const int64_t secondsIntoRound = ((time - first) % round + round) % round;
    const int64_t shift = time - secondsIntoRound - first;

    // A feud is announced no sooner than the one before has ended.
    const auto getAnnouncement = [&](auto row) {
        return QZUtils::EpochTime(std::max((*row)->priorTime, (*std::prev(row))->endTime)) + shift;
    };
    auto next = std::next(feuds.begin());
    while (next != feuds.end() && getAnnouncement(next) <= time) ++next;
    const FactionFeudData& feud = **std::prev(next);
    const int64_t start = QZUtils::EpochTime(feud.startTime) + shift;
    return {.id = fmt::format("{}-{}", feud.ID, start),
            .feudId = feud.ID,
            .priorTime = QZUtils::EpochTime(feud.priorTime) + shift,
            .startTime = start,
            .endTime = QZUtils::EpochTime(feud.endTime) + shift,
            .nextTime = next == feuds.end() ? first + shift + round : getAnnouncement(next)};
}
