#pragma once

#include "net/api/YKMultiplayer.h"
#include "ui/framework/input/InputLock.h"

/// One wait of `YKMultiplayer::BlockTillMessage`. Input is locked for as long as it lives.
class BlockingWait {
public:
    BlockingWait(MessageType type, OnShouldUnblockUI test, ServerOp op);

    /// `sender` is null for a push. The reply to another request does not count.
    void OnMessage(MessageType arrived, const ServerOp& sender);
    void OnAnswered(const ServerOp& answered);
    void ShowIndicator(bool isShown);
    bool IsOver() const;

private:
    const std::string type;
    const OnShouldUnblockUI test;
    const ServerOp op;
    const InputLock::Hold lock;
    Hold indicator;
    bool hasArrived = false;
    bool isAnswered = false;
    /// When the block began, or its request ended, in the world's real time.
    double idleSince;
};
