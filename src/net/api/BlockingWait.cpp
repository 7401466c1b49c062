#include "net/api/BlockingWait.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "net/api/YKWaitIndicator.h"

namespace {

/// How long a message that was not in the reply may still take as a push.
constexpr double secondsOfGrace = 1;
/// How long input stays locked before the player is asked whether to go on waiting.
constexpr double longestLock = 8;
/// How long a block may last while no request of its own is on its way.
constexpr double longestIdleWait = 8;

double Now() {
    return World::GetClock().GetRealTime();
}

}  // namespace

BlockingWait::BlockingWait(MessageType type, OnShouldUnblockUI test, ServerOp op, double lockedSince)
    : type(type), test(std::move(test)), op(std::move(op)), lockedSince(lockedSince), idleSince(Now()) {}

void BlockingWait::OnMessage(MessageType arrived, const ServerOp& sender) {
    if (arrived == type && (!sender || !op || sender == op)) hasArrived = true;
}

void BlockingWait::OnAnswered(const ServerOp& answered) {
    if (answered != op) return;
    isAnswered = true;
    idleSince = Now();
}

void BlockingWait::Pause() {
    indicator.Release();
    lockedSince = Now();
}

void BlockingWait::ShowIndicator() {
    if (!indicator) indicator = YKWaitIndicator::Instance()->Show();
}

bool BlockingWait::HasTakenTooLong() const {
    return Now() - lockedSince >= longestLock;
}

bool BlockingWait::IsOver() const {
    bool isSatisfied = hasArrived;
    if (hasArrived && test) Guarded(nullptr, "The test of a blocking wait", [&] { isSatisfied = test(type); });
    if (isSatisfied) return true;
    if (op && op->IsPending()) return false;
    if (isAnswered && !op->succeeded) return true;

    const double waited = Now() - idleSince;
    // A request's own message comes with its reply or not at all.
    if (isAnswered && !hasArrived) return type == op->awaitedType || waited >= secondsOfGrace;
    if (waited >= longestIdleWait) Log::Warning("The wait for the message {} is given up", type);
    return waited >= longestIdleWait;
}
