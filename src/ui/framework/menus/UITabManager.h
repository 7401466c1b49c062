#pragma once

#include "engine/base/Event.h"
#include "engine/templates/Calls.h"
#include "ui/framework/menus/GenericTabButtonScript.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/screens/ScreenInfo.h"
#include "ui/framework/screens/UIManager.h"

/// The screen that owns a tab bar. Tabs are named by the short names of their templates.
class IUITabController {
public:
    virtual ScreenInfo GetScreenInfo(std::string_view /*tabScreenTemplateName*/) { return {}; }
    virtual bool CanTabBeOpened(std::string_view /*tabScreenTemplateName*/) { return true; }
    virtual bool CanTabBeClosed(std::string_view /*tabScreenTemplateName*/) { return true; }
    /// The new tab counts as open, and its screen is still to come.
    virtual void OnTabChangeStart() {}
    virtual void OnTabChanged() {}
};

/// A row of tab buttons: `{"use": "ui/tab-bar", "tabs": [...]}`. It either shows one `UITabScreen` at a time, or
/// leaves the content to its screen and only tells which tab is shown and which is hidden.
class UITabManager : public Component {
public:
    enum class TabSwitchingMethod { loadTabScreenTemplate, persistentEvent };
    static constexpr int noTab = -1;

    struct TabConfig {
        /// Open at the start.
        bool isOn = false;
        /// Otherwise a click only brings the locked notice.
        bool isEnables = true;
        std::string tabLocString;
        SpritePtr icon;
        /// Names the generated button's object.
        std::string tabInstanceName;
        std::string tabScreenTemplateName;
        /// Placed in the template, or generated.
        Ref<GenericTabButtonScript> genericTabButtonScript;
        /// For a tab without such a button.
        Ref<UITweenController> setActiveTween;
        Ref<UITweenController> resetTween;
        Color perTabColorBG;
        Color perTabColorGlow;
        /// Called in `persistentEvent` mode.
        ActionCall showEvent;
        ActionCall hideEvent;

        void Describe(Fields& f);
    };

    bool ignoreTabClick = false;

    Event<> onDynamicTabsGenerated;
    /// Both follow the data provider's operations of the same names.
    Event<> onTabChangeStart;
    Event<> onTabChanged;
    /// With the index, when a tab's `showEvent` or `hideEvent` is due.
    Event<int> onTabShown;
    Event<int> onTabHidden;

    /// The open tab screen of the open screen `S`, if it is a `T`.
    template <class S, class T>
    static Ref<T> GetActiveTab() {
        const Ref<S> screen = UIManager::Instance()->TryGetScreen<S>();
        const Ref<UITabManager> bar = screen ? screen->template GetComponentInChildren<UITabManager>() : nullptr;
        return bar ? bar->GetActiveTabScreen().As<T>() : nullptr;
    }
    template <class T>
    static void CloseParentScreen() {
        if (const Ref<T> top = UIManager::Instance()->TopScreen().As<T>()) top->CloseScreen();
    }

    void Describe(Fields& f) override;
    void OnFirstFrame() override;

    /// An object that is an `IUITabController`. Set it before the bar's first frame.
    void SetDataProvider(Ref<Object> provider) { dataProvider = provider; }
    const std::vector<TabConfig>& GetTabs() const { return tabs; }
    /// Both are for the time before the first frame.
    void SetTabs(std::vector<TabConfig> value) { tabs = std::move(value); }
    void SetDefaultOnTab(int index);
    int GetTabCount() const { return static_cast<int>(tabs.size()); }
    /// The buttons exist and are laid out.
    bool IsTabReady() const { return isTabReady; }

    void OnClickTab(int index, bool suppressEvent = false);
    /// Opening and closing are ignored while a tab screen plays its intro or outro.
    void OpenTab(int index, std::optional<ScreenInfo> overrideInfo = {}, bool forceOpen = false);
    void OpenTab(std::string_view templateName, std::optional<ScreenInfo> overrideInfo = {}, bool forceOpen = false);
    void CloseTab(bool forceClose = false);
    void ForceCloseTab() { CloseTab(true); }
    /// Chooses a button. A bar with tab screens does so by itself.
    void SwitchTabButtons(int index, bool suppressEvent = false, bool forceSwitch = false);

    /// Of the chosen button, or `noTab`.
    int GetTabIndex() const { return selectedIndex; }
    Ref<UITabScreen> GetActiveTabScreen() const { return activeScreen; }
    /// Empty while no tab is open.
    std::string GetActiveTabTemplateName() const;
    const std::string& GetPreviousTabTemplateName() const { return previousTemplateName; }
    void RefreshActiveTab();
    void OnFocus();
    void OnLostFocus();

    /// With `showBang`, a count above 0 shows as "!".
    void SetStackCount(int tabIndex, int count, bool showBang = false);
    void ChangeButtonText(int tabIndex, std::string text, std::optional<std::string> prepend = {},
                          std::optional<std::string> append = {});

private:
    struct Badge {
        int count;
        bool showBang;
    };

    bool HasTab(int index) const { return index >= 0 && index < GetTabCount(); }
    bool LoadsScreens() const { return tabSwitchingMethod == TabSwitchingMethod::loadTabScreenTemplate; }
    bool IsAnimating() const;
    IUITabController& GetProvider() const;
    void OnClickTabAt(int index) { OnClickTab(index); }

    void GenerateButton(TabConfig& tab) const;
    void ConnectButton(int index);
    Routine AnnounceButtons();
    void ShowLook(int index, GenericTabButtonScript::Look look);
    void Select(int index, bool suppressEvent);
    void SetOpenTab(int index);
    void BuildTabScreen();

    TabSwitchingMethod tabSwitchingMethod = TabSwitchingMethod::loadTabScreenTemplate;
    std::vector<TabConfig> tabs;
    bool dynamicallyGenerateTabButtons = false;
    std::string tabTemplateName = "frontEnd_generic_tab_button";
    /// The parent of generated buttons.
    Ref<SceneObject> tabLayoutGroup;
    Ref<SceneObject> tabScreenParent;
    Vec2 stackPositionOffset{0};
    /// A click on the open tab closes it.
    bool allowNoTabOn = false;
    /// The new tab screen does not wait for the old one's outro.
    bool overlapTapSwitchTween = false;
    /// Silences the first choice, and every `OnTabChanged`.
    bool dontFireEventsOnLoad = false;
    bool isColorized = false;
    bool perTabColors = false;
    Color bgColor;
    Color glowColor;

    Ref<Object> dataProvider;
    bool isTabReady = false;
    bool hasOpenedATab = false;
    int openIndex = noTab;
    int selectedIndex = noTab;
    Ref<UITabScreen> activeScreen;
    Ref<UITabScreen> closingScreen;
    std::string previousTemplateName;
    std::optional<ScreenInfo> nextScreenInfo;
    /// Those that were set before their buttons existed.
    std::map<int, Badge> initialBadges;
};
ENUM_NAMES(UITabManager::TabSwitchingMethod, loadTabScreenTemplate, persistentEvent);
