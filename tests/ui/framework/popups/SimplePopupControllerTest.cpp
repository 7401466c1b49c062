/*
 * Plays the popup controller through its calls and through simulated taps, keys and frames, and
 * checks which popup is up and which callbacks ran. The callbacks append to `heard`, so one string
 * comparison covers both whether they ran and in what order; `neighbours->asked` records the
 * requests to other features in the same way. A button's callback and the next popup come only
 * after the closing one has hidden, so a closing tap is followed by a wait before anything is
 * checked.
 */
#include "engine/canvas/Canvas.h"
#include "engine/scene/World.h"
#include "engine/widgets/ScrollView.h"
#include "ui/framework/popups/PopupTest.h"
#include "ui/framework/widgets/QelButton.h"

namespace {

using SimplePopupControllerTest = PopupTest;
using enum PopupPriority;

// Makes the controller believe that a battle's pause menu is open; tests add it only once they
// need that state, because it changes what Back does from then on.
struct PausedBattle : Component, IBattlePause {
    bool IsPauseMenuOpen() const override { return true; }
    void OnClickSettingsButton() override { ++settingsOpened; }
    int settingsOpened = 0;
};

TEST_F(SimplePopupControllerTest, PopupsComeByPriorityAndADisplacedOneKeepsItsPlace) {
    // Priority None means not shown at all: the loop below never meets this title, and nothing is
    // left active after it.
    popups->ShowMessage({.title = "never", .priority = None});
    popups->ShowMessage("first", "", Say("first"));
    popups->ShowMessage("second", "");
    // The error displaces "first", which goes back ahead of "second" instead of behind it. With
    // the quit popup ranking between, the order is error, quit, first, second.
    popups->ShowServerErrorMessage("error", "");
    popups->ShowMessage({.title = "quit", .priority = QuitButton});
    for (const char* title : {"error", "quit", "first", "second"}) {
        EXPECT_EQ(GetShownTitle(), title);
        Play("tap buttonOK \n wait 0.3");
    }
    EXPECT_FALSE(popups->IsActive());
    EXPECT_EQ(heard, "first;");
    EXPECT_FALSE(InputLock::IsLocked() || InputLock::IsBypassed());
}

TEST_F(SimplePopupControllerTest, AnErrorDuringTheHideWaitsForItAndTheCallbackComesLast) {
    // The callback writes down the title that is up when it runs, so "error" in `heard` proves
    // that it ran after the next popup had taken over.
    popups->ShowPrompt("prompt", "", [this] { heard += GetShownTitle(); });
    Play("tap buttonYes");
    popups->ShowServerErrorMessage("error", "");
    // A second answer during the hide must change nothing; the prompt has already been answered
    // with Yes.
    popups->OnClickNo();
    EXPECT_EQ(GetShownTitle(), "prompt");
    RunSeconds(1);
    EXPECT_EQ(heard, "error");
    Play("tap buttonOK \n wait 0.3");
    EXPECT_FALSE(popups->IsActive());
}

TEST_F(SimplePopupControllerTest, TheBackKeyPressesTheFittingButton) {
    using Operation = SimplePopupController::Handle (SimplePopupController::*)(PopupData);
    // Shows one popup with a distinct word on each button and returns the word that Back produced.
    // Back is pressed twice, 1.2 seconds apart, yet no case may yield more than one word.
    const auto pressBack = [this](Operation show, PopupData popup) {
        popup.positiveCallback = Say("yes");
        popup.negativeCallback = Say("no");
        popup.closeCallback = Say("close");
        const auto handle = std::invoke(show, *popups, popup);
        Play("key Back \n wait 1.2 \n key Back \n wait 0.3");
        // A popup that ignored Back is still up, so it is taken away by its handle before the next
        // case.
        popups->RemovePopup(handle);
        Play("wait 0.3 \n expect gone buttonYes");
        return std::exchange(heard, "");
    };
    EXPECT_EQ(pressBack(&SimplePopupController::ShowMessage, {}), "yes;");
    EXPECT_EQ(pressBack(&SimplePopupController::ShowMessage, {.ignoreBackButton = true}), "");
    EXPECT_EQ(pressBack(&SimplePopupController::ShowPrompt, {}), "no;");
    // A close button takes Back over from the No button.
    EXPECT_EQ(pressBack(&SimplePopupController::ShowPrompt, {.showClose = true}), "close;");
    EXPECT_EQ(pressBack(&SimplePopupController::ShowInputNoCancel, {}), "");
    // The component stays on the services, so this case has to be the last: with the pause menu
    // open, Back on a prompt means Yes.
    services->AddComponent<PausedBattle>();
    EXPECT_EQ(pressBack(&SimplePopupController::ShowPrompt, {}), "yes;");
}

TEST_F(SimplePopupControllerTest, WithNothingToGoBackFromTheKeyOffersToQuitOrOpensTheBattlesSettings) {
    Play("frames 1 \n key Back \n wait 0.3");
    EXPECT_EQ(GetShownTitle(), "!!QUIT_GAME_TITLE");
    // Back on the quit popup closes it again, so the next press starts from an empty screen, this
    // time with a battle.
    Play("key Back \n wait 0.3");
    const auto battle = services->AddComponent<PausedBattle>();
    Play("key Back \n wait 0.3");
    EXPECT_FALSE(popups->IsActive());
    EXPECT_EQ(battle->settingsOpened, 1);
}

TEST_F(SimplePopupControllerTest, ItAloneTakesInputEvenUnderALockAndLeavesOtherCanvasesAsTheyWere) {
    Show(R"({"name": "Below", "button": "", "at": [0, 500]})");
    // This canvas takes no hits before the popup comes. It must still take none afterwards, so the
    // controller may not simply switch all canvases on when it closes.
    const auto hiddenMenu = Build(R"({"canvas": 5, "hitTesting": false})")->GetComponent<Canvas>();
    const InputLock::Hold lock;
    popups->ShowMessage("", "", Say("ok"));
    RunSeconds(0.3);
    EXPECT_ANY_THROW(Play("expect reachable Below"));
    Play("tap buttonOK \n wait 0.3");
    EXPECT_EQ(heard, "ok;");
    EXPECT_FALSE(hiddenMenu->IsHitTesting());
    // The one lock left is the test's own hold; the popup has given back whatever it took.
    EXPECT_EQ(InputLock::GetLockInputCount(), 1);
}

TEST_F(SimplePopupControllerTest, TypingReplacesTheDefaultTextAndTheBackKeyClosesAnUntouchedDialog) {
    popups->ShowInput({.positiveCallback = [this] { heard += popups->GetInputValue(); },
                       .primaryInputConfig = {.defaultText = "Hello"}});
    // The result is "Hi" and not "HelloHi", since the first typing replaces the default text.
    Play("wait 0.5 \n type Hi \n key Enter \n wait 0.5");
    EXPECT_EQ(std::exchange(heard, ""), "Hi");
    popups->ShowInput({.negativeCallback = Say("no"), .primaryInputConfig = {.defaultText = "Hello"}});
    Play("wait 0.5 \n key Back \n wait 0.5");
    EXPECT_EQ(heard, "no;");
}

TEST_F(SimplePopupControllerTest, EnterConfirmsOnceAndTheTextOutlivesTheNextPopup) {
    const auto read = [this] { heard += popups->GetInputValue() + "+" + popups->GetSecondaryInputValue(); };
    popups->ShowInput({.positiveCallback = read,
                       .primaryInputConfig = {.characterLimit = 3},
                       .secondaryInputConfig = InputFieldConfig()});
    popups->ShowInput({.title = "next"});
    // Neither Enter confirms here. The last typing lands in the primary field, where the limit of
    // 3 cuts "abcd" to "abc"; the secondary field loses the emoji and keeps "xy".
    Play("tap inputField \n key Enter \n tap secondaryInputField \n type x😀y \n key Enter \n type abcd");
    popups->ShowServerErrorMessage("error", "");
    // The texts survive being displaced by the error. Two Enters confirm one popup only, or "next"
    // would be gone as well.
    Play("tap buttonOK \n tap inputField \n key Enter \n key Enter \n wait 1");
    EXPECT_EQ(heard, "abc+xy");
    EXPECT_EQ(GetShownTitle(), "next");
}

TEST_F(SimplePopupControllerTest, WhatIsNotChosenIsDroppedAndNoLockOutlivesTheScene) {
    // The completion adds a plus when its button was chosen and a minus when it was dropped
    // unused, so every listener must leave exactly one mark.
    const auto listen = [this](std::string name) {
        return Completion([this, name](Outcome outcome) { heard += name + (outcome == Outcome::Done ? "+" : "-"); });
    };
    popups->ShowPrompt("", "", listen("yes"), listen("no"));
    const auto removed = popups->ShowMessage("", "", listen("removed"));
    EXPECT_TRUE(popups->RemovePopup(removed));
    EXPECT_FALSE(popups->RemovePopup(removed));
    Play("tap buttonNo \n wait 0.3");
    // Removal drops its callback at once; for the prompt, the chosen answer runs before the other
    // one is dropped.
    EXPECT_EQ(std::exchange(heard, ""), "removed-no+yes-");

    // With the time scale at 0 the input lock is still held after 30 frames, so the services are
    // destroyed in the middle of it.
    const Hold pause = World::GetClock().HoldTimeScale(0);
    popups->ShowInputNoCancel({.positiveCallback = listen("name")});
    RunFrames(30);
    EXPECT_TRUE(InputLock::IsLocked());
    Destroy(services);
    RunFrames(2);
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_EQ(heard, "name-");
}

TEST_F(SimplePopupControllerTest, AQueuedMessageComesNextFrameAndOneThatWasSwitchedOffMakesWay) {
    popups->QueueMessage({.title = "first"});
    popups->QueueMessage({.title = "second"});
    EXPECT_FALSE(popups->IsActive());
    RunSeconds(0.3);
    EXPECT_EQ(GetShownTitle(), "first");
    // Switching the dialog off from outside counts as the end of its popup, so the queue moves on.
    services->FindByName("Modal")->SetActive(false);
    RunFrames(2);
    EXPECT_EQ(GetShownTitle(), "second");
}

TEST_F(SimplePopupControllerTest, AWarningReportsItsToggleAndALockedButtonSaysWhy) {
    popups->ShowWarning(
        {.positiveCallback = Say("yes"), .toggleCallback = [this](bool on) { heard += on ? "1" : "0"; }});
    popups->LockOKButton(true, MenuType::Store);
    Play("tap toggleButton \n tap buttonYes \n wait 0.3");
    EXPECT_EQ(neighbours->asked, "locked Store;");
    // The error comes between to show that the lock on the warning's button survives being
    // displaced: the second tap on Yes is refused too.
    popups->ShowServerErrorMessage("", "", Say("error"));
    Play("tap buttonOK \n wait 0.3 \n tap buttonYes \n wait 0.3");
    EXPECT_EQ(neighbours->asked, "locked Store;locked Store;");
    popups->LockOKButton(false);
    Play("tap buttonYes \n wait 0.3");
    popups->ShowWarning({});
    Play("expect value toggleButton isOn false");
    // The 1 is the tap on the toggle. The 0 comes without a second tap, before the error's own
    // word.
    EXPECT_EQ(heard, "10error;yes;");
}

TEST_F(SimplePopupControllerTest, ItEndsAHoldThatRepeatsBelowIt) {
    const auto more =
        Show(R"({"name": "More", "button": "+", "look": "ui/gesture-button", "repeatHoldTimeRange": 0.1})");
    more->GetComponent<QelButton>()->held.Connect(more.Get(), [this] {
        heard += "held;";
        popups->ShowMessage("That is all", "");
    });
    // The button repeats while held, so without the popup this hold would be heard many times.
    Play("hold More 1.5");
    EXPECT_EQ(heard, "held;");
}

TEST_F(SimplePopupControllerTest, AVeryLongTextScrollsAndTheNextStartsAtItsTop) {
    // Both messages are equally long and share one scroll view, so an offset left by the first
    // would show in the second.
    for (int i = 0; i < 2; ++i) popups->ShowMessage("Rules", "Start" + std::string(60, '\n') + "End");
    const Ref<ScrollView> view = services->FindByName("bodyScroll")->GetComponent<ScrollView>();
    Play("drag bodyScroll by 0 200");
    EXPECT_GT(view->GetOffset().y, 150);
    Play("tap buttonOK \n wait 0.5");
    EXPECT_NEAR(view->GetOffset().y, 0, 0.01);
}

TEST_F(SimplePopupControllerTest, APriceStandsOnTheButtonThatPaysIt) {
    // The fake knows an icon for "hard" only. A cost without an icon, like "unknown" below, falls
    // back to the plain Yes button.
    popups->ShowPrompt({.positiveCallback = Say("hard"), .cost = PopupData::Cost{"hard", 50}});
    Play("expect gone buttonYes \n tap buttonPurchase \n wait 0.3");
    popups->ShowPrompt({.positiveCallback = Say("plain"), .cost = PopupData::Cost{"unknown", 1}});
    Play("tap buttonYes \n wait 0.3");
    EXPECT_EQ(heard, "hard;plain;");
}

TEST_F(SimplePopupControllerTest, SomePopupsWaitForTheTutorial) {
    neighbours->isInTutorial = true;
    popups->ShowMessageAfterTutorial("later", "", false);
    RunFrames(5);
    EXPECT_EQ(GetShownTitle(), "none");
    neighbours->isInTutorial = false;
    RunFrames(2);
    EXPECT_EQ(GetShownTitle(), "later");
}

}  // namespace
