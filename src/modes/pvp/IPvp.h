#pragma once

#include <optional>
#include <string>

#include "core/Neighbour.h"
#include "net/api/MessageCallback.h"

/// The tournaments between players.
class IPvp {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// None until the player's PvP record has come from the server.
    virtual std::optional<std::string> GetLeagueID() const { return {}; }
    /// Whether the player is choosing the line-up with which to attack.
    virtual bool IsOffenceScreenOpen() const { return false; }
    /// Sends the player's name and defensive line-up, injured members too, without asking the player.
    virtual void SetPVPData(const std::string& /*playerName*/, MessageCallback callback) {
        if (callback) callback(true, {});
    }
};
