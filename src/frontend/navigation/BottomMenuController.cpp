#include "frontend/navigation/BottomMenuController.h"

#include "core/events/GlobalEvent.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/util/ElementAt.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "frontend/navigation/MenuScreens.h"
#include "frontend/navigation/TabBar.h"
#include "modes/fightcards/IFightCards.h"
#include "profile/PlayerInfoScript.h"
#include "services/platform/IAgeGate.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/menus/MenuBaseScript.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(BottomMenuController);

namespace {

using enum MenuType;

constexpr std::array topLayerMenus{FightModal, Main, Roster, Store, Gacha, Alliance, More, Mailbox};
constexpr std::array chatChannelMenus{Alliance_Chat_World_InBottomMenu, Alliance_Chat_Alliance_InBottomMenu,
                                      Alliance_Chat_Private_InBottomMenu, Alliance_Chat_Room_InBottomMenu};
constexpr int storeOffersTab = 4;
constexpr int limitedTimeEventsMode = 1;
constexpr float shadeSeconds = 0.5f;
/// The dark panel goes after this long even if its screen never comes.
constexpr double longestShadeSeconds = 10;

bool IsScreenOnTop(std::string_view shortName) {
    const Ref<UIScreen> top = UIManager::Instance()->TopScreen();
    return top && top->GetTemplateShortName() == shortName;
}

bool IsGatedOff(MenuType type) {
    if (type == Alliance || type == No_Alliance) return !FeatureSwitches::Faction_Active();
    // Missions and achievements come with the live events.
    if (type == RBEEvent || type == Missions) return !FeatureSwitches::RBE_Active();
    return type == Mailbox && !FeatureSwitches::Mail_Active();
}

bool IsAgeLocked(MenuType type) {
    const IAgeGate& ages = Neighbour<IAgeGate>();
    const bool isAmongStrangers = type == Alliance || type == No_Alliance || type == Chat;
    return ages.IsMenuAgeLocked(type) || (isAmongStrangers && ages.IsSocialNetworkLocked());
}

void PopDownTo(std::string_view shortName) {
    const Ref<UIManager> screens = UIManager::Instance();
    for (int i = 0; i < screens->GetScreenCount(); ++i) {
        const Ref<UIScreen> screen = screens->GetScreen(i);
        if (screen && screen->GetTemplateShortName() == shortName) return;
        if (screen) screens->QueuePopOf(*screen);
    }
}

Routine AwaitScreen(std::string shortName) {
    const double deadline = World::GetClock().GetRealTime() + longestShadeSeconds;
    while (!IsScreenOnTop(shortName) && World::GetClock().GetRealTime() < deadline) co_await NextFrame();
    co_await Seconds(shadeSeconds);
    const Ref<UIScreen> screen = UIManager::Instance()->GetScreen(shortName);
    co_await Until([screen] { return !screen || !screen->introTween || !screen->introTween->IsPlaying(); });
}

}  // namespace

void BottomMenuController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tabBar, ActivatedMenu);
    ACTIONS(f, OnClickButton, OnClickHomeTab, OnClickAllianceMenu, OnClickRBE, OnClickStoreButton,
            OnClickCompendiumButton, OnClickInPersonNarrativeButton, DeepLinkToPVPHub);
}

void BottomMenuController::OnFirstFrame() {
    CollectMenus();
    UIManager::Instance()->onScreenPostUpdate.Connect(this, [this](UIScreen&) {
        const Ref<UIScreen> ground = UIManager::Instance()->GetNonOverlayPopupTopScreen();
        const bool isHome = ground && ground->GetTemplateShortName() == UIManager::mainMenuRootName;
        const bool isHidden = tabsHiddenBy && UIManager::Instance()->IsOpen(tabsHiddenBy->GetTemplateShortName());
        if (isHome || !isHidden) ShowBottomMenuButtons();
        GlobalEvent::Invoke("CHECK_BADGES");
    });
}

void BottomMenuController::CollectMenus() {
    menus.resize(GetEnumNames(MenuType::None).names.size());
    for (const Ref<MenuBaseScript> menu : FindAll<MenuBaseScript>()) {
        const Ref<MenuBaseScript> other = std::exchange(menus.at(static_cast<size_t>(menu->type)), menu);
        if (other) {
            Log::Warning("The menu {} is both {} and {}", GetEnumName(menu->type), menu->GetObject().GetName(),
                         other->GetObject().GetName());
        }
        if (menu->type != Home && menu->type != Main) menu->EnableRaycaster(false);
    }
    const Ref<MenuBaseScript> home = GetMenuBase(Main);
    if (!home || !home->AddSubMenu(Alliance_Chat_InBottomMenu, true)) return;
    for (const MenuType channel : chatChannelMenus) GetMenuBase(Alliance_Chat_InBottomMenu)->AddSubMenu(channel, true);
}

void BottomMenuController::OnFrame() {
    std::erase_if(activatedMenus, [](Ref<MenuBaseScript> menu) { return !menu || !menu->IsShowing(); });
    isMenuLocked = !activatedMenus.empty();
}

bool BottomMenuController::IsLocked() const {
    return isMenuLocked || InputLock::IsLocked();
}

void BottomMenuController::OnClickHomeTab() {
    const Ref<UIScreen> top = UIManager::Instance()->TopScreen();
    top ? top->Home() : BackToHomeMenu();
}

bool BottomMenuController::OnClickButtonScreenInfo(MenuType type, ScreenInfo info, std::string screenToAwait) {
    if (IsMenuChanging() || IsLocked()) return false;
    const Callback<> leave(this, [=, this] { DoChangeMenuRout(type, info, screenToAwait); });
    if (CanOpen(type) && Neighbour<IFightCards>().CheckAndShowWarning(type == Main, leave)) return false;
    leave();
    return true;
}

void BottomMenuController::DoChangeMenuRout(MenuType type, ScreenInfo info, std::string screenToAwait) {
    change.Stop();
    change = StartRoutine(DoMenuChange(type, info, std::move(screenToAwait)));
}

Routine BottomMenuController::DoMenuChange(MenuType type, ScreenInfo info, std::string screenToAwait) {
    if (!CanOpen(type)) co_return HandleOnClickLockedMenu(type);
    Hold shade;
    if (!screenToAwait.empty()) shade = Neighbour<IWaitIndicator>().ShowDarkPanelWithoutInputLock();

    if (IsChatMenuActive()) {
        co_await HideChatWindowAndWaitToFinish();
        if (ActivatedMenu == type) co_return;
    }
    // A player who is in the menu already only goes back to its screen, which stays as he left it.
    const std::string_view target = MenuScreens::GetTemplateID(type);
    const bool isInMenu = type == ActivatedMenu && !shade && UIManager::Instance()->GetScreen(target);
    if (IsScreenOnTop(target) && (isInMenu || type == Store)) co_return;

    Outcome left = Outcome::Done;
    if (const Ref<UIScreen> top = UIManager::Instance()->TopScreen();
        top && !IsScreenOnTop(UIManager::mainMenuRootName))
        co_await Answer([top](Completion done) { top->OnMenuChange(done); }, &left);
    if (left == Outcome::Failed) co_return;
    PopDownTo(isInMenu ? target : UIManager::mainMenuRootName);
    if (isInMenu) co_return;
    // A push of a screen that is still on the stack would be taken for a repeated tap, and dropped.
    co_await Until([&target] { return !UIManager::Instance()->GetScreen(target); });
    Navigate(type, info);
    if (shade) co_await AwaitScreen(screenToAwait);
}

void BottomMenuController::Navigate(MenuType type, ScreenInfo info) {
    isMenuLocked = true;
    ActivatedMenu = type;
    if (type == focusedMenu) return;
    if (const Ref<MenuBaseScript> left = GetMenuBase(focusedMenu)) left->EnableRaycaster(false);
    if (const Ref<MenuBaseScript> menu = GetMenuBase(type); menu && type != Store) return ShowInPlace(*menu);

    focusedMenu = Main;
    if (type == Store && !info.KeyExists("tab")) info.Add("tab", storeOffersTab);
    if (type == PVECircuitSelect_Missions && !info.KeyExists("mode")) info.Add("mode", limitedTimeEventsMode);
    if (type == Mailbox) info.Add("MenuType", Mailbox).Add("NoticeType", "Messages");
    UIManager::Instance()->QueuePush(MenuScreens::GetTemplateID(type), info);
}

void BottomMenuController::ShowInPlace(MenuBaseScript& menu) {
    if (!IsTopLayerMenu(menu.type)) return menu.ShowMenuWithLayerDepth(0);
    for (const MenuType type : topLayerMenus) type == menu.type ? menu.HideChildren() : HideMenu(type);
    menu.ShowMenuWithLayerDepth(std::max(menu.inheritedCount, 0));
}

void BottomMenuController::MenuForceOpen(MenuType type) {
    const Ref<MenuBaseScript> menu = GetMenuBase(type);
    if (!menu) return;
    if (!IsTopLayerMenu(type)) return menu->ShowMenuWithLayerDepthForceTween(0);
    for (const MenuType other : topLayerMenus) HideMenu(other);
    menu->ShowMenuWithLayerDepthForceTween(std::max(menu->inheritedCount, 0));
}

Ref<MenuBaseScript> BottomMenuController::GetMenuBase(MenuType type) {
    return ElementAt(menus, type);
}

bool BottomMenuController::IsTopLayerMenu(MenuType type) {
    return std::ranges::count(topLayerMenus, type) > 0;
}

bool BottomMenuController::IsMenuReady(MenuType type) {
    const Ref<MenuBaseScript> menu = GetMenuBase(type);
    return !menu || !menu->IsShowing();
}

bool BottomMenuController::IsAnimationActiveForCurrentFocusedMenu() const {
    const Ref<MenuBaseScript> menu = ElementAt(menus, focusedMenu);
    return menu && menu->CheckMenuTweenActivity();
}

void BottomMenuController::AddMenuToActiveMenuList(MenuBaseScript& menu) {
    if (std::ranges::count(activatedMenus, Ref(menu)) == 0) activatedMenus.push_back(menu);
}

bool BottomMenuController::AreTabsShown() const {
    return tabBar->IsShown();
}

void BottomMenuController::ShowBottomMenuButtons() {
    if (!isExpandLocked) tabBar->SetShown(true);
}

void BottomMenuController::HideMenuIfShowing() {
    tabsHiddenBy = UIManager::Instance()->GetNonOverlayPopupTopScreen();
    tabBar->SetShown(false);
}

bool BottomMenuController::IsMenuUnlocked(MenuType type) {
    const int rank = PlayerInfoScript::Instance() ? GRPlayerData::Current().GetPlayerRank() : 0;
    return !IsGatedOff(type) && !IsAgeLocked(type) && MenuScreens::IsUnlockedAt(type, rank);
}

bool BottomMenuController::IsBuilt(MenuType type) {
    return type == Main || GetMenuBase(type) || !MenuScreens::GetTemplateID(type).empty();
}

bool BottomMenuController::CanOpen(MenuType type) {
    return IsBuilt(type) && IsMenuUnlocked(type);
}

// No rank is promised for what no rank would open.
void BottomMenuController::HandleOnClickLockedMenu(MenuType type) {
    if (!IsBuilt(type) || IsGatedOff(type)) return Screens::SayComingSoon();
    if (IsAgeLocked(type)) return Screens::Refuse("!!AGE_LOCKED");
    const std::optional<int> rank = MenuScreens::GetUnlockRank(type);
    Screens::Refuse(rank ? FillText("!!UNLOCK_AT", {*rank}) : "!!LOCKED");
}

void BottomMenuController::HandleOnClickLockedMenu(std::string_view text, float yOffset, float seconds) {
    Screens::Refuse(text, yOffset, seconds);
}
