/*
 * Collects builders while statics are initialised and makes fresh requests from them on each call.
 */
#include "net/api/StateRequests.h"

namespace {

std::vector<StateRequests::Builder>& GetStateBuilders() {
    static std::vector<StateRequests::Builder> builders;
    return builders;
}

}  // namespace

bool StateRequests::Add(Builder build) {
    GetStateBuilders().push_back(build);
    return true;
}

std::vector<ServerOp> StateRequests::MakeAll() {
    std::vector<ServerOp> ops;
    for (const Builder build : GetStateBuilders()) {
        const ServerOp& op = ops.emplace_back(build());
        // The ops share ownership, so these settings also reach the one in the list.
        op->tellsRefusal = false;
        op->isOptional = true;
    }
    return ops;
}
