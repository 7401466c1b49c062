#pragma once

#include <optional>
#include <string_view>

#include "ui/framework/menus/MenuType.h"

// Which screen stands for which menu, and from which rank on the player may open it.
namespace MenuScreens {

/// Returns the short name of the menu's screen. It is empty for a menu that is not reached by pushing one.
std::string_view GetTemplateID(MenuType type);
/// Returns the first menu that this screen stands for, or `None`.
MenuType FindMenuOf(std::string_view shortName);

/// Returns the first rank whose row names the menu.
std::optional<int> GetUnlockRank(MenuType type);
/// Only factions and live events wait for their rank. One that no rank names is open.
bool IsUnlockedAt(MenuType type, int rank);

}  // namespace MenuScreens
