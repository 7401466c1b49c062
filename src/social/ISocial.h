#pragma once

#include <optional>

#include "core/Neighbour.h"
#include "core/json/Json.h"
#include "core/time/DateTime.h"
#include "engine/base/Completion.h"
#include "inventory/rules/SlotBucket.h"

/// Factions, feuds and chat.
class ISocial {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    // Other players know the player by a name and a profile.

    /// Asks a player who has no name for one. `named` is done once there is a name and it is saved.
    virtual void RequirePlayerName(Completion named) { named.Fail(); }
    /// Sends the name, which the server refuses if another player has it.
    virtual void SetPlayerName(std::string_view /*name*/) {}
    virtual void ShowPlayerProfile(std::string_view /*userId*/) {}
    virtual void OpenBlockedUsers() {}

    // These concern the player's faction.

    /// Reads the player's role, applications and invitations from the profile message.
    virtual void LoadPlayerDataFromDict(const JsonObject& /*profile*/) {}
    virtual void CleanupAllianceUserData() {}
    /// Opens the details of any faction.
    virtual void OpenFactionDetails(std::string_view /*factionId*/) {}
    /// Both are empty while the player is in no faction.
    virtual std::string GetPlayerAllianceID() const { return {}; }
    virtual std::string GetPlayerAllianceName() const { return {}; }
    virtual int GetPendingJoinRequestCount() const { return 0; }
    /// The boost column of the trophy that the player's faction holds.
    virtual std::string GetTrophyBoostText() const { return {}; }

    // Its members talk and help each other in the faction chat.

    /// Posts a serialized `ChatEntryInfo` in the faction chat.
    virtual void PublishToFaction(std::string_view /*entry*/) {}
    /// The entries of the faction chat that need the player.
    virtual int GetActiveHelpEntryCount() const { return 0; }
    /// Whether the faction has been asked to heal that wrestler, or is being asked.
    virtual bool HasPendingHealRequest(std::string_view /*wrestlerId*/) const { return false; }
    /// It fails, with a toast, when all help slots are in use.
    virtual void SendHealRequest(std::string_view /*wrestlerId*/, Completion sent) { sent.Fail(); }
    virtual void UpdateHealRequestData() {}

    // A feud sets two factions against each other.

    struct FeudOpponent {
        std::string factionName;
        /// Empty unless the player has claimed a member of that faction.
        std::string memberName;
    };

    /// Opens the running feud, and there the choice of a team if `prepares` is set.
    virtual void OpenFeud(bool /*prepares*/) {}
    virtual std::optional<FeudOpponent> GetFeudOpponent() const { return {}; }
    /// How many of each consumable a fight of the running feud allows.
    virtual std::optional<int> GetFeudConsumableLimit() const { return {}; }
    /// None while no feud is running.
    virtual std::optional<DateTime> GetFeudEndTime() const { return {}; }
    /// The buckets of the running feud, each with the player's line-up of the same index.
    virtual std::vector<SlotBucket> GetFeudSlotBuckets() const { return {}; }
    /// The whole roster has come from the server.
    virtual void RefreshFeudRoster() {}
    virtual void CheckAndDisplayFactionFeudStartNotification() {}
    /// Takes the running feud's mark off the faction tab for good.
    virtual void MarkFeudStartSeen() {}
};
