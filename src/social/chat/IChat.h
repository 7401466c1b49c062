#pragma once

#include <string_view>

#include "core/Neighbour.h"

/// The chat of all players, of a faction and of a feud.
class IChat {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Posts a serialized `ChatEntryInfo` in the faction chat.
    virtual void PublishToFaction(std::string_view /*entry*/) {}
    /// The entries of the faction chat that need the player.
    virtual int GetActiveHelpEntryCount() const { return 0; }
};
