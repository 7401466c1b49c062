#pragma once

#include <optional>
#include <string_view>

#include "ui/framework/menus/MenuType.h"
#include "ui/framework/screens/ScreenInfo.h"

// Which screen stands for which menu, and from which rank on the player may open it.
namespace MenuScreens {

/// Returns the short name of the menu's screen. It is empty for a menu that is not reached by pushing one.
std::string_view GetTemplateID(MenuType type);
/// Returns the first menu that this screen stands for, or `None`.
MenuType FindMenuOf(std::string_view shortName);

/// Returns whether this build of the game has a screen of that name.
bool Exists(std::string_view shortName);
/// Pushes the screen. If this build lacks it, the player is told that it is still to come, and the result is false.
bool Open(std::string_view shortName, ScreenInfo info = {});

/// Returns the first rank whose row names the menu.
std::optional<int> GetUnlockRank(MenuType type);
/// Only factions and live events wait for their rank. One that no rank names is open.
bool IsUnlockedAt(MenuType type, int rank);

/// Shows a few words just above the player's finger, with the error sound. The text may be a key.
void Refuse(std::string_view text, float yOffset = 50, float seconds = 0.9f);
void SayComingSoon();

}  // namespace MenuScreens
