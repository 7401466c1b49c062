/*
 * Drives the bottom bar and the title bar through whole scenes: pushing screens, tapping tabs,
 * pressing Back and changing menus. The fixture registers small screen templates, and tests add
 * the menus they need before OpenHome builds the bars. Screens live on the stack of the UIManager,
 * while the bottom bar keeps the current menu and a history of paths; the tests check that the two
 * stay in step. Changes take time, so the helpers let some pass before the result is read.
 */
#include "engine/canvas/Canvas.h"
#include "engine/templates/Fields.h"
#include "frontend/navigation/FrontEndTest.h"
#include "frontend/navigation/MenuScreens.h"
#include "modes/fightcards/IFightCards.h"
#include "net/api/YKWaitIndicator.h"
#include "profile/StackCountManager.h"
#include "support/ScreenTemplate.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/menus/MenuBaseScript.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

using enum MenuType;
using testing::ElementsAre;

namespace {

// Every test page has a type of its own, because the templates name their class and SCREEN ties
// that class to the template name given to Push.
struct TitledPage : UIScreen {};
struct DeeperPage : UIScreen {};
struct ClingingPage : UIScreen {
    // Failing the completion is how a screen refuses a change of menu.
    void OnMenuChange(Completion done) override { done.Fail(); }
};
struct WholePage : UIScreen {};
struct PopupOverPage : PopupContentScreen {};
SCREEN("test_titled_page", TitledPage);
SCREEN("test_deeper_page", DeeperPage);
SCREEN("test_clinging_page", ClingingPage);
SCREEN("test_whole_page", WholePage);
SCREEN("test_popup_over_page", PopupOverPage);

// A fixed number, which the badge on the plate of the Titles menu has to show.
int CountTitles() {
    return 2;
}
BADGE(Stack_Titles, CountTitles);
// This menu is declared here and not in the code of the bars, so the test below gets its value by
// name through ParseEnum.
MENU(Titles, "test_titled_page");

// Claims that a warning is on show and keeps the callback. Calling leave then stands for the
// player who agrees to go.
struct WarningFightCards : Component, IFightCards {
    bool CheckAndShowWarning(bool, Callback<> onLeave) override {
        leave = onLeave;
        return true;
    }

    Callback<> leave;
};

class MenusTest : public FrontEndTest {
protected:
    MenusTest() {
        AddScreenTemplate("test_titled_page", R"({"frame": "screen", "class": "TitledPage", "screenTitle": "First"})");
        AddScreenTemplate("test_deeper_page", R"({"frame": "screen", "class": "DeeperPage", "screenTitle": "Second"})");
        AddScreenTemplate("test_whole_page", R"({"frame": "whole-screen", "class": "WholePage"})");
        AddScreenTemplate("test_popup_over_page",
                          R"({"frame": "popup", "class": "PopupOverPage", "content": [{"box": 99}]})");
    }

    // Builds a menu whose root starts inactive, with one tween group for showing and one for
    // hiding. Type and parent are written by their enum names, and the doubled braces come out of
    // the format as single ones.
    Ref<MenuBaseScript> AddMenu(MenuType type, MenuType parent = None) {
        return Show(fmt::format(R"({{"class": "MenuBaseScript", "type": "{}", "parentType": "{}", "children": [
            {{"name": "Menu_Root", "groupAlpha": 1, "active": false}},
            {{"id": "showTweens", "style": "menuShow", "disableInput": false}},
            {{"id": "hideTweens", "style": "menuHide"}}]}})",
                                GetEnumName(type), GetEnumName(parent)))
            ->GetComponent<MenuBaseScript>();
    }

    // Lets the change finish, because the bar turns down another one while it is under way.
    void ShowMenu(MenuType type, bool hideCurrent = false) {
        bar->ShowSingleMenu(type, hideCurrent, false);
        RunSeconds(0.3);
    }

    // Waits for queued pushes and pops before counting. Home is counted too, so 1 means that home
    // is alone and 2 that one screen lies over it.
    static int CountScreens() {
        RunSeconds(0.8);
        return UIManager::Instance()->GetScreenCount();
    }
};

TEST_F(MenusTest, TheTitleBarFollowsTheScreensAndLeadsBack) {
    OpenHome();
    Play("expect gone TitleStrap");
    Push("test_titled_page");
    Play("expect text TitleStrap First \n expect exists TitleBar/Home \n expect gone TitleBar/Back");
    // A popup has no title to offer here, so the strap keeps that of the screen below it.
    Push("test_popup_over_page");
    Play("expect text TitleStrap First");

    // A screen over a popup still stands between the bars, and its own popups cover them.
    Push("test_deeper_page");
    // The title is changed while the screen is open, so the bar must follow it and not just read
    // it once on the push.
    UIManager::Instance()->TopScreen()->screenTitle = "Renamed";
    Play("wait text TitleStrap Renamed \n tap TitleBar/Back \n wait text TitleStrap First");
    // Back has closed the deeper page, so the popup is on top again and covers the title bar. The
    // Back key closes it, and only then can Home be tapped.
    EXPECT_THROW(Play("wait reachable TitleBar/Home within 1"), std::exception);
    Play("key Back \n tap TitleBar/Home \n wait gone TitleStrap");
    EXPECT_EQ(CountScreens(), 1);
}

TEST_F(MenusTest, TheHomeTabPopsEverythingAndTheBackKeyThenAsksBeforeQuitting) {
    OpenHome();
    Push("test_titled_page");
    Push("test_deeper_page");
    Play("tap HomeTab");
    EXPECT_EQ(CountScreens(), 1);
    // With home alone there is nothing left to pop, so the Back key opens a question instead.
    // Answering Stay must leave the home screen as it was.
    Play("key Back \n wait text Modal contains quit \n tap Modal/text:Stay \n wait reachable Fight");
    EXPECT_EQ(CountScreens(), 1);
}

TEST_F(MenusTest, ATabLeadsBackToItsOwnScreenFromADeeperOne) {
    OpenHome();
    // A screen that the tab has opened is kept. One that was opened for another purpose is opened anew.
    for (const bool isOpenedByTab : {true, false}) {
        isOpenedByTab ? Play("tap RosterTab \n wait 1") : Push("frontEnd_roster_default");
        const Ref<UIScreen> roster = UIManager::Instance()->TopScreen();
        UIManager::Instance()->QueuePush("test_deeper_page", {}, true);
        Play("wait text TitleStrap Second \n tap RosterTab \n wait 2 \n expect text TitleStrap Wrestlers");
        // In both rounds the deeper page has gone and one roster screen lies over home.
        EXPECT_EQ(CountScreens(), 2);
        // Comparing the screens themselves tells a kept roster from a new one, which would bear
        // the same title.
        EXPECT_EQ(UIManager::Instance()->TopScreen() == roster, isOpenedByTab);
        Play("tap HomeTab \n wait 1");
    }
}

TEST_F(MenusTest, AScreenMayRefuseToBeLeft) {
    AddScreenTemplate("test_clinging_page", R"({"frame": "screen", "class": "ClingingPage"})");
    OpenHome();
    Push("test_clinging_page");
    Play("tap HomeTab");
    // Home and the clinging page are both still there. The refusal must also end the change, or
    // the bar would go on reporting one that never finishes.
    EXPECT_EQ(CountScreens(), 2);
    EXPECT_FALSE(bar->IsMenuChanging());
}

TEST_F(MenusTest, AWholeScreenHidesAllBarsUntilItHasGone) {
    OpenHome();
    Push("test_whole_page");
    // Coins belongs to the top bar and HomeTab to the bottom one, so the two stand for their bars.
    Play("expect gone Coins \n expect gone HomeTab \n key Back \n wait reachable Coins \n wait reachable HomeTab");
}

TEST_F(MenusTest, TheTabsComeBackWhenTheScreenThatHidThemHasGone) {
    OpenHome();
    Push("test_titled_page");
    Push("test_deeper_page");
    // The tabs are hidden while the deeper page is on top. Closing a popup above that page must
    // not bring them back; closing the page itself does.
    bar->HideMenuIfShowing();
    Push("test_popup_over_page");
    Play("key Back \n wait 1");
    EXPECT_ANY_THROW(Play("expect reachable HomeTab"));
    Play("key Back \n wait reachable HomeTab");
}

TEST_F(MenusTest, ALockedMenuSaysWhyAndWearsNoBadge) {
    AddMenu(Alliance);
    OpenHome();
    // Sets a session count outright, so calls do not add up for the same type.
    const auto count = [](StackCountType type, int number) {
        using Manager = StackCountManager;
        Manager::Instance()->UpdateCountData(type, Manager::DeltaType::Set, Manager::CountStackType::Session, number);
    };
    count(StackCountType::Stack_AllianceHelp, 1);
    count(StackCountType::Stack_AllianceRequest, 3);

    // One level short of the 7 that the message names. The tap changes no menu, and the badge
    // stays at 0 although help and requests are waiting.
    account.currentLevel = 6;
    Play(R"(tap FactionTab
            wait exists "text:Win level 7 to open this."
            expect text FactionTab/Badge 0)");
    EXPECT_EQ(bar->GetCurrentMenu(), Main);

    account.currentLevel = 7;
    account.SetTimeForLevelUp();
    // The badge adds up both counts, 1 for help and 3 for requests.
    Play("wait text FactionTab/Badge 4 \n expect gone FactionTab/lockMark");
    EXPECT_TRUE(MenuScreens::IsUnlockedAt(PVPHub, 0)) << "A rank names it, but it does not start locked";
    EXPECT_TRUE(MenuScreens::IsUnlockedAt(RBEEvent, 0)) << "It starts locked, but no rank names it";
}

// A menu may go without a screen, but a template it names must be registered. Otherwise the
// mistake would first show when somebody opens that menu.
TEST(MenuScreensTest, EachMenuHasAScreenThatIsThere) {
    for (const MenuType menu : GetEnumNames(MenuType{}).values) {
        const std::string_view screen = MenuScreens::GetTemplateID(menu);
        EXPECT_TRUE(screen.empty() || UITemplates::FindRegistration(screen)) << GetEnumName(menu) << ": " << screen;
    }
}

TEST_F(MenusTest, AFeatureBringsItsOwnMenuAndBadge) {
    // Takes the place of the plain whole page from the fixture, this time with a plate for the
    // Titles menu on it.
    AddScreenTemplate("test_whole_page", R"({"frame": "whole-screen", "class": "WholePage", "content": [
        {"name": "Plate", "use": "frontend/menu-plate", "type": "Titles", "badgeCounts": ["Stack_Titles"]}]})");
    OpenHome();
    Push("test_whole_page");
    Play("wait text Plate/badge 2");
    bar->OnClickButton(*ParseEnum<MenuType>("Titles"));
    Play("wait text TitleStrap First");
}

TEST_F(MenusTest, AChildDoesNotGetToStrangers) {
    SetGates({"gate_faction", "age_gate"});
    Build(R"({"class": "AgeGate"})");
    OpenHome();
    // Neither the faction menu nor the chat may open a screen, so home is still alone after both
    // calls.
    bar->OnClickAllianceMenu();
    Play("wait exists \"text:For older players only\"");
    bar->OnClickChat();
    EXPECT_EQ(CountScreens(), 1);

    // Should he get there all the same, he cannot write.
    Build(R"({"class": "ChatChannelManager"})");
    // Pushes the chat directly, past the check in the bar, to see that the screen itself also
    // leaves out the input and the button.
    Push("frontEnd_chat");
    Play("wait exists frontEnd_chat \n expect gone ChatInput \n expect gone Send");
}

// News names no screen. The bar must find that out before it closes anything, so the titled page
// stays open under the message.
TEST_F(MenusTest, AMenuWithoutAScreenLeavesTheOpenOneAlone) {
    OpenHome();
    Push("test_titled_page");
    bar->OnClickButton(News);
    Play(R"(wait exists "text:Coming soon")");
    EXPECT_EQ(CountScreens(), 2);
}

TEST_F(MenusTest, NoMenuChangesWhileAnotherIsComingOrInputIsLocked) {
    AddMenu(More);
    OpenHome();
    {
        // The lock ends with this block, so the same call can succeed right after it.
        const InputLock::Hold lock;
        EXPECT_FALSE(bar->OnClickButtonScreenInfo(More, {}));
    }
    EXPECT_TRUE(bar->OnClickButtonScreenInfo(More, {}));
    // After three frames the change to More is still under way, so the one to Main is turned down.
    // It has finished 0.3 seconds later.
    RunFrames(3);
    EXPECT_FALSE(bar->OnClickButtonScreenInfo(Main, {}));
    RunSeconds(0.3);
    EXPECT_EQ(bar->GetCurrentMenu(), More);
    // More was added without a parent, and the way up from it leads to Main.
    bar->BackToAboveLayerMenu();
    EXPECT_EQ(bar->GetCurrentMenu(), Main);
}

TEST_F(MenusTest, AFightCardHoldsTheChangeUntilThePlayerAgrees) {
    const auto cards = screen->AddComponent<WarningFightCards>();
    OpenHome();
    Push("test_titled_page");
    Play("tap HomeTab");
    // The warning holds the tap back, so the page stays until leave is called.
    EXPECT_EQ(CountScreens(), 2);
    cards->leave();
    EXPECT_EQ(CountScreens(), 1);
}

TEST_F(MenusTest, TheDarkPanelGoesEvenIfItsScreenNeverComes) {
    OpenHome();
    const Ref<YKWaitIndicator> indicator = YKWaitIndicator::Instance();
    // The call names a screen that never arrives. The panel is still dark after 2 seconds, but
    // both the panel and the change must end by themselves, or the player would be stuck.
    ASSERT_TRUE(bar->OnClickButtonScreenInfo(Main, {}, "test_titled_page"));
    RunSeconds(2);
    EXPECT_TRUE(indicator->IsDarkPanelShown());
    EXPECT_TRUE(RunUntil([&] { return !indicator->IsDarkPanelShown() && !bar->IsMenuChanging(); }));
}

// Stats has News as its parent and News has Main, so the path at the front of the history reads
// Main, News, Stats, with the root first.
TEST_F(MenusTest, TheWaysBackCloseOverlapsFirstAndThenRetraceTheHistory) {
    const auto news = AddMenu(News, Main);
    const auto stats = AddMenu(Stats, News);
    AddMenu(Moves);
    OpenHome();
    ShowMenu(News);
    ShowMenu(Stats);
    EXPECT_THAT(bar->GetMenuHistory().front(), ElementsAre(Main, News, Stats));

    bar->ShowIndependentMenu(Moves);
    RunSeconds(0.3);
    // Showing the same overlap twice must not stack it. The first step back closes Moves and
    // leaves Stats, and the second goes to News; another layer would take one step more.
    bar->ShowIndependentMenu(Moves);
    for (const MenuType expected : {Stats, News}) {
        bar->BackToPreviousMenu();
        RunSeconds(0.3);
        EXPECT_EQ(bar->GetCurrentMenu(), expected);
    }
    EXPECT_FALSE(stats->IsActive());

    // This way goes by the parent and not by the history, from News up to Main.
    bar->BackToAboveLayerMenu();
    RunSeconds(0.3);
    EXPECT_EQ(bar->GetCurrentMenu(), Main);
    EXPECT_FALSE(news->IsActive());
}

// Each menu is the parent of the other, so a walk up the parents would never end if it did not
// notice the repeat.
TEST_F(MenusTest, TheHistoryKeepsTwentyPathsAndSurvivesACycleOfParents) {
    AddMenu(News, Stats);
    AddMenu(Stats, News);
    OpenHome();
    // The last turn has i = 24, which is even, so News ends up as the current menu. Of the 25
    // paths shown, the history may keep 20.
    for (int i = 0; i < 25; ++i) ShowMenu(i % 2 ? Stats : News, true);
    EXPECT_EQ(bar->GetMenuHistory().size(), 20u);
    EXPECT_EQ(bar->GetCurrentMenu(), News);
}

}  // namespace
