#pragma once

#include <span>
#include <string_view>

#include "superstars/rules/IWrestlerOwner.h"

class CommandLine;

/// Starts the fight of a quest without the campaign's screens: `--quest ID`, or the robot's `fight ID`. The server
/// treats it like any other, so the quest must be open to the player.
namespace QuestShortcut {

void AddOption(CommandLine& commandLine);
/// Starts the quest that the command line has named, once. Returns whether there was one.
bool StartIfChosen();
/// At the normal difficulty. Without a team, the player's strongest wrestlers fight. Throws for an unknown quest.
void Start(std::string_view questId, std::span<const WrestlerPtr> team = {});

}  // namespace QuestShortcut
