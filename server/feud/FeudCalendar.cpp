#include "server/feud/FeudCalendar.h"

#include "social/feud/tables/FactionFeudData.h"

namespace {

FeudRunRecord MakeRun(const FactionFeudData& feud, int64_t prior, int64_t start, int64_t end) {
    return {.id = fmt::format("{}-{}", feud.ID, start),
            .feudId = feud.ID,
            .priorTime = prior,
            .startTime = start,
            .endTime = end};
}

/// The scheduled feud that is on at some time within `length` from `time`. Of several, the one announced first comes to
/// its end.
FeudRunRecord FindScheduled(int64_t time, std::chrono::seconds length = {}) {
    FeudRunRecord first;
    for (const FactionFeudData* feud : FactionFeudDataManager::Instance().GetDatabase()) {
        for (Schedule schedule : feud->schedules) {
            schedule.start -= length;
            const auto occurrence = schedule.FindOccurrence(QZUtils::EpochToDateTime(time));
            if (!occurrence) continue;
            const DateTime prior = occurrence->start + length;
            if (!first.id.empty() && QZUtils::EpochTime(prior) >= first.priorTime) continue;
            first = MakeRun(*feud, QZUtils::EpochTime(prior), QZUtils::EpochTime(prior + feud->preparation),
                            QZUtils::EpochTime(occurrence->end));
        }
    }
    return first;
}

FeudRunRecord FindTurn(int64_t time) {
    constexpr int64_t secondsOfRest = 60;
    const auto takesTurns = [](const FactionFeudData& feud) { return feud.schedules.empty(); };
    const std::vector<const FactionFeudData*> feuds = FactionFeudDataManager::Instance().FindAll(takesTurns);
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
    return MakeRun(feud, QZUtils::EpochTime(feud.priorTime) + shift, QZUtils::EpochTime(feud.startTime) + shift,
                   QZUtils::EpochTime(feud.endTime) + shift);
}

}  // namespace

FeudRunRecord FeudCalendar::FindRun(int64_t time) {
    const FeudRunRecord scheduled = FindScheduled(time);
    if (!scheduled.id.empty()) return scheduled;
    const FeudRunRecord turn = FindTurn(time);
    const std::chrono::seconds lastSecond(turn.endTime - 1 - turn.priorTime);
    return FindScheduled(turn.priorTime, lastSecond).id.empty() ? turn : FeudRunRecord();
}
