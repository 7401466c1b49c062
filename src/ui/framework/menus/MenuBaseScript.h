#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "ui/framework/menus/MenuType.h"

class Button;
class UITweenController;

/// One menu in the bottom bar's tree, with its sub-menus and tabs. Showing it shows its current sub-menus down to a
/// depth, hiding it hides all below it. Components on its object hear of that through the actions "MenuInitializeFunc",
/// "MenuShowFunc" and "MenuHideFunc", if they have them.
class MenuBaseScript : public Component {
public:
    MenuType type = MenuType::None;
    MenuType parentType = MenuType::None;
    /// The sub-menu that shows together with this menu.
    MenuType currentMenu = MenuType::Main;
    MenuType currentTabMenu = MenuType::None;
    /// The depth with which the bar shows it as a top-layer menu.
    int inheritedCount = -1;
    bool forceHideBottomMenu = false;
    /// Otherwise hiding plays no tweens.
    bool autoHide = true;
    /// It is told to hide even while its root is off.
    bool alwaysPlayShowTween = false;
    /// What the back key does in place of going up one layer.
    Callback<> onBackButtonOverride;

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// A menu that is visible already plays no tweens. A negative depth only marks it as shown.
    void ShowMenuWithLayerDepth(int depth);
    void ShowMenuWithLayerDepthForceTween(int depth);
    /// Hides its sibling tabs.
    void ShowTabMenu();
    void Hide() { HideWithCallback({}); }
    /// Calls back after its hide tween if it has exactly one, else at once.
    void HideWithCallback(Callback<> callback);
    void HideChildren();
    /// These two only play the tweens.
    void ForceShow();
    void ForceHide();

    /// All four are false when the bar has no such menu, or when there is nothing to do.
    bool AddSubMenu(MenuType child, bool childAutoHides);
    bool RemoveSubMenu(MenuType child);
    bool AddTabMenu(MenuType child, bool setAsDefaultTab);
    bool RemoveTabMenu(MenuType child);

    bool IsActive();
    bool IsTabMenu() const { return isTab; }
    bool IsShowing() const;
    /// Whether a show or hide tween plays.
    bool CheckMenuTweenActivity() const;
    void EnableRaycaster(bool isOn);
    /// Unless it was set: the first child whose name ends in "_Root", or else the object itself if its name does.
    Ref<SceneObject> GetRootObject();
    void SetRootObject(Ref<SceneObject> object) { root = object; }

    // For buttons. A name that is no menu's stands for `Main`, but is kept out of the history.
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

/// Tells which menu a button of the bar opens.
class MenuButtonObject : public Component {
public:
    MenuType type = MenuType::None;
    Ref<Button> buttonObject;

    void Describe(Fields& f) override;
    bool IsObjectActive() const;
};
