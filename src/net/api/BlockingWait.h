#pragma once

#include "engine/base/Hold.h"
#include "net/api/YKMultiplayer.h"
#include "ui/framework/input/InputLock.h"

/// One wait of `YKMultiplayer::BlockTillMessage`. Input is locked for as long as it lives.
class BlockingWait {
public:
    /// `lockedSince` lies before now if the player has already waited for another block.
    BlockingWait(MessageType type, OnShouldUnblockUI test, ServerOp op, double lockedSince);

    /// `sender` is null for a push. The reply to another request does not count.
    void OnMessage(MessageType arrived, const ServerOp& sender);
    void OnAnswered(const ServerOp& answered);
    /// The player is asked to retry a request, so the wait stands still and begins anew afterwards.
    void Pause();
    void ShowIndicator();
    /// The player has waited for as long as a locked screen may last.
    bool HasTakenTooLong() const;
    double GetLockedSince() const { return lockedSince; }
    bool IsOver() const;

private:
    const std::string type;
    const OnShouldUnblockUI test;
    const ServerOp op;
    const InputLock::Hold lock;
    Hold indicator;
    bool hasArrived = false;
    bool isAnswered = false;
    // Both are in the world's real time.
    /// When the player could last do something, or was last asked.
    double lockedSince;
    /// When the block began, or its request ended.
    double idleSince;
};
