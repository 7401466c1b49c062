#pragma once

#include <memory>
#include <string_view>

#include "core/Neighbour.h"

class QZServerOp;

/// The player's mailboxes.
class IMail {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Returns a request that has not run, or null for a mailbox that needs no fetching.
    virtual std::shared_ptr<QZServerOp> FetchMailbox(std::string_view /*mailbox*/) { return nullptr; }
    virtual int GetAllMailCount() const { return 0; }
};
