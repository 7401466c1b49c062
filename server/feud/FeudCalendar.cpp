#include "server/feud/FeudCalendar.h"

#include <set>

#include "social/feud/tables/FactionFeudData.h"

using namespace std::chrono_literals;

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

/// The feuds that take turns, and the seconds from one round of them to the next.
struct Turns {
    std::vector<const FactionFeudData*> feuds =
        FactionFeudDataManager::Instance().FindAll([](const FactionFeudData& feud) { return feud.schedules.empty(); });
    int64_t round = 0;

    Turns() {
        constexpr std::chrono::seconds rest{60};
        if (!feuds.empty()) round = (feuds.back()->endTime + rest - feuds.front()->priorTime) / 1s;
    }
};

/// The first time after `time` that lies a number of whole periods from `start`.
int64_t FindRepetition(DateTime start, int64_t period, int64_t time) {
    const int64_t passed = (time - QZUtils::EpochTime(start)) % period;
    return time - passed + (passed < 0 ? 0 : period);
}

FeudRunRecord FindTurn(int64_t time) {
    const Turns turns;
    const auto& feuds = turns.feuds;
    if (feuds.empty()) return {};
    const DateTime first = feuds.front()->priorTime;
    const int64_t shift = FindRepetition(first, turns.round, time) - turns.round - QZUtils::EpochTime(first);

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

std::optional<int64_t> FeudCalendar::FindNextStart(int64_t time) {
    std::set<int64_t> starts;
    const Turns turns;
    for (const FactionFeudData* feud : turns.feuds) starts.insert(FindRepetition(feud->startTime, turns.round, time));
    for (const FactionFeudData* feud : FactionFeudDataManager::Instance().GetDatabase()) {
        for (const Schedule& schedule : feud->schedules) {
            const DateTime start = schedule.start + feud->preparation;
            starts.insert(schedule.repeat ? FindRepetition(start, std::chrono::weeks(1) / 1s, time)
                                          : QZUtils::EpochTime(start));
        }
    }
    // Some have to make room for others.
    const auto takesPlace = [time](int64_t start) { return start > time && FindRun(start).startTime == start; };
    const auto next = std::ranges::find_if(starts, takesPlace);
    return next == starts.end() ? std::nullopt : std::optional(*next);
}
