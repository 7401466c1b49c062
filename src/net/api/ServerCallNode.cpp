#include "net/api/ServerCallNode.h"

#include "engine/routines/Waits.h"
#include "engine/scene/World.h"

namespace {

// The dispatcher completes the notice when its message is in. This ends one whose request had no such message.
Routine CompleteAfter(ServerOp op, std::weak_ptr<BasicNoticeNode> notice) {
    co_await op->SendQuietly();
    const BasicNoticeNode::Pointer waiting = notice.lock();
    if (waiting && !waiting->HasScreens()) waiting->NoticeComplete();
}

}  // namespace

void ServerCallNode::Queue(std::string id, ServerOp op, Completion onComplete) {
    if (!op) return;
    std::make_shared<ServerCallNode>(op, op->awaitedType)
        ->PopulateAndContinue({.ID = std::move(id), .onNoticeComplete = std::move(onComplete)});
}

bool ServerCallNode::VerifyShowNotice() {
    if (!op) return false;
    if (messageType.empty()) {
        op->ExecuteQuietly();
        NoticeComplete();
    } else {
        World::StartRoutine(CompleteAfter(op, weak_from_this()));
    }
    return true;
}
