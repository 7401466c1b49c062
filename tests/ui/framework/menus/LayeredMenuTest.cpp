/*
 * Checks how layered menus show, hide and nest, using real menu scripts on a fake bottom bar that
 * finds them by type and records what they tell it. The fixture builds five menus, each with an
 * inactive root object and its own show and hide tweens. Tests link menus as submenus or tabs,
 * show or hide one, and then compare the active roots, the recorded history or the count of Back
 * presses after the tweens have had time to end.
 */
#include "engine/templates/Fields.h"
#include "support/PlayTest.h"
#include "support/ScreenTemplate.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/MenuBaseScript.h"
#include "ui/framework/menus/StackBaseController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

using testing::ElementsAre;
using testing::IsEmpty;
using enum MenuType;

namespace {

// The empty subclass only gives the screen template a class to name; the behaviour under test
// comes from the base.
struct MenuHost : StackBaseController {};
SCREEN("test_menu_host", MenuHost);

struct FakeBar : Component, IBottomBar {
    std::map<MenuType, Ref<MenuBaseScript>> menus;
    std::vector<MenuType> history;
    int backs = 0;

    // The lookup tests for the key first because operator[] would insert an empty entry, which
    // GetVisible() would later dereference.
    Ref<MenuBaseScript> GetMenuBase(MenuType type) override { return menus.contains(type) ? menus[type] : nullptr; }
    void SetMenuHistory(MenuType type) override { history.push_back(type); }
    void BackToAboveLayerMenu() override { ++backs; }
    // Unlike GetMenuBase(), this and HideMenu() need the type to be registered already.
    void ShowSingleMenu(MenuType type, bool, bool) override { menus[type]->ShowMenuWithLayerDepth(0); }
    void HideMenu(MenuType type) override { menus[type]->Hide(); }
};

struct MenuListener : Component {
    std::string heard;

    void Describe(Fields& f) override { ACTIONS(f, MenuInitializeFunc, MenuShowFunc, MenuHideFunc); }
    void MenuInitializeFunc() { heard += "init "; }
    void MenuShowFunc() { heard += "show "; }
    void MenuHideFunc() { heard += "hide "; }
};

class LayeredMenuTest : public PlayTest {
protected:
    LayeredMenuTest() {
        Build(R"({"components": ["BackButtonManager", "GameNoticeManager"]})");
        for (const MenuType type : {Home, Store, News, Gacha, Inventory}) {
            // The root starts inactive, so a menu enters the result of GetVisible() only once
            // something has shown it.
            bar->menus[type] = Show(fmt::format(R"({{"class": "MenuBaseScript", "type": "{}", "children": [
                {{"name": "Menu_Root", "groupAlpha": 1, "active": false}},
                {{"id": "showTweens", "style": "menuShow"}}, {{"id": "hideTweens", "style": "menuHide"}}]}})",
                                                GetEnumName(type)))
                                   ->GetComponent<MenuBaseScript>();
        }
    }

    MenuBaseScript& Menu(MenuType type) { return *bar->menus[type]; }

    std::vector<MenuType> GetVisible() {
        // A root stays active while its hide tween runs, so the wait keeps menus on their way out
        // from being reported.
        RunSeconds(0.3);
        std::vector<MenuType> visible;
        // The map is ordered by enum value, so expected lists follow that order and not the order
        // of showing: Gacha comes before Store even when it was opened from Store.
        for (const auto& [type, menu] : bar->menus) {
            if (menu->GetRootObject()->IsActiveSelf()) visible.push_back(type);
        }
        return visible;
    }

    int CountBacks() {
        RunSeconds(0.3);
        Play("key Back \n frames 2");
        // The counter is reset as it is read, so each call reports just its own key press.
        return std::exchange(bar->backs, 0);
    }

    // Member initialisers run before the constructor body, so the bar exists when the constructor
    // fills its map and when the menus are built.
    Ref<FakeBar> bar = screen->AddComponent<FakeBar>();
};

TEST_F(LayeredMenuTest, ShowsCurrentSubMenusDownToTheDepthAndHidesAllBelow) {
    EXPECT_TRUE(Menu(Home).AddSubMenu(Store, true));
    // A submenu that is already there is refused, and so is Roster below, for which the bar has no
    // menu.
    EXPECT_FALSE(Menu(Home).AddSubMenu(Store, true));
    EXPECT_FALSE(Menu(Home).AddSubMenu(Roster, true));
    // News is added second and never turns up in the visible lists: Store, the first one added,
    // stays the current submenu.
    Menu(Home).AddSubMenu(News, true);
    Menu(Store).AddSubMenu(Gacha, false);

    Menu(Home).ShowMenuWithLayerDepth(1);
    EXPECT_THAT(GetVisible(), ElementsAre(Home, Store));
    Menu(Home).ShowMenuWithLayerDepth(2);
    EXPECT_THAT(GetVisible(), ElementsAre(Home, Gacha, Store));
    // Each show records just the deepest menu it reached: Store for depth 1, Gacha for depth 2.
    EXPECT_THAT(bar->history, ElementsAre(Store, Gacha));

    // Store was added with true and goes away with Home. Gacha was added with false, so its root
    // stays active although the menu itself no longer counts as active, and the Back key then
    // finds no taker.
    Menu(Home).Hide();
    EXPECT_THAT(GetVisible(), ElementsAre(Gacha)) << "it does not hide by itself";
    EXPECT_FALSE(Menu(Gacha).IsActive());
    EXPECT_EQ(CountBacks(), 0);
}

TEST_F(LayeredMenuTest, OneTabShowsAtATimeAndIsRemembered) {
    Menu(Store).AddTabMenu(Gacha, true);
    Menu(Store).AddTabMenu(Inventory, false);
    Menu(Store).ShowMenuWithLayerDepth(0);
    EXPECT_THAT(GetVisible(), ElementsAre(Gacha, Store));
    // Showing one tab hides its sibling but leaves the parent Store in place.
    Menu(Inventory).ShowTabMenu();
    EXPECT_THAT(GetVisible(), ElementsAre(Store, Inventory));
    Menu(Store).Hide();
    EXPECT_THAT(GetVisible(), IsEmpty());
    // Hiding the parent hid the tab too; showing it again must bring back Inventory, the last tab
    // chosen, and not Gacha, which was added as the chosen one.
    Menu(Store).ShowMenuWithLayerDepth(0);
    EXPECT_THAT(GetVisible(), ElementsAre(Store, Inventory));
    EXPECT_EQ(bar->history.back(), Inventory);
}

TEST_F(LayeredMenuTest, TellsOfRealChangesAndComesBackDuringItsHideTween) {
    const Ref<MenuListener> listener = Menu(News).GetObject().AddComponent<MenuListener>();
    Menu(News).ShowMenuWithLayerDepth(0);
    // The second show changes nothing, which is why the listener hears "init show" once only.
    Menu(News).ShowMenuWithLayerDepth(0);
    Menu(News).HideWithCallback({listener.Get(), [listener] { listener->heard += "hidden "; }});
    EXPECT_EQ(listener->heard, "init show hide ");
    // This comes while the hide tween is still running, as the callback has not yet been heard.
    // The interrupted hide must still report "hidden", and do so before the new "show".
    Menu(News).ShowMenuWithLayerDepth(0);
    EXPECT_THAT(GetVisible(), ElementsAre(News));
    EXPECT_EQ(listener->heard, "init show hide hidden show ");
}

TEST_F(LayeredMenuTest, TheBackKeyBelongsToAShownMenuButNotToHome) {
    Menu(Home).ShowMenuWithLayerDepth(0);
    EXPECT_EQ(CountBacks(), 0);
    Menu(Store).ShowMenuWithLayerDepth(0);
    EXPECT_EQ(CountBacks(), 1);
    Menu(Store).Hide();
    EXPECT_EQ(CountBacks(), 0);
}

TEST_F(LayeredMenuTest, AHostScreenKeepsItsMenuShownWhileItIsStacked) {
    AddScreenTemplate("test_menu_host", R"({"canvas": 0, "class": "MenuHost"})");
    // The menu to show travels in the screen info under "MenuType"; popping the screen must hide
    // that menu again.
    UIManager::Instance()->QueuePush("test_menu_host", ScreenInfo().Add("MenuType", News));
    EXPECT_THAT(GetVisible(), ElementsAre(News));
    UIManager::Instance()->QueuePop();
    EXPECT_THAT(GetVisible(), IsEmpty());
}

}  // namespace
