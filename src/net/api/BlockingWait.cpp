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
    if (answered != op) return;
    const bool waitsOn = op->succeeded && (hasArrived || type != ServerMessage::type);
    endTime = World::GetClock().GetRealTime() + (!waitsOn ? 0 : hasArrived ? longestTest : secondsOfGrace);
}

void BlockingWait::ShowIndicator(bool isShown) {
    if (isShown != static_cast<bool>(indicator)) indicator = isShown ? YKWaitIndicator::Instance()->Show() : Hold();
}

bool BlockingWait::IsOver() const {
    bool isSatisfied = hasArrived;
    if (hasArrived && test) Guarded(nullptr, "The test of a blocking wait", [&] { isSatisfied = test(type); });
    if (isSatisfied) return true;
    if (!endTime || World::GetClock().GetRealTime() < *endTime) return false;
    if (hasArrived && op->succeeded) Log::Warning("The test of the wait for the message {} never agreed", type);
    return true;
}
