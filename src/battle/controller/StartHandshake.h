#pragma once

#include "engine/base/Object.h"
#include "engine/routines/Routine.h"
#include "net/protocol/LevelRecords.h"
#include "net/transport/QZServerOp.h"

/// Asks the server whether a level may start. No piece falls before the answer is `Accepted`.
class StartHandshake : public Object {
public:
    enum class State { Pending, Accepted, Refused, TimedOut };

    explicit StartHandshake(const StartLevelRequest& request);

    /// Delivers the report of the last level first. After `TimedOut` it may run again, and the level is paid once.
    Routine Run();
    State GetState() const { return state; }
    /// The server's number for the attempt that it has accepted.
    int GetAttemptId() const { return op->reply.attemptId; }
    int GetErrorCode() const { return op->errorCode; }

private:
    OpOf<StartLevelRequest> op;
    State state = State::Pending;
};
