#pragma once

#include "core/Neighbour.h"
#include "core/json/Json.h"
#include "inventory/rules/SlotBucket.h"

/// Factions, feuds and chat.
class ISocial {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Reads the player's role, applications and invitations from the profile message.
    virtual void LoadPlayerDataFromDict(const JsonObject& /*profile*/) {}
    /// Empty while the player is in no faction.
    virtual std::string GetPlayerAllianceName() const { return {}; }
    /// The entries of the faction chat that need the player.
    virtual int GetActiveHelpEntryCount() const { return 0; }
    virtual int GetPendingJoinRequestCount() const { return 0; }
    virtual void OpenBlockedUsers() {}
    /// The whole roster has come from the server.
    virtual void RefreshFeudRoster() {}
    /// The buckets of the running feud, each with the player's line-up of the same index.
    virtual std::vector<SlotBucket> GetFeudSlotBuckets() const { return {}; }
    /// The boost column of the trophy that the player's faction holds.
    virtual std::string GetTrophyBoostText() const { return {}; }
};
