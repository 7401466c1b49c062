/*
 * Tests a tab bar through one shared trace: the tab screens, the owner and the bar's show and hide
 * events all append to it, so a test can compare the exact order in which things happened.
 * ShowBar() clears the trace, builds a bar of two usable tabs and a locked one, and connects the
 * owner before frames run. Tests then tap or call the bar, wait for its tweens, and check the
 * trace with the chosen index or template name.
 */
#include "engine/files/Assets.h"
#include "support/PlayTest.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/screens/UITemplates.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The trace is global because the bar creates the tab screens itself, leaving the fixture no
// chance to hand them a target. It outlives each test, hence the clear in ShowBar().
std::vector<std::string> tabTrace;

}  // namespace

class TracedTab : public UITabScreen {
    void Populate(const ScreenInfo& info) override {
        // The origin is kept as well as traced, since Cleanup() gets no info to read it from.
        tabTrace.push_back("populate " + (from = info.Get<std::string>("From")));
    }
    void Cleanup() override { tabTrace.push_back("cleanup " + from); }

    std::string from;
};
SCREEN("test_tab_a", TracedTab);
SCREEN("test_tab_b", TracedTab);

namespace {

struct TabOwner : Component, IUITabController, IBottomBar {
    bool allows = true;

    // Nine characters is the length of "test_tab_", so "test_tab_a" yields "a". A shorter name
    // would make substr throw.
    ScreenInfo GetScreenInfo(std::string_view name) override { return ScreenInfo().Add("From", name.substr(9)); }
    bool CanTabBeOpened(std::string_view) override { return allows; }
    bool CanTabBeClosed(std::string_view) override { return allows; }
    void OnTabChanged() override { tabTrace.push_back("changed"); }
    void HandleOnClickLockedMenu(std::string_view, float, float) override { tabTrace.push_back("locked"); }
};

class TabBarTest : public PlayTest {
protected:
    void ShowBar(std::string_view keys = "") {
        tabTrace.clear();
        // The keys are spliced in after the tabs, so they can address an entry by path, as in
        // "tabs[1].isOn". With no keys the object ends in a trailing comma, which the template
        // parser has to accept.
        bar = Show(fmt::format(R"({{"use": "ui/tab-bar", "tabScreenParent": "Screen", "tabs": [
            {{"tabInstanceName": "A", "tabLocString": "First", "tabScreenTemplateName": "test_tab_a"}},
            {{"tabInstanceName": "B", "tabScreenTemplateName": "test_tab_b"}},
            {{"tabInstanceName": "Locked", "isEnables": false}}], {}}})",
                               keys))
                  ->GetComponent<UITabManager>();
        bar->SetDataProvider(owner);
        // These handlers are connected after the bar is built and still hear "show 0" in the cases
        // below, so the first tab is announced only once frames run.
        bar->onTabShown.Connect(owner.Get(), [](int index) { tabTrace.push_back(fmt::format("show {}", index)); });
        bar->onTabHidden.Connect(owner.Get(), [](int index) { tabTrace.push_back(fmt::format("hide {}", index)); });
    }

    Hold tabScreens = Assets::AddRoot(Assets::GetProjectFolder() / "tests/ui/framework/menus/assets");
    Ref<TabOwner> owner = screen->AddComponent<TabOwner>();
    Ref<UITabManager> bar;
};

TEST_F(TabBarTest, ClicksOpenCloseAndTell) {
    struct Case {
        std::string_view keys;
        std::string_view taps;
        std::vector<std::string> trace;
        int chosen;
    };
    // Tapping the open tab A leaves no trace, and the locked tab only tells the owner. When a
    // later tab is marked on, B wins over the locked one. With allowNoTabOn nothing opens at the
    // start, and a second tap closes the tab, giving index -1. In the persistentEvent cases no
    // screen is populated, and the show and hide events take the place of the screen calls.
    const Case cases[] = {
        {"", "tap A \n tap Locked", {"populate a", "changed", "locked"}, 0},
        {"", "tap B", {"populate a", "changed", "populate b", "changed", "cleanup a"}, 1},
        {R"("tabs[1].isOn": true, "tabs[2].isOn": true)", "", {"populate b", "changed"}, 1},
        {R"("allowNoTabOn": true)", "tap B \n tap B", {"populate b", "changed", "changed", "cleanup b"}, -1},
        {R"("ignoreTabClick": true, "dontFireEventsOnLoad": true)", "tap B", {"populate a"}, 0},
        {R"("tabSwitchingMethod": "persistentEvent")", "tap B \n tap B", {"show 0", "hide 0", "show 1"}, 1},
        {R"("tabSwitchingMethod": "persistentEvent", "dontFireEventsOnLoad": true)", "tap B", {"hide 0", "show 1"}, 1},
        {R"("tabSwitchingMethod": "persistentEvent", "allowNoTabOn": true)",
         "tap A \n tap A",
         {"show 0", "hide 0"},
         -1},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(fmt::format("{} / {}", each.keys, each.taps));
        ShowBar(each.keys);
        Play(each.taps);
        RunSeconds(0.3);
        EXPECT_EQ(tabTrace, each.trace);
        EXPECT_EQ(bar->GetTabIndex(), each.chosen);
        // The owner is a component of the screen itself, not a child, so it survives this and
        // serves the next bar.
        screen->DestroyChildren();
    }
}

TEST_F(TabBarTest, TheNewScreenWaitsForTheOutroUnlessTheyOverlap) {
    for (const bool overlaps : {false, true}) {
        // A bool formats as true or false, which is valid JSON as it stands.
        ShowBar(fmt::format(R"("overlapTapSwitchTween": {})", overlaps));
        RunFrames();
        bar->OpenTab("test_tab_b", ScreenInfo().Add("From", "caller"));
        // Right after the call there is an active screen only if the new one may come in during
        // the outro; otherwise the old one is already given up and the new one still to come.
        EXPECT_EQ(static_cast<bool>(bar->GetActiveTabScreen()), overlaps);
        // This request arrives during the switch and has no effect: the tab that ends up open is
        // still test_tab_b.
        bar->OpenTab(0);
        RunSeconds(0.3);
        EXPECT_EQ(bar->GetActiveTabTemplateName(), "test_tab_b");
        EXPECT_EQ(bar->GetPreviousTabTemplateName(), "test_tab_a");
        // Info passed by the caller replaces what the owner would have supplied, which would have
        // traced "populate b".
        EXPECT_THAT(tabTrace, testing::Contains("populate caller"));
        EXPECT_EQ(screen->GetComponentsInChildren<UITabScreen>().size(), 1u);
        screen->DestroyChildren();
    }
}

TEST_F(TabBarTest, TheOwnerCanRefuseWhatIsNotForced) {
    ShowBar(R"("allowNoTabOn": true, "tabs[0].isOn": true)");
    owner->allows = false;
    // The first tap asks to open B and the second to close A, so both of the owner's refusals are
    // put to use.
    Play("tap B \n tap A");
    EXPECT_EQ(bar->GetTabIndex(), 0);
    // The third argument forces the tab open past the owner's refusal.
    bar->OpenTab(1, {}, true);
    RunSeconds(0.3);
    EXPECT_EQ(bar->GetTabIndex(), 1);
    bar->ForceCloseTab();
    EXPECT_THAT(bar->GetActiveTabTemplateName(), IsEmpty());
}

TEST_F(TabBarTest, WhatIsAskedBeforeTheFirstFrameHolds) {
    ShowBar();
    bar->SetStackCount(0, 4);
    bar->SetStackCount(1, 1, true);
    // Requested before any frame has run, this replaces the default first tab, so the trace must
    // never show "populate a".
    bar->OpenTab(1);
    Play("frames 3 \n expect text A/Badge 4 \n expect text B/Badge !");
    EXPECT_THAT(tabTrace, ElementsAre("populate b", "changed"));
    EXPECT_TRUE(bar->IsTabReady());

    bar->ChangeButtonText(0, "Mail", "(", ")");
    // Without brackets of its own, the new text keeps the "(" and ")" given in the call before.
    bar->ChangeButtonText(0, "Post");
    Play("expect text A/Caption (Post)");
}

}  // namespace
