#include "battle/controller/StartHandshake.h"

#include "battle/controller/LevelReporter.h"
#include "engine/routines/Waits.h"
#include "modes/events/ILiveEvents.h"

StartHandshake::StartHandshake(const StartLevelRequest& request) : op(MakeOp(request)) {
    op->tellsRefusal = op->offersRetry = false;
}

Routine StartHandshake::Run() {
    state = State::Pending;
    Outcome reported = Outcome::Dropped;
    co_await Answer([](Completion done) { LevelReporter::Instance()->Deliver(done); }, &reported);
    if (reported == Outcome::Done) co_await op->Send();

    if (op->succeeded) {
        Neighbour<ILiveEvents>().LoadWinStreak(op->reply.streak);
        state = State::Accepted;
    } else {
        state = op->errorCode < 0 ? State::Refused : State::TimedOut;
    }
}
