#pragma once

#include "net/transport/QZServerOp.h"
#include "ui/framework/notices/BasicNoticeNode.h"

/// A notice that runs one request when its turn comes. The player has not asked for it, so input stays free, and
/// he is not troubled when it fails. A screen that he opens meanwhile does not wait for the reply; the notices behind
/// this one wait until that screen has closed.
class ServerCallNode : public BasicNoticeNode {
public:
    /// With a `messageType` it lasts until that message is in; without one it completes at once.
    explicit ServerCallNode(ServerOp op, MessageType messageType = {}) : op(std::move(op)), messageType(messageType) {}

    /// Queues a notice that lasts until the op's own reply is in.
    static void Queue(std::string id, ServerOp op, Completion onComplete = {});

    bool VerifyShowNotice() override;
    bool LetsScreensIn() const override { return true; }
    bool LastsWithScreen(std::string_view) const override { return true; }
    bool AwaitsServer() const override { return op && op->IsPending(); }
    bool AwaitsMessage(std::string_view type) const override { return type == messageType && !HasScreens(); }

private:
    ServerOp op;
    std::string messageType;
};
