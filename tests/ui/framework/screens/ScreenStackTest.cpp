/*
 * Exercises the screen manager, its notice queue, its history and the rebuilding of the menus
 * after a battle. Fake screens and notice steps write to the shared `trace`, and `GetStack` gives
 * the screen names from the bottom up, so tests compare plain lists. The fixture registers the
 * fakes, loads the services and opens the home screen, and each test starts from that settled
 * state. A push may wait in the notice queue until earlier notices have ended, so most checks
 * follow `Settle`, and a test that needs a moment in between runs single frames or waits for a
 * condition.
 */
#include "core/gates/FeatureGateData.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/files/Assets.h"
#include "engine/input/Input.h"
#include "engine/templates/Templates.h"
#include "resources/quality/QelLODManager.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/input/QelTouchInputModule.h"
#include "ui/framework/notices/FunctionNoticeNode.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Shared by all tests of the file, so the fixture clears it before and after its own setup.
std::vector<std::string> trace;

/// Writes down what the manager asks of it, and fails where its parameters say so.
class FakeScreen : public UIScreen {
public:
    // A hook for the next screen that is set up, whichever it is. It is a plain function pointer,
    // so its lambda can capture nothing.
    static inline void (*inSetup)(UIScreen&) = nullptr;

    void Setup() override {
        Trace("setup");
        // The hook is taken out before it is called. One that throws is therefore gone already and
        // can't break the next screen as well.
        if (inSetup) std::exchange(inSetup, nullptr)(*this);
    }
    // The base routine is awaited first, so the failure strikes when the usual work of the push
    // has been done.
    Routine PushRoutine(ScreenInfo info) override {
        Trace("push");
        co_await UIScreen::PushRoutine(info);
        if (info.KeyExists("failsToPush")) Throw("broken");
    }
    // A pop receives no info of its own, so the wish to fail is read from what the screen was
    // pushed with.
    Routine PopRoutine() override {
        co_await UIScreen::PopRoutine();
        if (GetInfoParam().KeyExists("failsToPop")) Throw("broken");
    }
    void OnFocus() override {
        Trace("focus");
        UIScreen::OnFocus();
    }

private:
    void Trace(std::string_view what) { trace.push_back(fmt::format("{} {}", GetTemplateShortName(), what)); }
};

// The number makes each fake a class of its own. The manager keeps one screen per class, so fakes
// of the same class would share a single screen.
template <int>
class Fake : public FakeScreen {};

constexpr const char* home = "frontEnd_main_menu_root";
constexpr const char* map = "frontEnd_cylinder";
constexpr const char* event = "frontEnd_event";

/// The fakes have no `SCREEN` lines: the list file in the assets folder beside this one names them.
template <int number>
void RegisterFake(std::string_view shortName, std::string_view settings = "") {
    ComponentClass::Register(ComponentClass::Of<Fake<number>>());
    // The settings are pasted between two entries of the object, so a text that isn't empty has to
    // end with a comma. Doubled braces stand for single ones in the format string.
    const std::string text = fmt::format(R"({{"canvas": 0, "class": "{}", {} "children": [
        {{"name": "content", "groupAlpha": 1}}, {{"id": "hideFocusRoots"}},
        {{"id": "introTween", "style": "screenIntro"}}, {{"id": "outroTween", "style": "screenOutro"}}]}})",
                                         ComponentClass::Of<Fake<number>>().name, settings);
    // The generator keeps its own copy of the text and parses it anew for each request.
    Templates::AddGenerator(fmt::format("fakes/{}", shortName), [text] { return JsonDocument::Parse(text); });
}

/// A server step: it lasts until its own answer comes.
struct Step : BasicNoticeNode {
    bool canShow = true;

    // The ID is recorded before the answer is known, so a step that can't show appears in the
    // trace too.
    bool VerifyShowNotice() override {
        trace.push_back(GetNoticeData().ID);
        return canShow;
    }
};

// Each flag is up from the call until the returned hold ends, so a test can see whether the
// manager has let go. A flag is not a count: the first of two holds to end would clear it.
struct FakeIndicator : Component, IWaitIndicator {
    bool isDark = false;
    bool isShown = false;

    bool IsShown() const override { return isDark || isShown; }

    Hold ShowInstant() override {
        isShown = true;
        return Hold([this] { isShown = false; });
    }
    Hold ShowDarkPanelWithoutInputLock() override {
        isDark = true;
        return Hold([this] { isDark = false; });
    }
};

struct FakeBars : Component, ITopBar, IScreenObserver {
    // The empty hold has nothing to undo; the tests only need bars to be there.
    Hold HideTopBar() override { return {}; }
    void OnClickHome() override {}
    // The name is copied because the view need not outlive the call.
    void OnScreenOpening(std::string_view shortName) override { opened.emplace_back(shortName); }

    std::vector<std::string> opened;
};

class ScreenStackTest : public SceneTest {
protected:
    // The fakes are registered before anything is pushed. Home then opens as a notice of its own,
    // which is completed by hand so that the queue is idle, and the second clearing removes home's
    // lines from the trace.
    ScreenStackTest() {
        trace.clear();
        // Such a screen lies over the one below and leaves it visible.
        constexpr std::string_view popup = R"("overlayPopup": true, "keepUnderlyingScreen": true,)";
        RegisterFake<0>(home);
        RegisterFake<1>("mail");
        RegisterFake<2>("claim", popup);
        RegisterFake<3>("reward");
        RegisterFake<4>("tip", popup);
        RegisterFake<5>("story", R"("hideTopBottomBar": true,)");
        RegisterFake<6>(map);
        RegisterFake<7>(event);
        Instantiate("ui/services");
        Push(home);
        Notices().GenericCompleteCallback();
        trace.clear();
    }

    static UIManager& Screens() { return *UIManager::Instance(); }
    static GameNoticeManager& Notices() { return *GameNoticeManager::Instance(); }
    // One second is enough for the screens here to finish an intro or outro, but not for the
    // longer waits that tests spell out.
    static void Settle() { RunSeconds(1); }
    static void Push(std::string_view name, ScreenInfo info = {}) {
        Screens().QueuePush(name, info);
        Settle();
    }
    static void PressBack() {
        GetInput().ReportKeyDown(Key::Back);
        GetInput().ReportKeyUp(Key::Back);
        Settle();
    }
    /// From the bottom up.
    static std::vector<std::string> GetStack() {
        std::vector<std::string> names;
        // Index 0 is the top screen, hence the count downwards.
        for (int i = Screens().GetScreenCount() - 1; i >= 0; --i) {
            names.push_back(Screens().GetScreen(i)->GetTemplateShortName());
        }
        return names;
    }
    // The caller keeps the pointer to answer the step later with `NoticeComplete`. With the
    // default context and `canShow` true, the step is shown as soon as its turn comes.
    static std::shared_ptr<Step> AddStep(std::string id, GameNoticeTriggerContext context = {}, bool canShow = true) {
        const auto step = std::make_shared<Step>();
        step->canShow = canShow;
        step->PopulateAndContinue({.ID = std::move(id), .triggerContext = context});
        return step;
    }
    // Reads the first canvas group below the screen, which in the fakes is the one on "content".
    static float GetAlpha(std::string_view name) {
        return Screens().GetScreen(name)->GetComponentInChildren<CanvasGroup>()->GetAlpha();
    }

    // The state that every finished visit must return to: home fully visible, no notice running
    // and input free.
    static void ExpectAllAtRest() {
        EXPECT_EQ(GetAlpha(home), 1);
        EXPECT_FALSE(Notices().IsShowingNotification());
        EXPECT_FALSE(QelTouchInputModule::IsInputBlocked());
    }

    // Members are initialised before the constructor's body runs, so the list file can be found by
    // the time the body pushes home, although this stands last in the class.
    Hold fakeList = Assets::AddRoot(Assets::GetProjectFolder() / "tests/ui/framework/screens/assets");
};

TEST_F(ScreenStackTest, MailClaimRewardAndBackAgain) {
    Push("mail");
    Push("claim");
    // Asked for while other screens are open, this popup has to wait. It appears only after the
    // mail has been closed, three presses of Back later.
    UIScreenNoticeNode::CreateUIScreenNotice("tip");
    Push("reward");
    EXPECT_THAT(GetStack(), ElementsAre(home, "mail", "claim", "reward"));
    const auto order = [](int index) { return Screens().GetScreen(index)->GetComponent<Canvas>()->GetSortingOrder(); };
    EXPECT_GT(order(0), order(1));
    const auto isShown = [](int index) { return Screens().GetScreen(index)->hideFocusRoots[0]->IsActiveSelf(); };
    // Only the reward shows its roots, since it covers everything below.
    EXPECT_TRUE(isShown(0) && !isShown(1) && !isShown(2));

    PressBack();
    EXPECT_TRUE(isShown(0) && isShown(1) && !isShown(2)) << "the popup lets the mail show through";
    PressBack();
    EXPECT_THAT(GetStack(), ElementsAre(home, "mail"));
    PressBack();
    EXPECT_THAT(GetStack(), ElementsAre(home, "tip")) << "the popup that came by itself has waited for the mail";
    PressBack();
    ExpectAllAtRest();
}

TEST_F(ScreenStackTest, TwoStoriesWithTheBlackoutBetween) {
    // Builds an info whose screen, once popped, pushes the next one. Nested calls describe a whole
    // chain, read from the outside in.
    const auto thenPush = [](std::string name, ScreenInfo info) {
        return ScreenInfo().AddPopRoutineCallback([name, info] { Screens().QueuePush(name, info); });
    };
    Push("mail");
    // The first story leads to the blackout, that to the second story, and that to the reward. The
    // timer is added to the blackout's info.
    Push("story", thenPush("general_blackout", thenPush("story", thenPush("reward", {})).Add("KEY_TIMER", 1.5f)));
    PressBack();
    // The second that `PressBack` waits is not enough to end a blackout of 1.5 seconds, so it is
    // still on top here.
    EXPECT_THAT(GetStack(), ElementsAre(home, "mail", "general_blackout"));
    RunSeconds(1.5);
    EXPECT_THAT(GetStack(), ElementsAre(home, "mail", "story"));
    PressBack();
    EXPECT_THAT(GetStack(), ElementsAre(home, "mail", "reward"));
}

TEST_F(ScreenStackTest, HomeStepsRunInTurnAndALateAnswerEndsNoOther) {
    std::vector<std::shared_ptr<Step>> steps;
    // Step 3 refuses to show, and the steps after it must still get their turn.
    for (int i = 0; i < 7; ++i) steps.push_back(AddStep(std::to_string(i), {}, i != 3));
    Push("tip");
    // Step 0 answers twice. The second answer comes when step 1 is already running and must not
    // end it.
    for (const int answered : {0, 0, 1, 2, 3, 4, 5}) steps[answered]->NoticeComplete();
    Settle();
    // The tip was pushed before the answers but has left no line yet, as it waits for step 6.
    EXPECT_THAT(trace, ElementsAre("0", "1", "2", "3", "4", "5", "6"));
    steps[6]->NoticeComplete();
    Settle();
    EXPECT_THAT(GetStack(), ElementsAre(home, "tip"));
}

TEST_F(ScreenStackTest, SameNoticeIsDroppedWhileShownAndReplacedWhileWaiting) {
    Screens().QueuePush("mail", ScreenInfo().Add("n", 1));
    Screens().QueuePush("mail", ScreenInfo().Add("n", 2));
    Screens().QueuePush("reward", ScreenInfo().Add("n", 3));
    Push("reward", ScreenInfo().Add("n", 4));
    // The first mail is already being shown, so the second request is dropped and n stays 1. The
    // reward was still waiting, so its second request replaces the first and n becomes 4.
    EXPECT_EQ(Screens().TopScreen()->GetInfoParam().Get<int>("n"), 1);
    PressBack();
    EXPECT_THAT(GetStack(), ElementsAre(home, "reward"));
    EXPECT_EQ(Screens().TopScreen()->GetInfoParam().Get<int>("n"), 4);
}

TEST_F(ScreenStackTest, TheFirstScreenOfAVisitCanBeAskedForAgainFromALaterOne) {
    Push("mail", ScreenInfo().Add("n", 1));
    Push("reward");
    Screens::OpenAgain("mail", ScreenInfo().Add("n", 2));
    Screens::OpenAgain("mail", ScreenInfo().Add("n", 3));
    Settle();
    // The mail was at the bottom of the visit and is moved to the top, not stacked twice.
    EXPECT_THAT(GetStack(), ElementsAre(home, "reward", "mail"));
    EXPECT_EQ(Screens().TopScreen()->GetInfoParam().Get<int>("n"), 2) << "the second of two taps does not count";
    PressBack();
    EXPECT_THAT(GetStack(), ElementsAre(home, "reward"));
    PressBack();
    EXPECT_THAT(GetStack(), ElementsAre(home, "mail"));
    // The way back leads through the reward to the earlier visit of the mail, with the info of
    // that visit: 1 and not 2.
    EXPECT_EQ(Screens().TopScreen()->GetInfoParam().Get<int>("n"), 1);
    PressBack();
    ExpectAllAtRest();

    for (const char* name : {"mail", "reward", "mail"}) {
        Screens::OpenAgain(name, {});
        Settle();
    }
    // Both pops are queued before either has run. That counts as leaving for good, so the history
    // brings no screen back.
    for (int i = 0; i < 2; ++i) Screens().QueuePop();
    Settle();
    EXPECT_THAT(GetStack(), ElementsAre(home)) << "who leaves all at once is not led back";
    ExpectAllAtRest();
}

TEST_F(ScreenStackTest, NoticeThatWaitedForItsContextGoesFirst) {
    const auto first = AddStep("first");
    AddStep("plain");
    const auto entered = AddStep("entered", GameNoticeTriggerContext::MainMenuEnter);
    AddStep("in battle", GameNoticeTriggerContext::PuzzleEnter);
    // The notice bound to this context now overtakes "plain", which was queued earlier. The one
    // for the battle keeps waiting and never enters the trace.
    Notices().SetContextAsActive(GameNoticeTriggerContext::MainMenuEnter);
    for (int i = 0; i < 3; ++i) Notices().GenericCompleteCallback();
    EXPECT_THAT(trace, ElementsAre("first", "entered", "plain"));
}

TEST_F(ScreenStackTest, TheStoreHoldsExactlyTheNoticesThatAreStillToCome) {
    // Keeps bare addresses for comparison only; the notices are owned elsewhere.
    struct Store : Component, INoticeStore {
        std::set<const BasicNoticeNode*> nodes;
        void AddNotice(BasicNoticeNode::Pointer node) override { nodes.insert(node.get()); }
        void RemoveNotice(const BasicNoticeNode& node) override { nodes.erase(&node); }
    };
    const Ref<Store> store = SceneObject::Create("Store")->AddComponent<Store>();
    const auto showing = AddStep("showing");
    const auto replaced = AddStep("twice");
    const auto replacement = AddStep("twice");
    // A notice stays in the store while it is showing. A waiting one is taken out when another
    // with the same ID replaces it.
    EXPECT_THAT(store->nodes, testing::UnorderedElementsAre(showing.get(), replacement.get()));
    for (const char* name : {"one", "other"}) FunctionNoticeNode::CreateGenericFunctionNotice(name, [] {});
    // The two steps from above and the two functions with different names.
    EXPECT_EQ(store->nodes.size(), 4u);
    Notices().ClearAll();
    EXPECT_THAT(store->nodes, testing::IsEmpty());
}

TEST_F(ScreenStackTest, FunctionNoticeEndsWithTheLastScreenOpenedUnderIt) {
    // With true as the last argument, the notice lasts as long as the screens that opened while it
    // ran, and not just for the call.
    FunctionNoticeNode::CreateGenericFunctionNotice(
        "mail", [] { Screens().QueuePush("mail"); }, true);
    // The claim opens while the function notice is still running, so it prolongs that notice even
    // though the function never asked for it.
    Push("claim");
    int calls = 0;
    FunctionNoticeNode::CreateGenericFunctionNotice("count", [&] { ++calls; });
    Screens().GetScreen("mail")->CloseScreen();
    Settle();
    EXPECT_THAT(GetStack(), ElementsAre(home, "claim")) << "a screen closes itself, not the top one";
    // The mail that the function opened has gone, but the claim is still up, so the counting
    // notice has to wait on.
    EXPECT_EQ(calls, 0);
    PressBack();
    EXPECT_EQ(calls, 1);
    EXPECT_THAT(GetStack(), ElementsAre(home));
    ExpectAllAtRest();
}

TEST_F(ScreenStackTest, PushesDuringAnOutroAreAllKeptAndPopsCountThoseQueued) {
    Screens().QueuePush("mail", {}, true);
    RunFrames(2);
    // Two frames in, the change is under way and input is blocked. The next push falls into this
    // moment and must not be lost.
    EXPECT_TRUE(QelTouchInputModule::IsInputBlocked());
    Screens().QueuePush("reward", {}, true);
    Settle();
    EXPECT_THAT(GetStack(), ElementsAre(home, "mail", "reward"));

    // All three pops are asked for before the first has run. Each returns the screen that will be
    // on top by then, so the fourth finds nothing left.
    for (const char* name : {"reward", "mail", home}) EXPECT_EQ(Screens().QueuePop()->GetTemplateShortName(), name);
    EXPECT_FALSE(Screens().QueuePop());
    Settle();
    EXPECT_THAT(GetStack(), IsEmpty());
}

TEST_F(ScreenStackTest, StackedScreenMovesToTheTopAndTakesTheBackKey) {
    for (const char* name : {"mail", "reward", "mail", "mail"}) Screens().QueuePush(name, {}, true);
    RunSeconds(2);
    EXPECT_THAT(GetStack(), ElementsAre(home, "reward", "mail"));
    // The second request for the mail moves the existing screen up, so it gets focus and another
    // push but no second setup. The last request finds it on top already and only pushes again.
    EXPECT_THAT(trace, ElementsAre("mail setup", "mail push", "reward setup", "reward push", "mail focus", "mail push",
                                   "mail push"));
    PressBack();
    PressBack();
    // The first Back closes the mail and the second the reward. The mail had been below the reward
    // before it was moved, so it returns.
    EXPECT_THAT(GetStack(), ElementsAre(home, "mail")) << "the history brings back what was taken from under";
}

TEST_F(ScreenStackTest, WarmedScreenIsKeptAndItsNoticeStillEnds) {
    Screens().WarmupScreen("mail");
    Push("mail");
    // Kept for comparison: the later push must show this same object again.
    const Ref<UIScreen> mail = Screens().TopScreen();
    PressBack();
    ExpectAllAtRest();
    Push("mail");
    EXPECT_EQ(Screens().TopScreen(), mail);
    // The only setup was done by the warm-up; neither of the two pushes made the screen anew.
    EXPECT_EQ(std::ranges::count(trace, "mail setup"), 1);
    PressBack();
    EXPECT_THAT(GetStack(), ElementsAre(home));
}

TEST_F(ScreenStackTest, NoMishapLeavesInputBlockedOrTheQueueStuck) {
    // Each entry upsets the manager in its own way: failing routines, a screen destroyed from
    // outside, clearing at awkward moments, a broken setup or a broken notice. All are held to the
    // same checks in the loop below, so a new case needs only a new entry that leaves home as the
    // sole screen.
    const std::function<void()> mishaps[] = {
        [] { Screens().QueuePush("mail", ScreenInfo().Add("failsToPush", true)); },
        [] {
            Push("mail", ScreenInfo().Add("failsToPop", true));
            PressBack();
        },
        [] {
            Push("mail");
            Destroy(Screens().TopScreen()->GetObject());
        },
        [] {
            Screens().QueuePush("mail");
            // Clears before the mail has fully arrived.
            RunFrames(2);
            Screens().ForceClearQueue();
        },
        [] {
            Screens().QueuePush("mail");
            // Clears once the mail is in the stack, perhaps with its intro still running.
            ASSERT_TRUE(RunUntil([] { return Screens().GetScreenCount() == 2; }));
            Screens().ForceClearQueue();
        },
        [] {
            Push("mail");
            Screens().TopScreen()->CloseScreen();
            // Clears while the mail is busy closing.
            ASSERT_TRUE(RunUntil([] { return Screens().IsScreenBusy(); }));
            Screens().ForceClearQueue();
        },
        [] {
            FakeScreen::inSetup = [](UIScreen&) { Throw("broken"); };
            Screens().QueuePush("mail");
        },
        [] {
            // The screen asks to be closed before its own push has begun.
            FakeScreen::inSetup = [](UIScreen& screen) { screen.Close(); };
            Screens().QueuePush("mail");
        },
        [] {
            const auto shown = AddStep("shown");
            // The answer comes while the step is still waiting, so the queue must not stop at it
            // later.
            AddStep("answered before its turn")->NoticeComplete();
            shown->NoticeComplete();
        },
        [] { UIScreenNoticeNode::CreateUIScreenNotice("no such screen"); },
        [] {
            FunctionNoticeNode::CreateGenericFunctionNotice(
                "broken", [] { Throw("broken"); }, true);
        },
    };
    const LogCapture log;
    for (const auto& mishap : mishaps) {
        // Names the failing case by its index in the table.
        SCOPED_TRACE(&mishap - mishaps);
        mishap();
        Settle();
        EXPECT_THAT(GetStack(), ElementsAre(home));
        ExpectAllAtRest();
        // Opening and closing another screen proves that the queue still works after the mishap.
        Push("reward");
        PressBack();
        EXPECT_THAT(GetStack(), ElementsAre(home)) << "and the history does not bring it back";
    }
    EXPECT_THAT(log.errors, Contains(HasSubstr("Can't find prefab no such screen")));
}

TEST_F(ScreenStackTest, AScreenThatMadeWayComesBackHoweverTheOnesAboveItGo) {
    // Each way removes the top screen of home, map, mail, reward under different conditions.
    // Whichever it is, the mail that was hidden beneath must be visible again in the end.
    const std::function<void(UIScreen&)> ways[] = {
        [](UIScreen& top) {
            top.Close();
            // The popup is asked for in the same moment, so the mail has to return beneath a
            // screen that is on its way.
            Screens().QueuePush("claim");
        },
        [](UIScreen& top) {
            top.Close();
            // The mail is asked for by name while it would be coming back anyway.
            Screens().QueuePush("mail", {}, true);
        },
        [](UIScreen& top) {
            top.Close();
            // The screen under the mail goes at the same time as the one above it.
            Screens().GetScreen(map)->Close();
        },
        [](UIScreen& top) {
            Push("claim");
            // The reward closes from beneath a popup, so it is no longer on top when it goes.
            top.CloseScreen();
        },
        [](UIScreen& top) {
            // Without an intro there is no tween to bring the mail's alpha back up, yet it must
            // not stay invisible.
            Screens().GetScreen("mail")->introTween = nullptr;
            top.CloseScreen();
        },
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(&way - ways);
        for (const char* name : {map, "mail", "reward"}) Push(name);
        way(*Screens().TopScreen());
        Settle();
        EXPECT_GT(GetAlpha("mail"), 0.99f);
        // Returns to home, so that the next way starts from the same stack.
        Screens().QueuePopToScreen<Fake<0>>();
        Settle();
    }
}

TEST_F(ScreenStackTest, TwoNamesOfOneClassShareTheScreenAndItsNotice) {
    // "outbox" has no fake of its own and leads to the mail's class. Pushing it turns the open
    // mail into the outbox instead of adding a screen, so the stack holds three screens and not
    // four.
    for (const char* name : {"mail", "outbox", "claim"}) Push(name);
    EXPECT_THAT(GetStack(), ElementsAre(home, "outbox", "claim"));
}

TEST_F(ScreenStackTest, APushDuringItsOwnOutroCallsTheCloseOff) {
    Push("mail");
    Screens().TopScreen()->CloseScreen();
    // This reaches the mail in the middle of its outro. The screen must end fully visible, and one
    // press of Back must be enough to close it.
    Screens().QueuePush("mail", {}, true);
    Settle();
    EXPECT_EQ(GetAlpha("mail"), 1);
    PressBack();
    ExpectAllAtRest();
}

TEST_F(ScreenStackTest, APopupLiesAboveAScreenThatHidesTheBarsAndOnlyThen) {
    SceneObject::Create("Bars")->AddComponent<FakeBars>();
    // Warming the popup makes its canvas available before the first push, and the same canvas
    // serves both visits.
    Screens().WarmupScreen("claim");
    const Ref<Canvas> popup = Screens().GetScreen<Fake<2>>()->GetComponent<Canvas>();
    Push("story");
    Push("claim");
    EXPECT_EQ(popup->GetSortingLayer(), "UI Menus");
    // Above the story the popup changes its layer and its order rises by 100, from 2 to 102. Both
    // must be taken back once it opens over home.
    EXPECT_EQ(popup->GetSortingOrder(), 102);
    PressBack();
    PressBack();
    Push("claim");
    EXPECT_EQ(popup->GetSortingLayer(), "Default");
    EXPECT_EQ(popup->GetSortingOrder(), 2);
}

TEST_F(ScreenStackTest, TheBarsHearOfAScreenWhenItOpensAndNotWhileItWaits) {
    const auto bars = SceneObject::Create("Bars")->AddComponent<FakeBars>();
    const auto step = AddStep("step");
    Push("mail");
    // The push has been made, but the step still holds the queue, so the bars must not react yet.
    EXPECT_THAT(bars->opened, IsEmpty());
    step->NoticeComplete();
    Settle();
    EXPECT_THAT(bars->opened, ElementsAre("mail"));
}

TEST_F(ScreenStackTest, AnAnswerAfterTheSceneChangeDoesNotCompleteItsNotice) {
    std::optional<Outcome> outcome;
    const auto step = std::make_shared<Step>();
    // The completion tells an answer apart from a notice that was thrown away.
    step->PopulateAndContinue({.ID = "step", .onNoticeComplete = Completion([&](Outcome how) { outcome = how; })});
    Screens().ClearStackImmediate(UIManager::NextScene::Other);
    step->NoticeComplete();
    RunFrames();
    // The change of scene dropped the notice, so the answer that follows must not turn the outcome
    // into Done.
    EXPECT_EQ(outcome, Outcome::Dropped);
}

TEST_F(ScreenStackTest, ARebuildEndsWithAForcedClearAndWithItsScene) {
    const auto indicator = SceneObject::Create("indicator")->AddComponent<FakeIndicator>();
    for (const bool isForced : {true, false}) {
        Push("mail");
        Screens().ClearStackImmediate(UIManager::NextScene::Battle);
        // The rebuild needs home in place before it can stack the earlier screens on it.
        Screens().QueuePush(home, {}, true);
        Settle();
        Screens().RecoverPreviousScreens();
        ASSERT_TRUE(indicator->isDark);
        // The two ways to break off a rebuild. The check follows without a frame in between, so
        // the dark panel must go at once.
        isForced ? Screens().ForceClearQueue() : Screens().ClearStackImmediate(UIManager::NextScene::Other);
        EXPECT_FALSE(indicator->isDark || Screens().IsMenuRecoveryInProgress());
    }
}

TEST_F(ScreenStackTest, NoticeWithNothingToShowIsLogged) {
    const LogCapture log;
    AddStep("forgotten");
    RunSeconds(25);
    // Nobody answers the step, which is reported once and not again during the 25 seconds.
    EXPECT_THAT(log.warnings, ElementsAre(HasSubstr("forgotten")));
}

TEST_F(ScreenStackTest, SceneChangeStartsNoFurtherNoticeAndTheMenusComeBack) {
    const auto indicator = SceneObject::Create("indicator")->AddComponent<FakeIndicator>();
    Push(event, ScreenInfo().Add("Quest", 7));
    Push(map);
    Push("reward");
    AddStep("never");
    Screens().ClearStackImmediate(UIManager::NextScene::Battle);
    Settle();
    EXPECT_THAT(GetStack(), IsEmpty());
    EXPECT_EQ(std::ranges::count(trace, "never"), 0);

    // The rebuild is asked for before home exists, so it has to wait for the push on the next
    // line. Naming the map as the last screen to restore leaves out the reward that lay above it.
    Screens().RecoverPreviousScreens(map);
    Screens().QueuePush(home, {}, true);
    EXPECT_TRUE(indicator->isDark);
    RunSeconds(2);
    EXPECT_THAT(GetStack(), ElementsAre(home, event, map));
    // The event was opened with Quest 7 and comes back with that number as its TargetQuest.
    EXPECT_EQ(Screens().TopScreen()->GetInfoParam().Get<int>("TargetQuest"), 7);
    EXPECT_FALSE(indicator->isDark);
}

TEST_F(ScreenStackTest, RebuildPassesOverAScreenThatNeverComes) {
    Push("mail");
    Push("reward");
    Screens().ClearStackImmediate(UIManager::NextScene::Battle);
    Screens().QueuePush(home, {}, true);
    // This step is never answered, so the pushes of the rebuild can't get through.
    AddStep("blocks the queue");
    const LogCapture log;
    Screens().RecoverPreviousScreens();
    // The rebuild has to give up on the mail and then on the reward by itself, both within 12
    // seconds.
    EXPECT_TRUE(RunUntil([] { return !Screens().IsMenuRecoveryInProgress(); }, 12));
    EXPECT_THAT(log.warnings, testing::IsSupersetOf({HasSubstr("mail did not"), HasSubstr("reward did not")}));
}

TEST_F(ScreenStackTest, ListGivesTitlesAndGatedPaths) {
    EXPECT_EQ(UITemplates::GetTitle("mail"), "!!MAIL");
    EXPECT_EQ(UITemplates::GetPath("claim"), "fakes/claim");
    FeatureGateDataManager::Instance().LoadText(R"([{"id": "city", "a": true}, {"id": "resurrect", "a": true}])");
    // With these gates open, the list gives the same name another template.
    EXPECT_EQ(UITemplates::GetPath("claim"), "fakes/tip");
    // The gates belong to a shared instance and would otherwise stay open for the tests that
    // follow.
    FeatureGateDataManager::Instance().Unload();
}

TEST(TemplateListTest, AMalformedRowCostsOnlyItself) {
    const Hold list = Assets::AddRoot(Assets::GetProjectFolder() / "tests/ui/framework/screens/malformed");
    // The list is looked up through services of the world, and this test has no fixture to provide
    // one.
    const World world;
    const LogCapture log;
    EXPECT_EQ(UITemplates::GetPath("last"), "screens/last");
    // Rows before and after the bad ones are both still found, and each of the four bad rows logs
    // one error.
    EXPECT_EQ(UITemplates::GetPath("first"), "screens/first");
    EXPECT_EQ(log.errors.size(), 4);
}

TEST(ScreenHistoryTest, SavesBackToTheEarlierVisitOfTheNewestScreen) {
    ScreenHistory history;
    for (const char* name : {"a", "b", "c", "b"}) history.Record(name, {});
    history.SaveForBattle();
    const auto named = [](const char* name) { return testing::Field(&ScreenHistory::Entry::screenShortName, name); };
    // The newest screen is b. Saving goes back to just after its earlier visit, so of a, b, c, b
    // only c and b are kept.
    EXPECT_THAT(history.TakeSaved(""), ElementsAre(named("c"), named("b")));
    // Taking the saved screens empties them, so a second rebuild can't repeat the first. The
    // history itself remains, which lets the next line save again.
    EXPECT_THAT(history.TakeSaved(""), IsEmpty());
    // Without the screen that is asked for, the one that began the battle stays closed.
    history.SaveForBattle();
    EXPECT_THAT(history.TakeSaved("map"), ElementsAre(named("c")));
}

TEST(ScreenInfoTest, TypesAreExactButForEnumsAndTexts) {
    ScreenInfo info;
    // The entries are added through a copy and read from the original below, so copies share their
    // contents.
    ScreenInfo(info).Add("key", Key::Enter).Add("text", "hi").Add("share", 0.5f);
    // An enum may be read as a number, while a float is not converted to an int.
    EXPECT_EQ(info.Get<int>("key"), static_cast<int>(Key::Enter));
    EXPECT_EQ(info.Get<std::string>("text"), "hi");
    EXPECT_EQ(info.TryGet<int>("absent"), 0);
    EXPECT_THROW(info.Get<int>("share"), std::runtime_error);
    // Adding never overwrites and replacing never creates, so a mistyped key is noticed at once.
    EXPECT_THROW(info.Add("text", 1), std::runtime_error);
    EXPECT_THROW(info.Replace("absent", 1), std::runtime_error);
}

TEST_F(ScreenStackTest, PersistingNoticeIsReadBackByItsType) {
    const auto node = std::make_shared<UIScreenNoticeNode>("mail", ScreenInfo().Add("page", 2));
    node->PopulateAndContinue(
        {.ID = "saved", .shouldNoticePersist = true, .triggerContext = GameNoticeTriggerContext::MainMenuEnter});
    JsonObject json = node->Serialize();
    EXPECT_EQ(json.at("ScreenInfoDict").at("page"), 2);
    // Reading the JSON back and writing it again gives the same text, so nothing is lost on the
    // way.
    EXPECT_EQ(BasicNoticeNode::Deserialize(json)->Serialize(), json);
    json["Type"] = "NoSuchKind";
    // A type that is not known gives null instead of throwing.
    EXPECT_EQ(BasicNoticeNode::Deserialize(json), nullptr);
    // A step that was not marked as persisting writes nothing.
    EXPECT_THAT(AddStep("passing")->Serialize(), IsEmpty());
}

TEST_F(ScreenStackTest, ALowEndDeviceShowsTheIndicatorBeforeItMakesAScreen) {
    const Ref<FakeIndicator> indicator = SceneObject::Create("Indicator")->AddComponent<FakeIndicator>();
    QelLODManager::SetLowEndForced(true);
    Screens().QueuePush("mail");
    ASSERT_TRUE(RunUntil([&] { return indicator->isShown; }));
    // The indicator is up before the mail has even been set up, so it can cover the time that
    // making the screen takes.
    EXPECT_THAT(trace, IsEmpty());
    Settle();
    EXPECT_THAT(trace, Contains("mail push"));
    EXPECT_FALSE(indicator->isShown);
}

}  // namespace
