#pragma once

#include "net/features/GameFeature.h"
#include "net/transport/QZServerOp.h"

/// Asks the server for something that only members of a faction have. It may refuse that to others, who go on without.
template <class Request>
GameFeature::LoadStep AskForMembers() {
    return [](Completion done) {
        const auto op = MakeOp(Request(), [done](const RequestOp<Request>& answered) {
            answered.succeeded || answered.errorCode != 0 ? done.Done() : done.Fail();
        });
        op->tellsRefusal = false;
        op->Execute();
    };
}
