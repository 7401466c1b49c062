/*
 * Runs one node of a tree of menus. Showing walks down through the current sub-menus until the
 * depth is used up, and the last menu reached opens its current tab and enters the history; hiding
 * spreads to all sub-menus and tabs. `isShown` holds what was last asked for, while the root's
 * state tells what is on screen, and the two differ during a hide tween. Menus find each other by
 * type through the bottom bar, so they must be linked with `AddSubMenu` or `AddTabMenu` before a
 * walk can reach them.
 */
#include "ui/framework/menus/MenuBaseScript.h"

#include "engine/canvas/Canvas.h"
#include "engine/templates/Calls.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// They are the ground that the back key leads to, or they handle it themselves.
constexpr std::array menusWithoutBackAction{MenuType::Home,
                                            MenuType::More,
                                            MenuType::Main,
                                            MenuType::Mailbox,
                                            MenuType::Alliance_Chat_InBottomMenu,
                                            MenuType::PVECylinderMap,
                                            MenuType::Roster_SS};

MenuType ParseMenu(std::string_view name) {
    return ParseEnum<MenuType>(name).value_or(MenuType::Main);
}

/// To those components of the object that know the action; none needs to.
void Tell(Ref<SceneObject> object, std::string_view action) {
    if (!object) return;
    for (const Ref<Component> component : object->GetComponents<Component>()) {
        if (component && component->GetClass().GetFields().FindAction(action)) CallByName(*component, action);
    }
}

bool AnyPlays(const std::vector<Ref<UITweenController>>& sets) {
    return std::ranges::any_of(sets, &UITweenController::IsPlaying);
}

bool Contains(const std::vector<Ref<MenuBaseScript>>& menus, Ref<MenuBaseScript> menu) {
    return std::ranges::find(menus, menu) != menus.end();
}

}  // namespace

void MenuBaseScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, type, root, showTweens, hideTweens, parentType, currentMenu, currentTabMenu, inheritedCount,
           forceHideBottomMenu, autoHide, alwaysPlayShowTween);
    ACTIONS(f, SetMenuHistory, ShowSingleMenuAndHideCurrentMenu, ShowSingleMenuOverlapOnExistingMenu, ShowSingleTabMenu,
            ShowIndependentMenu, OnClickButton, BackToAboveLayerMenu, BackToPreviousMenu);
}
COMPONENT(MenuBaseScript);

void MenuBaseScript::OnCreate() {
    // `MarkShown` has not run for `Main` at this point, so its "MenuInitializeFunc" still comes
    // with its first show.
    isShown = type == MenuType::Main;
    // A menu that lacks either kind of tween never takes the back key, since both taking and
    // releasing hang on the end of the first tween in each list.
    if (std::ranges::count(menusWithoutBackAction, type) || showTweens.empty() || hideTweens.empty()) return;
    showTweens.front()->finished.Connect(this, &MenuBaseScript::TakeBackKey);
    hideTweens.front()->finished.Connect(this, &MenuBaseScript::ReleaseBackKey);
}

void MenuBaseScript::ShowMenuWithLayerDepth(int depth) {
    // Hiding switches hit testing off, so it must come back even when the menu is still visible
    // and no tween plays.
    EnableRaycaster(true);
    MarkShown();
    if (depth < 0) return;
    if (!IsRootShown()) {
        ForceShow();
        if (!showTweens.empty()) Neighbour<IBottomBar>().AddMenuToActiveMenuList(*this);
        Tell(GetObject(), "MenuShowFunc");
        // The loop runs over a copy, so an action may add or remove children.
        for (const Ref<SceneObject> child : GetObject().CopyChildren()) Tell(child, "MenuShowFunc");
    }
    if (depth > 0) {
        // Depth 2 shows this menu, its current sub-menu and the one below that, which gets 0 and
        // becomes the leaf. If a sub-menu is missing on the way, the walk ends there and nothing
        // is recorded.
        if (const Ref<MenuBaseScript> below = FindCurrentSubMenu()) below->ShowMenuWithLayerDepth(depth - 1);
        return;
    }
    const bool hasTab = !tabMenus.empty() && currentTabMenu != MenuType::None;
    const Ref<MenuBaseScript> tab = hasTab ? Neighbour<IBottomBar>().GetMenuBase(currentTabMenu) : nullptr;
    if (tab) tab->ShowTabMenu();
    // `ShowTabMenu` returns at once for a tab that is already active, so the tab is recorded here
    // in any case.
    BecomeLeaf(tab ? tab->type : type);
}

// Unlike `ShowMenuWithLayerDepth`, this plays the tweens and sends "MenuShowFunc" even to a menu
// that is visible already, and it opens no tab at the leaf.
void MenuBaseScript::ShowMenuWithLayerDepthForceTween(int depth) {
    MarkShown();
    if (depth < 0) return;
    if (depth == 0 && type == MenuType::Main) Neighbour<IBottomBar>().ShowBottomMenuButtons();
    ForceShow();
    Tell(GetObject(), "MenuShowFunc");
    if (depth == 0) return BecomeLeaf(type);
    if (const Ref<MenuBaseScript> below = FindCurrentSubMenu()) below->ShowMenuWithLayerDepthForceTween(depth - 1);
}

void MenuBaseScript::ShowTabMenu() {
    if (IsActive()) return;
    const Ref<MenuBaseScript> parent = Neighbour<IBottomBar>().GetMenuBase(parentType);
    if (parent && !parent->tabMenus.empty()) {
        // This tab is not active here, so the loop passes over it without a check of its own. The
        // copy keeps the loop valid if hiding a sibling changes the parent's list.
        for (const Ref<MenuBaseScript> sibling : std::vector(parent->tabMenus)) {
            if (sibling && sibling->IsActive()) sibling->Hide();
        }
        // A parent with `None` keeps it, so it does not open this tab by itself the next time it
        // is shown.
        if (parent->currentTabMenu != MenuType::None) parent->currentTabMenu = type;
    }
    ShowMenuWithLayerDepth(0);
}

// A hide that is still under way is finished first, or its end would switch the shown menu off.
void MenuBaseScript::MarkShown() {
    for (const Ref<UITweenController> tween : hideTweens) tween->End();
    isShown = true;
    // This runs before the callers send "MenuShowFunc", so components are initialized first, and
    // only once. A negative depth initializes the menu too.
    if (!std::exchange(isInitialized, true)) Tell(GetObject(), "MenuInitializeFunc");
}

void MenuBaseScript::BecomeLeaf(MenuType recorded) const {
    // The recorded type may be that of a tab, but whether the bar hides is decided by this menu's
    // own flag.
    Neighbour<IBottomBar>().SetMenuHistory(recorded);
    if (forceHideBottomMenu) Neighbour<IBottomBar>().HideMenuIfShowing();
}

void MenuBaseScript::HideWithCallback(Callback<> callback) {
    isShown = false;
    if (IsRootShown() || alwaysPlayShowTween) {
        // A show that is still under way is ended first, so that it does not run on against the
        // hide.
        for (const Ref<UITweenController> tween : showTweens) tween->End();
        Tell(GetObject(), "MenuHideFunc");
        EnableRaycaster(false);
        if (!autoHide) {
            // Without a hide tween nothing else would give the back key up, as its release is tied
            // to the end of that tween.
            ReleaseBackKey();
        } else if (hideTweens.size() == 1) {
            // The callback is moved out, so the call at the end of this method finds an empty one
            // and does nothing. With no hide tween or with several, it stays and is called there
            // at once.
            hideTweens.front()->PlayWithCallback(std::exchange(callback, {}));
        } else {
            ForceHide();
        }
    } else {
        ReleaseBackKey();
    }
    // The menus below start to hide now, without waiting for this menu's tween.
    HideChildren();
    callback();
}

void MenuBaseScript::HideChildren() {
    // The braces copy both lists, so a hide that changes them cannot upset the loops.
    for (const std::vector<Ref<MenuBaseScript>>& menus : {subMenus, tabMenus}) {
        for (const Ref<MenuBaseScript> menu : menus) {
            if (menu) menu->Hide();
        }
    }
}

void MenuBaseScript::ForceShow() {
    for (const Ref<UITweenController> tween : showTweens) tween->Play();
}

void MenuBaseScript::ForceHide() {
    for (const Ref<UITweenController> tween : hideTweens) tween->Play();
}

bool MenuBaseScript::AddSubMenu(MenuType child, bool childAutoHides) {
    const Ref<MenuBaseScript> menu = Neighbour<IBottomBar>().GetMenuBase(child);
    if (!menu || Contains(subMenus, menu)) return false;
    // The first sub-menu replaces the default `Main` as the current one; later ones leave it alone
    // unless it is `None`.
    if (subMenus.empty() || currentMenu == MenuType::None) currentMenu = child;
    menu->autoHide = childAutoHides;
    menu->parentType = type;
    subMenus.push_back(menu);
    return true;
}

bool MenuBaseScript::RemoveSubMenu(MenuType child) {
    // `currentMenu` is left as it is. If it named the removed menu, `FindCurrentSubMenu` finds
    // nothing and a show stops at this menu.
    return std::erase(subMenus, Neighbour<IBottomBar>().GetMenuBase(child)) > 0;
}

bool MenuBaseScript::AddTabMenu(MenuType child, bool setAsDefaultTab) {
    const Ref<MenuBaseScript> menu = Neighbour<IBottomBar>().GetMenuBase(child);
    if (!menu || Contains(tabMenus, menu)) return false;
    // Without a default tab `currentTabMenu` may stay `None`, and the menu then shows without
    // opening any tab.
    if (setAsDefaultTab) currentTabMenu = child;
    menu->isTab = true;
    menu->parentType = type;
    tabMenus.push_back(menu);
    return true;
}

bool MenuBaseScript::RemoveTabMenu(MenuType child) {
    const Ref<MenuBaseScript> menu = Neighbour<IBottomBar>().GetMenuBase(child);
    if (!menu || std::erase(tabMenus, menu) == 0) return false;
    menu->isTab = false;
    return true;
}

Ref<MenuBaseScript> MenuBaseScript::FindCurrentSubMenu() const {
    // Only linked sub-menus count, so a `currentMenu` that was never added gives null.
    const auto isCurrent = [this](Ref<MenuBaseScript> menu) { return menu && menu->type == currentMenu; };
    const auto found = std::ranges::find_if(subMenus, isCurrent);
    return found != subMenus.end() ? *found : nullptr;
}

bool MenuBaseScript::IsActive() {
    return isShown && IsRootShown();
}

bool MenuBaseScript::IsRootShown() {
    // The call must come first, because it looks for `root` and fills it in when it is still
    // empty.
    return GetRootObject() && root->IsActiveInHierarchy();
}

bool MenuBaseScript::IsShowing() const {
    return AnyPlays(showTweens);
}

bool MenuBaseScript::CheckMenuTweenActivity() const {
    return AnyPlays(showTweens) || AnyPlays(hideTweens);
}

void MenuBaseScript::EnableRaycaster(bool isOn) {
    if (const Ref<Canvas> canvas = GetComponent<Canvas>()) canvas->SetHitTesting(isOn);
}

Ref<SceneObject> MenuBaseScript::GetRootObject() {
    const auto isRoot = [](const SceneObject& object) { return object.GetName().ends_with("_Root"); };
    for (const auto& child : GetObject().GetChildren()) {
        // The first match is kept, in this loop and for later calls, so a root that was set or
        // found earlier is not replaced.
        if (!root && isRoot(*child)) root = *child;
    }
    if (!root && isRoot(GetObject())) root = GetObject();
    return root;
}

void MenuBaseScript::TakeBackKey() {
    // `ReleaseBackKey` must name the same object and method, as that pair tells which handler to
    // withdraw.
    BackButtonManager::SetTakesBackKey({this, &MenuBaseScript::OnBackButton}, true);
}

void MenuBaseScript::ReleaseBackKey() {
    BackButtonManager::SetTakesBackKey({this, &MenuBaseScript::OnBackButton}, false);
}

void MenuBaseScript::OnBackButton() {
    onBackButtonOverride ? onBackButtonOverride() : BackToAboveLayerMenu();
}

void MenuBaseScript::SetMenuHistory(std::string name) {
    if (const auto menu = ParseEnum<MenuType>(name)) Neighbour<IBottomBar>().SetMenuHistory(*menu);
}

void MenuBaseScript::ShowSingleMenuAndHideCurrentMenu(std::string name) {
    Neighbour<IBottomBar>().ShowSingleMenu(ParseMenu(name), true, false);
}

void MenuBaseScript::ShowSingleMenuOverlapOnExistingMenu(std::string name) {
    Neighbour<IBottomBar>().ShowSingleMenu(ParseMenu(name), false, false);
    // This menu stays on screen beneath the new one, so it goes on taking touches.
    EnableRaycaster(true);
}

void MenuBaseScript::ShowSingleTabMenu(std::string name) {
    Neighbour<IBottomBar>().ShowTabMenu(ParseMenu(name));
}

void MenuBaseScript::ShowIndependentMenu(std::string name) {
    Neighbour<IBottomBar>().ShowIndependentMenu(ParseMenu(name));
}

void MenuBaseScript::OnClickButton(std::string name) {
    Neighbour<IBottomBar>().OnClickButton(ParseMenu(name));
}

void MenuBaseScript::BackToAboveLayerMenu() {
    Neighbour<IBottomBar>().BackToAboveLayerMenu();
}

void MenuBaseScript::BackToPreviousMenu() {
    Neighbour<IBottomBar>().BackToPreviousMenu();
}

void MenuButtonObject::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, type, buttonObject);
}
COMPONENT(MenuButtonObject);

bool MenuButtonObject::IsObjectActive() const {
    // A button that is active itself still counts as inactive while one of its parents is switched
    // off.
    return buttonObject && buttonObject->GetObject().IsActiveInHierarchy();
}
