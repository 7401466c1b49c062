#pragma once

#include <optional>
#include <string_view>

#include "ui/framework/menus/MenuType.h"

/// Whether a menu that a rank names is closed until then.
enum class MenuAccess { Always, WithRank };

// Which screen stands for which menu, and from which rank on the player may open it.
namespace MenuScreens {

bool Register(std::string_view menu, std::string_view shortName, MenuAccess access = MenuAccess::Always);

/// Returns the short name of the menu's screen. It is empty for a menu that is not reached by pushing one.
std::string_view GetTemplateID(MenuType type);
/// Returns the first menu that this screen stands for, or `None`.
MenuType FindMenuOf(std::string_view shortName);

/// Returns the first rank whose row names the menu.
std::optional<int> GetUnlockRank(MenuType type);
/// One that no rank names is open.
bool IsUnlockedAt(MenuType type, int rank);

}  // namespace MenuScreens

/// The screen of this short name stands for that menu, which need not be in `MenuType`. A `MenuAccess` may follow.
#define MENU(name, ...) [[maybe_unused]] static const bool name##IsAMenu = MenuScreens::Register(#name, __VA_ARGS__)
