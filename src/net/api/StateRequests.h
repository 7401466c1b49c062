#pragma once

#include "net/transport/QZServerOp.h"

/// The queries for what the server keeps of the player. When it reports success without saying what a request has
/// changed, the dispatcher sends them all before anybody hears of that success. Each feature registers its own from its
/// own source file, in the order in which the replies have to come:
///
///     STATE_REQUEST(GetBeltsRequest);
class StateRequests {
public:
    using Builder = ServerOp (*)();

    static bool Add(Builder build);
    /// A server may refuse them or not know them. The player does not hear of that.
    static std::vector<ServerOp> MakeAll();
};

#define STATE_REQUEST(Request)                                 \
    [[maybe_unused]] static const bool tellsStateBy##Request = \
        StateRequests::Add([]() -> ServerOp { return MakeOp(Request()); })
