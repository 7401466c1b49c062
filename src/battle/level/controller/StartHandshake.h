#pragma once

#include "engine/base/Object.h"
#include "engine/routines/Routine.h"
#include "net/protocol/LevelRecords.h"

/// Asks the server whether a level may start. No piece falls before the answer is `Accepted`. A start whose
/// answer never comes is withdrawn, so a level that is not played costs nothing.
class StartHandshake : public Object {
public:
    enum class State { Pending, Accepted, Refused, TimedOut };

    explicit StartHandshake(StartLevelRequest request) : request(std::move(request)) {}

    /// Delivers the report of the last level first. After `TimedOut` it may run again, and the level is paid once.
    Routine Run();
    State GetState() const { return state; }
    /// The server's number for the attempt that it has accepted.
    int GetAttemptId() const { return attemptId; }
    int GetErrorCode() const { return errorCode; }

private:
    EndLevelRequest MakeWithdrawal() const;

    StartLevelRequest request;
    State state = State::Pending;
    int attemptId = 0;
    int errorCode = 0;
};
