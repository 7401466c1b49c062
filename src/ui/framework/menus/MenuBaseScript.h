#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "ui/framework/menus/MenuType.h"

class Button;
class UITweenController;

/// This is one menu in the bottom bar's tree, with its sub-menus and tabs. Showing it shows its current sub-menus down
/// to a depth, and hiding it hides all menus below it. Components on its object hear of that through the actions
/// "MenuInitializeFunc", "MenuShowFunc" and "MenuHideFunc", if they have them.
///
/// Only the bottom bar shows and hides menus. New code asks the bar (`IBottomBar::OnClickButton`), and a new page of
/// the game is a `UIScreen`, not a menu.
class MenuBaseScript : public Component {
public:
    MenuType type = MenuType::None;
    MenuType parentType = MenuType::None;
    /// This sub-menu is shown together with the menu.
    MenuType currentMenu = MenuType::Main;
    MenuType currentTabMenu = MenuType::None;
    /// The bar shows a top-layer menu with its sub-menus down to this depth.
    int inheritedCount = -1;
    bool forceHideBottomMenu = false;
    /// When this is off, hiding the menu plays no tweens.
    bool autoHide = true;
    /// The menu runs through hiding even while its root is deactivated.
    bool alwaysPlayShowTween = false;
    /// When this is set, the back key calls it instead of going up one layer.
    Callback<> onBackButtonOverride;

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// A menu that is visible already plays no tweens. A negative depth only marks it as shown.
    void ShowMenuWithLayerDepth(int depth);
    void ShowMenuWithLayerDepthForceTween(int depth);
    /// Shows this tab and hides the other tabs of its parent.
    void ShowTabMenu();
    void Hide() { HideWithCallback({}); }
    /// Calls back after the hide tween if the menu has exactly one, and otherwise at once.
    void HideWithCallback(Callback<> callback);
    void HideChildren();
    /// These two only play the tweens.
    void ForceShow();
    void ForceHide();

    /// All four return false when the bar has no such menu, or when there is nothing to do.
    bool AddSubMenu(MenuType child, bool childAutoHides);
    bool RemoveSubMenu(MenuType child);
    bool AddTabMenu(MenuType child, bool setAsDefaultTab);
    bool RemoveTabMenu(MenuType child);

    bool IsActive();
    bool IsTabMenu() const { return isTab; }
    bool IsShowing() const;
    /// Returns whether a show or hide tween is playing.
    bool CheckMenuTweenActivity() const;
    void EnableRaycaster(bool isOn);
    /// Unless it was set, the root is the first child whose name ends in "_Root", or the object itself if its name
    /// does.
    Ref<SceneObject> GetRootObject();
    void SetRootObject(Ref<SceneObject> object) { root = object; }

    // Buttons in templates call these. An unknown name stands for `Main`, but is kept out of the history.
    void SetMenuHistory(std::string name);
    void ShowSingleMenuAndHideCurrentMenu(std::string name);
    void ShowSingleMenuOverlapOnExistingMenu(std::string name);
    void ShowSingleTabMenu(std::string name);
    void ShowIndependentMenu(std::string name);
    void OnClickButton(std::string name);
    void BackToAboveLayerMenu();
    void BackToPreviousMenu();

private:
    bool IsRootShown();
    void MarkShown();
    Ref<MenuBaseScript> FindCurrentSubMenu() const;
    void BecomeLeaf(MenuType recorded) const;
    void TakeBackKey();
    void ReleaseBackKey();
    void OnBackButton();

    Ref<SceneObject> root;
    std::vector<Ref<UITweenController>> showTweens;
    std::vector<Ref<UITweenController>> hideTweens;

    std::vector<Ref<MenuBaseScript>> subMenus;
    std::vector<Ref<MenuBaseScript>> tabMenus;
    bool isTab = false;
    bool isShown = false;
    bool isInitialized = false;
};

/// This component tells which menu a button of the bar opens.
class MenuButtonObject : public Component {
public:
    MenuType type = MenuType::None;
    Ref<Button> buttonObject;

    void Describe(Fields& f) override;
    bool IsObjectActive() const;
};
