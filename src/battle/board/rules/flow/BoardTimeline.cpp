#include "battle/board/rules/flow/BoardTimeline.h"

#include <algorithm>
#include <cmath>
#include <limits>

BoardToken& BoardToken::operator=(BoardToken&& other) {
    Release();
    holders = std::move(other.holders);
    id = other.id;
    return *this;
}

void BoardToken::Release() {
    if (holders) std::erase(holders->ids, id);
    holders = nullptr;
}

BoardTimeline::BoardTimeline() : holders(std::make_shared<BoardToken::Holders>()), scheduler(clock) {}

void BoardTimeline::StartRoutine(Routine routine) {
    scheduler.Start(std::move(routine));
}

BoardToken BoardTimeline::TakeToken() {
    BoardToken token;
    token.holders = holders;
    token.id = holders->ids.emplace_back(++holders->lastId);
    return token;
}

void BoardTimeline::Reset() {
    scheduler.StopAll();
    holders = std::make_shared<BoardToken::Holders>();
    heldUntil = now;
}

double BoardTimeline::GetNextEventTime() const {
    double next = heldUntil > now ? heldUntil : std::numeric_limits<double>::infinity();
    if (const std::optional<double> wakeTime = scheduler.GetNextWakeTime()) next = std::min(next, RoundUp(*wakeTime));
    return next;
}

void BoardTimeline::SetTime(double time) {
    if (time <= now) return;
    now = time;
    clock.AdvanceTo(time);
}
