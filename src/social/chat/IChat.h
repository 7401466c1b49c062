#pragma once

#include "core/Neighbour.h"

class ChatEntryInfo;

/// The chat of all players, of a faction and of a feud. There is none before the log-in.
class IChat {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// The sender is filled in by the server.
    virtual void PublishToFaction(const ChatEntryInfo& /*entry*/) {}
    /// The calls for help in the faction chat that the player can answer.
    virtual int GetActiveHelpEntryCount() const { return 0; }
};
