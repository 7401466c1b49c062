#pragma once

#include <deque>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/MenuType.h"
#include "ui/framework/screens/ScreenInfo.h"

class TabBar;
class UIScreen;

/// Answers every request to go to a menu of the front end, whether it comes from a tab, a link or a screen. A menu
/// with a `MenuBaseScript` in the scene is shown in place; any other is reached by pushing its screen (`MenuScreens`).
/// What is seen of it is the `TabBar`. See docs/home.md.
class BottomMenuController : public Singleton<BottomMenuController>, public IBottomBar {
public:
    enum class ChatTab { Global, Alliance };
    /// A path leads from the outermost menu that was showing down to the one that was shown.
    using MenuPath = std::vector<MenuType>;
    static constexpr size_t MENU_HISTORY_RECORD_MAX = 20;

    /// The menu that was asked for last.
    MenuType ActivatedMenu = MenuType::Main;
    /// While this is set, the tabs cannot be brought back.
    bool isExpandLocked = false;
    /// Raised when menus may have been locked or unlocked.
    Event<> unlocksChanged;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;

    // BottomMenuController.cpp: changing the menu.
    void OnClickButton(MenuType type) override { OnClickButtonScreenInfo(type, {}); }
    /// Returns whether the change has begun. With `screenToAwait`, a dark panel covers it until that screen stands.
    bool OnClickButtonScreenInfo(MenuType type, ScreenInfo info, std::string screenToAwait = {});
    /// Begins the change without asking whether it may.
    void DoChangeMenuRout(MenuType type, ScreenInfo info, std::string screenToAwait = {});
    void BackToHomeMenu() { OnClickButton(MenuType::Main); }
    /// It goes through the top screen's `Home`, which may ask first.
    void OnClickHomeTab();
    bool IsMenuChanging() const { return change.IsActive(); }
    /// No menu opens while another one plays its show tweens, and no two open in one frame.
    bool IsMenuLocked() const { return isMenuLocked; }

    Ref<MenuBaseScript> GetMenuBase(MenuType type) override;
    static bool IsTopLayerMenu(MenuType type);
    bool IsMenuReady(MenuType type);
    bool IsAnimationActiveForCurrentFocusedMenu() const override;
    void AddMenuToActiveMenuList(MenuBaseScript& menu) override;
    void RevertCurrentFocusedToMain() { focusedMenu = MenuType::Main; }

    bool IsExpandLocked() const override { return isExpandLocked; }
    bool AreTabsShown() const override;
    void ShowBottomMenuButtons() override;
    /// They come back when the screen that is on top now has left.
    void HideMenuIfShowing() override;

    /// Returns whether the player's rank and age and the feature gates allow the menu.
    static bool IsMenuUnlocked(MenuType type);
    /// Returns whether it is unlocked, and this build has something to show for it.
    bool CanOpen(MenuType type);
    void RefreshMenuUnlockStatus() override { unlocksChanged.Raise(); }
    void HandleOnClickLockedMenu(MenuType type) override;
    void HandleOnClickLockedMenu(std::string_view text, float yOffset, float seconds) override;

    // BottomMenuController.History.cpp: the lighter ways to open a menu, and the ways back.
    /// Returns the top overlap menu, or else the focused one.
    MenuType GetCurrentMenu() const override { return overlapMenus.empty() ? focusedMenu : overlapMenus.back(); }
    /// The newest path comes first.
    const std::deque<MenuPath>& GetMenuHistory() const { return history; }
    void SetMenuHistory(MenuType type) override;
    void ShowSingleMenu(MenuType type, bool hideCurrentMenu, bool ignoreInputLock) override;
    void ShowTabMenu(MenuType type) override;
    /// Opens an overlap menu, which lies over everything and is the first that the ways back close.
    void ShowIndependentMenu(MenuType type) override;
    /// Opens a menu whatever the locks say, for the tutorial.
    void MenuForceOpen(MenuType type);
    void HideMenu(MenuType type) override;
    void BackToAboveLayerMenu() override;
    void BackToPreviousMenu() override;

    // BottomMenuController.Buttons.cpp: the buttons that do more than change the menu.
    void OnClickPlayButton() override;
    /// Opens the popup before the player's next level; with `endOfContent`, before that of the tournament.
    static void ProcessPreBattleOpen(bool endOfContent, bool isTryingAgain);
    /// Offers a heart, or more hearts to a player who has some, and goes on to the next level once they are bought.
    static void ProcessHeartUpsell();
    void OnClickAllianceMenu();
    void OnClickRBE();
    void OnClickStoreButton();
    void OnClickCompendiumButton();
    void OnClickInPersonNarrativeButton();
    void DeepLinkToPVPHub();
    void OnClickChat();
    void ShowChatMenu(bool hideBottomOnClose, ChatTab tab);
    bool IsChatMenuActive() const;
    Routine HideChatWindowAndWaitToFinish();

private:
    void CollectMenus();
    bool IsLocked() const;
    bool IsBuilt(MenuType type);
    Routine DoMenuChange(MenuType type, ScreenInfo info, std::string screenToAwait);
    void Navigate(MenuType type, ScreenInfo info);
    void ShowInPlace(MenuBaseScript& menu);

    bool Activate(MenuType type);
    bool CloseOverlapMenu();

    Ref<TabBar> tabBar;
    Ref<UIScreen> tabsHiddenBy;

    /// By `MenuType`. Those without a menu object are empty.
    std::vector<Ref<MenuBaseScript>> menus;
    MenuType focusedMenu = MenuType::Main;
    bool isMenuLocked = false;
    /// These menus are playing their show tweens.
    std::vector<Ref<MenuBaseScript>> activatedMenus;
    RoutineHandle change;

    std::deque<MenuPath> history{{MenuType::Main}};
    /// Counts the recorded paths that were not empty.
    int historyId = 0;
    std::vector<MenuType> overlapMenus;
};
