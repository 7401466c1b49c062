#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Neighbour.h"
#include "core/json/Json.h"
#include "engine/base/Completion.h"

class ChatEntryInfo;
class SceneObject;
struct NewButtonContext;

/// The player's faction, and the profile by which other players know him.
class IFactions {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual void ShowPlayerProfile(std::string_view /*userId*/) {}
    /// Opens a menu there that leads to the player's profile and to his faction, followed by the caller's own entries.
    virtual void ShowPlayerMenu(SceneObject& /*there*/, const std::string& /*userId*/,
                                const std::vector<NewButtonContext>& /*ownEntries*/) {}

    /// Forgets strangers if the game knows very many.
    virtual void CleanupAllianceUserData() {}
    /// Opens the details of any faction.
    virtual void OpenFactionDetails(std::string_view /*factionId*/) {}
    /// Both are empty while the player is in no faction.
    virtual std::string GetPlayerAllianceID() const { return {}; }
    virtual std::string GetPlayerAllianceName() const { return {}; }
    virtual std::string GetPlayerAllianceSymbol() const { return {}; }
    /// The picture of a faction's symbol; empty for a symbol that does not exist.
    virtual std::string GetLogoPath(std::string_view /*symbol*/) const { return {}; }
    /// Reads which factions the player has asked to let him in, from his profile message.
    virtual void LoadPlayerPart(const JsonObject& /*part*/) {}

    /// Says it in the chat of the player's faction. The server fills in the sender.
    virtual void PublishToFaction(const ChatEntryInfo& /*entry*/) {}

    // Its members help each other to heal.

    /// Whether the faction has been asked to heal that wrestler, or is being asked.
    virtual bool HasPendingHealRequest(std::string_view /*wrestlerId*/) const { return false; }
    /// It fails, with a toast, when all help slots are in use.
    virtual void SendHealRequest(std::string_view /*wrestlerId*/, Completion sent) { sent.Fail(); }
    virtual void UpdateHealRequestData() {}
};
