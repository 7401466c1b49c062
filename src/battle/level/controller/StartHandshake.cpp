#include "battle/level/controller/StartHandshake.h"

#include "battle/level/controller/LevelReporter.h"
#include "core/util/Guid.h"
#include "engine/routines/Waits.h"
#include "modes/events/IWinStreak.h"
#include "net/transport/QZServerOp.h"

Routine StartHandshake::Run() {
    state = State::Pending;
    Outcome reported = Outcome::Dropped;
    co_await Answer([](Completion done) { LevelReporter::Instance()->Deliver(done); }, &reported);
    if (reported != Outcome::Done) {
        state = State::TimedOut;
        co_return;
    }

    // The withdrawal lies on the disk before the start leaves, so it is also sent if the game dies meanwhile.
    request.startId = NewGuid();
    LevelReporter::Keep(MakeWithdrawal());
    const auto op = MakeOp(request);
    co_await op->SendQuietly();
    if (!op->succeeded && op->errorCode == 0) {
        LevelReporter::Instance()->Deliver();
        state = State::TimedOut;
        co_return;
    }

    LevelReporter::Forget();
    attemptId = op->reply.attemptId;
    errorCode = op->errorCode;
    state = op->succeeded ? State::Accepted : State::Refused;
    if (op->succeeded) Neighbour<IWinStreak>().LoadWinStreak(op->reply.streak);
}

EndLevelRequest StartHandshake::MakeWithdrawal() const {
    return {.levelId = request.levelId, .withdrawnStartId = request.startId};
}
