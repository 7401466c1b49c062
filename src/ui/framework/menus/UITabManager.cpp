/*
 * Keeps track of the chosen tab in a row and, depending on the switching method, either swaps tab
 * screens or raises show and hide events. With screens, clicks pass the checks of `OpenTab` or
 * `CloseTab` and end in `SetOpenTab`, which updates the state, lets the old screen play its outro
 * and has `BuildTabScreen` make the new one. With events, a click goes through `SwitchTabButtons`
 * to `Select`, which also tells the listeners. `selectedIndex` is the highlighted button and
 * `openIndex` the open tab; `SwitchTabButtons` can part them when screens are loaded.
 */
#include "ui/framework/menus/UITabManager.h"

#include "core/text/QelLocalization.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

using Look = GenericTabButtonScript::Look;

constexpr float lockedNoticeRise = 50;
constexpr float lockedNoticeSeconds = 0.5f;

void ShowLockedNotice() {
    const std::string text = QelLocalization::Get("!!ROSTER_SEC_COMING_SOON");
    Neighbour<IBottomBar>().HandleOnClickLockedMenu(text, lockedNoticeRise, lockedNoticeSeconds);
}

}  // namespace

void UITabManager::TabConfig::Describe(Fields& f) {
    FIELDS(f, isOn, isEnables, tabLocString, icon, tabInstanceName, tabScreenTemplateName, genericTabButtonScript,
           setActiveTween, resetTween, perTabColorBG, perTabColorGlow, showEvent, hideEvent);
}

void UITabManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tabSwitchingMethod, tabs, dynamicallyGenerateTabButtons, tabTemplateName, tabLayoutGroup, tabScreenParent,
           stackPositionOffset, allowNoTabOn, overlapTapSwitchTween, dontFireEventsOnLoad, ignoreTabClick);
    FIELDS(f, isColorized, perTabColors, bgColor, glowColor);
    ACTIONS(f, OnClickTabAt);
}
COMPONENT(UITabManager);

void UITabManager::OnFirstFrame() {
    for (int index = 0; index < GetTabCount(); ++index) {
        if (dynamicallyGenerateTabButtons) GenerateButton(tabs[index]);
        ConnectButton(index);
    }
    // Taken out of the member before the loop, since `SetStackCount` writes a badge back there for
    // a tab that still has no button.
    for (const auto& [index, badge] : std::exchange(initialBadges, {}))
        SetStackCount(index, badge.count, badge.showBang);
    isTabReady = !dynamicallyGenerateTabButtons;
    if (dynamicallyGenerateTabButtons) World::StartRoutine(AnnounceButtons());

    // With no tab marked, this is the number of tabs, which `HasTab` refuses. Of several marked
    // tabs, the first stays on.
    const int marked = static_cast<int>(std::ranges::find(tabs, true, &TabConfig::isOn) - tabs.begin());
    SetDefaultOnTab(marked);
    // A tab that was opened before the first frame is left alone. Otherwise the marked tab opens,
    // or tab 0 if the bar must have one, and the provider is not asked.
    if (hasOpenedATab || tabs.empty()) return;
    if (HasTab(marked)) return SetOpenTab(marked);
    if (!allowNoTabOn) SetOpenTab(0);
}

void UITabManager::GenerateButton(TabConfig& tab) const {
    const Ref<GenericTabButtonScript> button =
        Instantiate(UITemplates::RequireTemplateComponent<GenericTabButtonScript>(tabTemplateName), tabLayoutGroup);
    tab.genericTabButtonScript = button;
    if (!tab.tabInstanceName.empty()) button->GetObject().SetName(tab.tabInstanceName);
    button->SetButtonName(tab.tabLocString);
    button->SetIcon(tab.icon);
    if (!isColorized) return;
    button->Colorize(perTabColors ? tab.perTabColorBG : bgColor, perTabColors ? tab.perTabColorGlow : glowColor);
}

void UITabManager::ConnectButton(int index) {
    const Ref<GenericTabButtonScript> button = tabs[index].genericTabButtonScript;
    if (!button) return;
    button->AddClickListener(*this, index);
    button->SetLocked(!tabs[index].isEnables);
    button->UpdateStackPositionOffset(stackPositionOffset);
    button->ShowLook(index == selectedIndex ? Look::Selected : Look::Reset);
}

Routine UITabManager::AnnounceButtons() {
    co_await EndOfFrame();
    isTabReady = true;
    onDynamicTabsGenerated.Raise();
}

void UITabManager::SetDefaultOnTab(int index) {
    if (!HasTab(index)) return;
    for (TabConfig& tab : tabs) tab.isOn = &tab == &tabs[index];
}

void UITabManager::OnClickTab(int index, bool suppressEvent) {
    if (!HasTab(index) || ignoreTabClick) return;
    if (!tabs[index].isEnables) return ShowLockedNotice();
    if (!LoadsScreens()) return SwitchTabButtons(index, suppressEvent);
    // Compared by template name, so a click on a second tab with the same template also counts as
    // one on the open tab.
    const bool isOpen = HasTab(openIndex) && tabs[index].tabScreenTemplateName == GetActiveTabTemplateName();
    isOpen ? CloseTab() : OpenTab(index);
}

// `forceOpen` skips the provider's veto, but neither the wait for running tweens nor the test for
// the tab that is already open.
void UITabManager::OpenTab(int index, std::optional<ScreenInfo> overrideInfo, bool forceOpen) {
    if (!HasTab(index) || IsAnimating()) return;
    if (!forceOpen && !GetProvider().CanTabBeOpened(tabs[index].tabScreenTemplateName)) return;
    if (index == openIndex) return;
    nextScreenInfo = std::move(overrideInfo);
    SetOpenTab(index);
}

void UITabManager::OpenTab(std::string_view templateName, std::optional<ScreenInfo> overrideInfo, bool forceOpen) {
    const auto named = std::ranges::find(tabs, templateName, &TabConfig::tabScreenTemplateName);
    OpenTab(static_cast<int>(named - tabs.begin()), std::move(overrideInfo), forceOpen);
}

void UITabManager::CloseTab(bool forceClose) {
    if (!allowNoTabOn || IsAnimating() || openIndex == noTab) return;
    if (forceClose || GetProvider().CanTabBeClosed(GetActiveTabTemplateName())) SetOpenTab(noTab);
}

void UITabManager::SetOpenTab(int index) {
    const bool isFirst = !std::exchange(hasOpenedATab, true);
    if (!LoadsScreens()) return Select(index, isFirst && dontFireEventsOnLoad);

    // Read before `openIndex` moves: going from tab 0 to tab 2, this is tab 0's name. By the time
    // the provider and the listeners hear of the change, tab 2 is the open one and `activeScreen`
    // is null.
    previousTemplateName = GetActiveTabTemplateName();
    closingScreen = std::exchange(activeScreen, nullptr);
    openIndex = index;
    Select(index, true);
    GetProvider().OnTabChangeStart();
    onTabChangeStart.Raise();

    // Here the new screen is built only when the old one's outro has finished; with the overlap,
    // it is built without waiting.
    if (closingScreen && !overlapTapSwitchTween) return closingScreen->Outro({this, &UITabManager::BuildTabScreen});
    if (closingScreen) closingScreen->Outro({});
    BuildTabScreen();
}

void UITabManager::BuildTabScreen() {
    // With `noTab` nothing is built, but the change is still announced below.
    if (HasTab(openIndex) && !activeScreen) {
        const std::string name = GetActiveTabTemplateName();
        // An override serves one screen; it is taken out so that the next tab asks the provider
        // again.
        const std::optional<ScreenInfo> info = std::exchange(nextScreenInfo, {});
        const Ref<UITabScreen> screen = activeScreen =
            Instantiate(UITemplates::RequireTemplateComponent<UITabScreen>(name), tabScreenParent);
        if (screen->GetTransform().GetLocalScale() == Vec3(0)) screen->GetTransform().SetLocalScale(Vec3(1));
        screen->Setup();
        screen->Populate(info ? *info : GetProvider().GetScreenInfo(name));
        if (screen) screen->Intro();
    }
    if (dontFireEventsOnLoad) return;
    GetProvider().OnTabChanged();
    onTabChanged.Raise();
}

void UITabManager::SwitchTabButtons(int index, bool suppressEvent, bool forceSwitch) {
    // Forgets the choice, so that tab 2, chosen again while selected, raises its show event anew,
    // without a hide event before it.
    if (forceSwitch) selectedIndex = noTab;
    if (index != selectedIndex) return Select(index, suppressEvent);
    if (allowNoTabOn && !LoadsScreens()) Select(noTab, suppressEvent);
}

// The old tab is told first, so that two tabs can share content.
void UITabManager::Select(int index, bool suppressEvent) {
    const int former = std::exchange(selectedIndex, HasTab(index) ? index : noTab);
    // Going from tab 0 to tab 2 of three, tab 0 gets `Deselected`, tab 1 `Reset` and tab 2
    // `Selected`.
    for (int each = 0; each < GetTabCount(); ++each) {
        ShowLook(each, each == index ? Look::Selected : each == former ? Look::Deselected : Look::Reset);
    }
    // Where screens are loaded, `openIndex` belongs to `SetOpenTab` and the tabs' own events are
    // not raised.
    if (LoadsScreens()) return;
    openIndex = selectedIndex;
    if (suppressEvent) return;
    if (HasTab(former)) {
        tabs[former].hideEvent.Invoke(GetObject());
        onTabHidden.Raise(former);
    }
    if (HasTab(index)) {
        tabs[index].showEvent.Invoke(GetObject());
        onTabShown.Raise(index);
    }
}

void UITabManager::ShowLook(int index, Look look) {
    const TabConfig& tab = tabs[index];
    // A button has priority over the tweens; without one, `Deselected` and `Reset` both play
    // `resetTween`.
    if (tab.genericTabButtonScript) return tab.genericTabButtonScript->ShowLook(look);
    if (const auto tween = look == Look::Selected ? tab.setActiveTween : tab.resetTween) tween->Play();
}

bool UITabManager::IsAnimating() const {
    return (closingScreen && closingScreen->AnyTweenPlaying()) || (activeScreen && activeScreen->AnyTweenPlaying());
}

// Without a provider, or with an object of another type, the defaults stand in, so callers need no
// null test.
IUITabController& UITabManager::GetProvider() const {
    static IUITabController allowsEverything;
    auto* provider = dynamic_cast<IUITabController*>(dataProvider.Get());
    return provider ? *provider : allowsEverything;
}

std::string UITabManager::GetActiveTabTemplateName() const {
    return HasTab(openIndex) ? tabs[openIndex].tabScreenTemplateName : "";
}

// Asks the provider anew; an override given to `OpenTab` is not used again.
void UITabManager::RefreshActiveTab() {
    if (activeScreen) activeScreen->Populate(GetProvider().GetScreenInfo(GetActiveTabTemplateName()));
}

void UITabManager::OnFocus() {
    if (activeScreen) activeScreen->OnFocus();
}

void UITabManager::OnLostFocus() {
    if (activeScreen) activeScreen->OnLostFocus();
}

void UITabManager::SetStackCount(int tabIndex, int count, bool showBang) {
    if (!HasTab(tabIndex)) return;
    if (const auto button = tabs[tabIndex].genericTabButtonScript) return button->UpdateStackCount(count, showBang);
    // Kept until the first frame; a later call for the same tab replaces it.
    initialBadges[tabIndex] = {count, showBang};
}

void UITabManager::ChangeButtonText(int tabIndex, std::string text, std::optional<std::string> prepend,
                                    std::optional<std::string> append) {
    const Ref<GenericTabButtonScript> button = HasTab(tabIndex) ? tabs[tabIndex].genericTabButtonScript : nullptr;
    // Unlike a badge, a text for a tab without a button is not kept.
    if (button) button->ChangeButtonText(std::move(text), std::move(prepend), std::move(append));
}
