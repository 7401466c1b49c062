/*
 * Exercises the toast queue by asking for toasts through static calls and watching the one toast
 * object they all share. Watch() steps frame by frame and notes each description as its toast
 * reaches full alpha, which gives the order of appearance and shows what was merged, held back or
 * dropped. The tests vary what stands in the way: blocks, input locks, the tutorial, open popups
 * and screens.
 */
#include "ui/framework/overlays/ToastController.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/text/Label.h"
#include "support/ScreenTemplate.h"
#include "ui/framework/popups/PopupTest.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

struct ResultShow : UIScreen {};
SCREEN("test_result_show", ResultShow);

class ToastControllerTest : public PopupTest {
protected:
    /// The descriptions of the toasts that come up in so many seconds.
    std::string Watch(double seconds) {
        std::string seen;
        bool wasHigh = false;
        // A toast is noted only on the frame where its alpha first reaches 1, so one that stays up
        // is counted once. Two toasts in a row are told apart because the alpha drops between
        // them; one already up at the start is noted at once.
        for (double time = 0; time < seconds; time += frameTime) {
            const bool isHigh = toast->IsActiveSelf() && toast->GetComponent<CanvasGroup>()->GetAlpha() == 1;
            if (isHigh && !wasHigh) seen += toast->FindByName("description")->GetComponent<Label>()->GetText() + ";";
            wasHigh = isHigh;
            RunFrames();
        }
        return seen;
    }

    Ref<ToastController> toasts = ToastController::Instance();
    Ref<SceneObject> toast = services->FindByName("Toast");
};

TEST_F(ToastControllerTest, OnlyEqualToastsMerge) {
    // The repeated "a" and "b" merge with those still waiting, though not adjacent. Three help
    // toasts become one with the plural text, and two steps of the same mission become one.
    for (const char* text : {"a", "b", "a", "b"}) ToastController::ShowSimpleText(text);
    for (int i = 0; i < 3; ++i) ToastController::ShowAllianceHelpReceived();
    for (const int progress : {1, 2}) ToastController::ShowMissionProgress("slams", progress, 5);
    // An unknown mission and an unknown config name are dropped without holding up the queue.
    ToastController::ShowMissionProgress("unknown", 1, 5);
    toasts->Show({.configName = "Unheard of"});
    EXPECT_EQ(Watch(20), "a;b;!!TOAST_HELP_DESC_MULTI;slams;");
    EXPECT_FALSE(toast->IsActiveSelf());
}

TEST_F(ToastControllerTest, ToastsWaitForLocksAndAreDroppedInTheFirstTutorial) {
    Hold block = toasts->Block();
    ToastController::ShowSimpleText("a");
    EXPECT_EQ(Watch(1), "");
    block.Release();
    EXPECT_EQ(Watch(1), "a;");
    {
        const InputLock::Hold lock;
        // Five seconds under the lock would be long enough for the toast to vanish if its time
        // kept running.
        RunSeconds(5);
    }
    RunSeconds(0.5);
    EXPECT_TRUE(toast->IsActiveSelf()) << "the time under a lock does not count";
    neighbours->isInTutorial = true;
    // It is dropped rather than postponed: nothing appears even after the tutorial flag is
    // cleared.
    ToastController::ShowSimpleText("b");
    RunSeconds(2);
    neighbours->isInTutorial = false;
    EXPECT_EQ(Watch(3), "");

    ToastController::ShowSimpleText("c");
    // Five rounds give 4 seconds without a lock and 1 with it. If each lock restarted the toast's
    // time instead of pausing it, the toast would still be up.
    for (int opened = 0; opened < 5; ++opened) {
        RunSeconds(0.8);
        const InputLock::Hold lock;
        RunSeconds(0.2);
    }
    EXPECT_FALSE(toast->IsActiveSelf()) << "it stays no longer for a player who opens one screen after another";
}

TEST_F(ToastControllerTest, NewsWaitUntilNoPopupAndNoShowIsOpenAndAreNotToldTwice) {
    AddScreenTemplate("test_result_show", R"({"frame": "whole-screen", "class": "ResultShow"})");
    popups->ShowMessage("Title", "Text");
    ToastController::ShowNews("news");
    ToastController::ShowSimpleText("answer");
    // The plain answer passes the open popup, while the news asked for before it stays queued
    // until the popup is closed.
    EXPECT_EQ(Watch(5), "answer;");
    Play("key Back");
    EXPECT_EQ(Watch(5), "news;");

    UIManager::Instance()->QueuePush("test_result_show");
    RunSeconds(1);
    // The second argument names a screen that already tells this news; as it is open, the toast is
    // discarded and does not show up after the screen closes.
    ToastController::ShowNews("The show says so.", "test_result_show");
    ToastController::ShowNews("It does not say this.");
    EXPECT_EQ(Watch(3), "");
    // The next scene tells what has found no moment in this one.
    toasts->GetObject().SetActive(false);
    UIManager::Instance()->TopScreen()->CloseScreen();
    RunSeconds(1);
    toasts->GetObject().SetActive(true);
    EXPECT_EQ(Watch(5), "It does not say this.;");
}

TEST_F(ToastControllerTest, StopHidesOneKindAndTheOthersGoOn) {
    ToastController::ShowInjuredWrestler();
    ToastController::ShowSimpleText("a");
    RunSeconds(1);
    // The first toast is up by now and "a" is waiting, so stopping that kind must let the queue
    // move on. Without a name, Stop() hides whatever is showing.
    toasts->Stop("InjuredWrestler");
    EXPECT_EQ(Watch(1), "a;");
    toasts->Stop();
    EXPECT_FALSE(toast->IsActiveSelf());
}

TEST_F(ToastControllerTest, OnlyAToastWithALinkTakesTaps) {
    ToastController::ShowSimpleText("plain");
    RunSeconds(0.5);
    // Play() throws when a step fails, so this passes only if taps cannot reach the plain toast.
    EXPECT_ANY_THROW(Play("expect reachable Toast"));
    toasts->Stop();
    ToastController::ShowSimpleText("linked", "grindle://dat.Action.alliance");
    Play("tap Toast");
    neighbours->isTargetOpen = true;
    Play("tap Toast");
    // Two taps leave a single entry, so the link is asked for just once.
    EXPECT_EQ(neighbours->asked, "link grindle://dat.Action.alliance;");
}

}  // namespace
