#include "frontend/navigation/BottomMenuController.h"
#include "ui/framework/menus/MenuBaseScript.h"

void BottomMenuController::SetMenuHistory(MenuType type) {
    Ref<MenuBaseScript> menu = GetMenuBase(type);
    if (!menu) return;
    MenuPath path;
    // The walk is counted, so that a cycle of parents ends it too.
    for (size_t step = 0; menu && step < menus.size(); ++step, menu = GetMenuBase(menu->parentType)) {
        if (menu->IsActive() && std::ranges::count(path, menu->type) == 0) path.insert(path.begin(), menu->type);
    }
    if (!path.empty()) {
        focusedMenu = path.back();
        ++historyId;
    }
    history.push_front(std::move(path));
    if (history.size() > MENU_HISTORY_RECORD_MAX) history.pop_back();
}

/// Takes the menu lock for an unlocked menu. For a locked one it tells the player why, and returns false.
bool BottomMenuController::Activate(MenuType type) {
    if (!IsMenuUnlocked(type)) {
        HandleOnClickLockedMenu(type);
        return false;
    }
    ActivatedMenu = type;
    isMenuLocked = true;
    return true;
}

void BottomMenuController::ShowSingleMenu(MenuType type, bool hideCurrentMenu, bool ignoreInputLock) {
    if ((ignoreInputLock ? isMenuLocked : IsLocked()) || type == focusedMenu || !Activate(type)) return;
    const Ref<MenuBaseScript> menu = GetMenuBase(type);
    if (!menu) return;
    if (hideCurrentMenu) HideMenu(focusedMenu);
    menu->ShowMenuWithLayerDepth(0);
}

void BottomMenuController::ShowTabMenu(MenuType type) {
    const Ref<MenuBaseScript> menu = GetMenuBase(type);
    if (IsLocked() || !menu || !Activate(type)) return;
    menu->IsTabMenu() ? menu->ShowTabMenu() : menu->ShowMenuWithLayerDepth(0);
}

void BottomMenuController::ShowIndependentMenu(MenuType type) {
    const bool isOnTop = !overlapMenus.empty() && overlapMenus.back() == type;
    if (IsLocked() || isOnTop || !Activate(type)) return;
    if (const Ref<MenuBaseScript> menu = GetMenuBase(type)) menu->ForceShow();
    overlapMenus.push_back(type);
}

void BottomMenuController::HideMenu(MenuType type) {
    if (const Ref<MenuBaseScript> menu = GetMenuBase(type)) menu->Hide();
}

bool BottomMenuController::CloseOverlapMenu() {
    if (overlapMenus.empty()) return false;
    if (const Ref<MenuBaseScript> menu = GetMenuBase(overlapMenus.back())) menu->ForceHide();
    overlapMenus.pop_back();
    return true;
}

// Going back does not shorten the history: the path that is shown again becomes its newest entry.
void BottomMenuController::BackToPreviousMenu() {
    if (IsLocked() || CloseOverlapMenu() || history.size() < 2) return;
    HideMenu(focusedMenu);
    const int idBefore = historyId;
    const MenuPath previous = history[1];
    for (const MenuType type : previous) {
        const Ref<MenuBaseScript> menu = GetMenuBase(type);
        if (menu && !menu->IsActive()) ShowSingleMenu(type, false, true);
    }
    if (historyId == idBefore) SetMenuHistory(previous.empty() ? MenuType::Main : previous.back());
}

void BottomMenuController::BackToAboveLayerMenu() {
    if (IsLocked() || CloseOverlapMenu() || focusedMenu == MenuType::Main) return;
    const Ref<MenuBaseScript> focused = GetMenuBase(focusedMenu);
    Ref<MenuBaseScript> above = focused && !IsTopLayerMenu(focusedMenu) ? GetMenuBase(focused->parentType) : nullptr;
    if (above && focused->IsTabMenu() && focused->currentTabMenu == MenuType::None)
        above = GetMenuBase(above->parentType);
    above ? ShowSingleMenu(above->type, true, false) : BackToHomeMenu();
}
