#include "support/OnlineTest.h"

#include "core/time/ServerClock.h"
#include "net/protocol/AccountRecords.h"
#include "net/transport/Session.h"
#include "net/transport/WebCall.h"

OnlineTest::OnlineTest() : clockOffset(QZUtils::HoldDeviceClock({})), lockstep(WebCall::HoldLockstep()) {}

void OnlineTest::Finish(Routine routine, double seconds) {
    const RoutineHandle running = World::StartRoutine(std::move(routine));
    if (!RunUntil([&] { return !running.IsActive(); }, seconds)) Throw("The routine has not ended after {} s", seconds);
}

void OnlineTest::LogIn(std::string deviceId) {
    Finish(Session::Instance()->Login({.deviceId = std::move(deviceId)}));
    if (!Session::Instance()->PlayerIsLoggedIn()) Throw("The log-in was refused");
}
