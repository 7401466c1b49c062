#pragma once

#include <string_view>

#include "core/Neighbour.h"
#include "engine/base/Ref.h"

class MenuBaseScript;
enum class MenuType;

/// The front end's bottom bar, which owns the tree of menus and decides which of them show. The defaults are those of
/// a scene without one.
class IBottomBar {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Empty for a type that has no menu object.
    virtual Ref<MenuBaseScript> GetMenuBase(MenuType) { return nullptr; }
    virtual MenuType GetCurrentMenu() const { return {}; }
    virtual bool IsAnimationActiveForCurrentFocusedMenu() const { return false; }
    /// The tabs stand at the foot of the screen.
    virtual bool AreTabsShown() const { return false; }
    /// It refuses to change the menu.
    virtual bool IsExpandLocked() const { return false; }

    virtual void AddMenuToActiveMenuList(MenuBaseScript&) {}
    virtual void SetMenuHistory(MenuType) {}
    virtual void ShowBottomMenuButtons() {}
    virtual void HideMenuIfShowing() {}
    /// The player's level has changed, and with it perhaps which menus are locked.
    virtual void RefreshMenuUnlockStatus() {}
    virtual void OnClickButton(MenuType) {}
    virtual void OnClickPlayButton() {}
    virtual void ShowSingleMenu(MenuType, bool /*hideCurrentMenu*/, bool /*ignoreInputLock*/) {}
    virtual void ShowTabMenu(MenuType) {}
    virtual void ShowIndependentMenu(MenuType) {}
    virtual void HideMenu(MenuType) {}
    virtual void BackToAboveLayerMenu() {}
    virtual void BackToPreviousMenu() {}

    /// Both tell the player, near his finger, why something does not open.
    virtual void HandleOnClickLockedMenu(MenuType) {}
    virtual void HandleOnClickLockedMenu(std::string_view /*text*/, float /*yOffset*/, float /*seconds*/) {}
};
