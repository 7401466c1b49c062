#include "net/api/BlockingWait.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "net/api/YKWaitIndicator.h"

namespace {

/// How long a message that was not in the reply may still take as a push.
constexpr double secondsOfGrace = 1;
/// How long the test may keep the block up once the request has succeeded.
constexpr double longestTest = 30;

}  // namespace

void BlockingWait::OnMessage(MessageType arrived, const ServerOp& sender) {
    if (arrived == type && (!sender || !op || sender == op)) hasArrived = true;
}

void BlockingWait::OnAnswered(const ServerOp& answered) {
    if (answered == op) answerTime = World::GetClock().GetRealTime();
}

void BlockingWait::ShowIndicator(bool isShown) {
    if (isShown != static_cast<bool>(indicator)) indicator = isShown ? YKWaitIndicator::Instance()->Show() : Hold();
}

bool BlockingWait::IsOver() const {
    bool isSatisfied = hasArrived;
    if (hasArrived && test) Guarded(nullptr, "The test of a blocking wait", [&] { isSatisfied = test(type); });
    if (isSatisfied) return true;
    if (!answerTime) return false;
    if (!op->succeeded) return true;

    const double waited = World::GetClock().GetRealTime() - *answerTime;
    if (!hasArrived) return type == ServerMessage::type || waited >= secondsOfGrace;
    if (waited >= longestTest) Log::Warning("The test of the wait for the message {} never agreed", type);
    return waited >= longestTest;
}
