/*
 * Keeps the row of tabs in step with the front end: which tab is marked, what some of them count,
 * and whether the alliance tab is there. The mark is worked out from the stack of screens in
 * `OnLateFrame`, not from clicks, so it also follows links and ways back. Counts are asked for by
 * a routine that runs beside this, and the gates are applied again at each `unlocksChanged`.
 */
#include "frontend/navigation/TabBar.h"

#include "core/gates/FeatureSwitches.h"
#include "engine/templates/Fields.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuButton.h"
#include "frontend/navigation/MenuScreens.h"
#include "profile/PlayerInfoScript.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "services/platform/IAgeGate.h"
#include "social/feud/IFeud.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(TabBar);

namespace {

constexpr int secondsBetweenLootCounts = 60;

}  // namespace

void TabBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tabs, ShowTween, HideTween, chosen);
}

void TabBar::OnFirstFrame() {
    BottomMenuController::Instance()->unlocksChanged.Connect(this, &TabBar::ApplyFactionGates);
    ApplyFactionGates();
    if (const Ref<NewSkinsStackManager> skins = NewSkinsStackManager::Instance())
        skins->newSkinCountChanged.Connect(FindTab(MenuType::Roster).Get(), &MenuButton::SetCount);
    if (FeatureSwitches::FactionWars_r14_Active()) Neighbour<IFeud>().CheckAndDisplayFactionFeudStartNotification();
}

void TabBar::OnEnable() {
    StartRoutine(KeepCounts());
}

Routine TabBar::KeepCounts() {
    for (int second = 0;; ++second) {
        // Looked up on each pass, since the manager or the player's data may become ready only
        // later.
        if (const Ref<StackCountManager> badges = StackCountManager::Instance();
            badges && PlayerInfoScript::IsReady()) {
            badges->UpdateStackBubble(StackCountType::Stack_AllianceHelp);
            // Second 0 counts as well, so loot is asked for at once and then at 60, 120 and so on.
            if (second % secondsBetweenLootCounts == 0) badges->UpdateStackBubble(StackCountType::Stack_Loot);
        }
        co_await Seconds(1);
    }
}

void TabBar::ApplyFactionGates() {
    const bool hidesWhileLocked = FeatureSwitches::SimlifiedMainmenuButtons_Active();
    // Any one of these hides the tab. A tab that is merely locked goes only under the simplified
    // layout; otherwise it stays and `MenuButton` shows the lock.
    const bool isHidden = !FeatureSwitches::Faction_Active() || Neighbour<IAgeGate>().IsSocialNetworkLocked() ||
                          (hidesWhileLocked && !BottomMenuController::IsMenuUnlocked(MenuType::Alliance));
    FindTab(MenuType::Alliance)->GetObject().SetActive(!isHidden);
}

void TabBar::OnLateFrame() {
    const bool isChanging =
        !UIManager::Instance()->IsScreenTransitionIdle() || BottomMenuController::Instance()->IsMenuChanging();
    // The stack may be in between two menus during a change, so the old mark stays until it
    // settles. With nothing chosen yet there is no mark to keep, and the choice is made at once.
    if (isChanging && chosen != MenuType::None) return;
    const MenuType current = FindCurrentMenu();
    if (std::exchange(chosen, current) == current) return;
    for (const Ref<MenuButton> tab : tabs) tab->SetChosen(tab->type == current);
}

/// The lowest screen that has a tab decides, however the player got there.
MenuType TabBar::FindCurrentMenu() const {
    const Ref<UIManager> screens = UIManager::Instance();
    // Index 0 is the top screen, so counting down from the last index starts at the bottom.
    for (int i = screens->GetScreenCount() - 1; i >= 0; --i) {
        const Ref<UIScreen> screen = screens->GetScreen(i);
        const MenuType menu = screen ? MenuScreens::FindMenuOf(screen->GetTemplateShortName()) : MenuType::None;
        // This menu has no mark of its own and shares the alliance tab.
        if (menu == MenuType::No_Alliance) return MenuType::Alliance;
        if (FindTab(menu)) return menu;
    }
    return MenuType::Main;
}

void TabBar::SetShown(bool show) {
    // A call that changes nothing plays no tween, so callers may repeat it freely.
    if (std::exchange(isShown, show) != show) (show ? ShowTween : HideTween)->Play();
}

Ref<MenuButton> TabBar::FindTab(MenuType type) const {
    // The result is null when no tab has this type. The alliance tab is used without a check, so
    // `tabs` must contain it.
    const auto found = std::ranges::find_if(tabs, [type](Ref<MenuButton> tab) { return tab->type == type; });
    return found == tabs.end() ? nullptr : *found;
}

void TabBar::DisplayFactionFeudNotification(bool show) {
    FindTab(MenuType::Alliance)->DrawAttention(show);
}
