#pragma once

#include "engine/base/Hold.h"
#include "net/transport/PrivateServer.h"
#include "support/PlayTest.h"

/// A play test with the real game server as a child process, on a free port and with a fresh folder. Every reply is
/// there in the next frame. The robot's `server ...` commands work on it.
class OnlineTest : public PlayTest {
protected:
    OnlineTest();

    /// Runs frames until the routine has ended. Throws if it has not after so many seconds.
    static void Finish(Routine routine, double seconds = 10);
    static void LogIn(std::string deviceId = "test-device");

    /// It forgets the offset of the server's clock when the test ends.
    Hold clockOffset;
    PrivateServer server;
    Hold lockstep;
};
