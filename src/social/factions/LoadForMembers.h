#pragma once

#include "net/features/GameFeature.h"
#include "net/transport/QZServerOp.h"

/// The step that loads something that only members of a faction have. Others go on without it if the server refuses it.
template <class Request>
GameFeature::LoadStep LoadForMembers() {
    return [](Completion done) {
        const auto op = MakeOp(Request(), [done](const RequestOp<Request>& answered) {
            answered.succeeded || answered.errorCode != 0 ? done.Done() : done.Fail();
        });
        op->tellsRefusal = false;
        op->Execute();
    };
}
