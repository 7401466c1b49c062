#pragma once

#include <string>
#include <vector>

#include "social/factions/rules/AllianceData.h"
#include "ui/framework/overlays/ContextMenu.h"

class SceneObject;

/// What a tap on a player's name or on a faction leads to. Whoever has only an id need not know whether the game has
/// heard of that player: what is missing is fetched first.
namespace PlayerContextualMenu {

/// Opens a menu at `parent` that leads to the player's profile and to his faction, followed by the caller's own
/// entries. An empty `userId` gives a menu of these alone.
void Show(SceneObject& parent, std::string userId, std::vector<NewButtonContext> customContexts = {});

/// Opens the profile of any player. `requested` says that it belongs to his request to join the player's faction, which
/// can then be answered there.
void ShowPlayerProfile(std::string userId, bool requested = false);
/// Goes to the factions as the tabs would, and opens the details of that one there.
void VisitFaction(const std::string& factionId);
/// Opens the details of any faction where the player is, or says that it is gone.
void ShowFaction(std::string factionId);

}  // namespace PlayerContextualMenu
