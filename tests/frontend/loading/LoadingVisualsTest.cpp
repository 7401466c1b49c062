/*
 * Plays the visuals that cover loading: the slide show of tips, the busy icon and the screen
 * fades. The fixture loads four tips, and Note makes completions that write their outcome to a
 * shared list, so the tests can check both that a call was answered and in which order. Time
 * passes only through Play and the Run functions, which let the fades proceed.
 */
#include "core/language/Language.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/templates/Templates.h"
#include "frontend/loading/BusyIcon3DController.h"
#include "frontend/loading/ScreenFades.h"
#include "frontend/loading/SlideShowController.h"
#include "support/PlayTest.h"
#include "support/TextTables.h"
#include "tutorial/tables/TipsData.h"

namespace {

class LoadingVisualsTest : public PlayTest {
protected:
    LoadingVisualsTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        // Two tips are of type AfterFTUE, one has no type and one is for fights. The tests count
        // on this mix and on the order of the numbers.
        TipsDataManager::Instance().LoadText(R"([
            {"TipID": "a", "TipNum": 1, "Title": "Belts", "TipsType": "AfterFTUE", "TipImage": "gems/red"},
            {"TipID": "b", "TipNum": 2, "Title": "Bells"},
            {"TipID": "c", "TipNum": 3, "Title": "Boots", "TipsType": "AfterFTUE"},
            {"TipID": "d", "TipNum": 4, "Title": "Pins", "TipsType": "BeforeFight"}])");
    }

    // Adds the bare name when the work is done and the name with " failed" on another outcome. The
    // completion keeps a pointer to the fixture, so it must not be answered after the test has
    // ended.
    Completion Note(std::string name) {
        return Completion(
            [this, name](Outcome how) { answers.push_back(how == Outcome::Done ? name : name + " failed"); });
    }

    TextTables tables;
    std::vector<std::string> answers;
};

// No tip is of either type asked for here, so the list falls back to a, b and c and leaves out d,
// which is for fights.
TEST_F(LoadingVisualsTest, ATypeWithoutTipsGetsAllButThoseOfFights) {
    EXPECT_EQ(TipsDataManager::Instance().GetTipsList(TipsType::Common).size(), 3u);
    EXPECT_EQ(TipsDataManager::Instance().GetTipsList(TipsType::BeforeFTUE).size(), 3u);
}

// Belts and Boots are the two tips of this type. Belts still stands after 9 seconds and Boots
// follows within 2 more. The second show goes on after Boots and so comes round to Belts.
TEST_F(LoadingVisualsTest, TheTipsOfATypeTakeTurnsAndTheNextShowGoesOnWithThem) {
    SlideShowController::Start(TipsType::AfterFTUE);
    Play(R"(wait 9
            expect text SlideShow/title Belts
            wait text SlideShow/title Boots within 2
            expect text SlideShow/tipNum 3)");
    SlideShowController::Stop();
    Play("wait gone SlideShow/title within 1");
    SlideShowController::Start(TipsType::AfterFTUE);
    Play("wait text SlideShow/title Belts within 1");
}

TEST_F(LoadingVisualsTest, EveryStopIsAnsweredAlsoWithoutTipsAndWhenANewShowCutsIn) {
    // Three stops that have nothing to fade out: no show at all, a show that has no tips, and one
    // that was already stopped.
    SlideShowController::Stop(Note("no show"));
    TipsDataManager::Instance().Unload();
    SlideShowController::Start(TipsType::Common);
    SlideShowController::Stop(Note("first"));
    SlideShowController::Stop(Note("second"));
    RunSeconds(1);
    // Taking the list out empties it, so the second half of the test sees only its own answers.
    EXPECT_THAT(std::exchange(answers, {}), testing::ElementsAre("no show", "first", "second"));

    SlideShowController::Start(TipsType::Common);
    RunSeconds(1);
    SlideShowController::Stop(Note("cut"));
    // Three frames are too short for the stop to finish, so the new show cuts into it. The pending
    // completion must then be answered as failed, and once.
    RunFrames(3);
    SlideShowController::Start(TipsType::Common);
    RunSeconds(1);
    EXPECT_THAT(answers, testing::ElementsAre("cut failed"));
    // The new show has to end fully opaque although it began in the middle of a fade.
    Play("expect value SlideShow/Sheet alpha 1");
}

TEST_F(LoadingVisualsTest, ANewFadeOfTheBusyIconReplacesTheOldOne) {
    const auto icon = Instantiate<BusyIcon3DController>("frontend/busy-icon");
    const Ref<CanvasGroup> group = icon->GetComponentInChildren<CanvasGroup>();
    RunFrames(2);
    EXPECT_NEAR(group->GetAlpha(), 0.6f, 0.01f);
    // Two frames after its creation the icon is near 0.6. A first fade that still ran beside the
    // new one would keep the alpha from resting at exactly 0.
    icon->EnableBusyIcon(false);
    RunFrames(5);
    EXPECT_EQ(group->GetAlpha(), 0);
    Play("expect gone alphaRoot");
}

// With a duration of 1 second there is no answer at 0.9, but there is one by 1.2. The animation is
// then still active, since the shade clears without another call.
TEST_F(LoadingVisualsTest, TheBackgroundBrightensByItselfAfterItWasDarkest) {
    const auto fade = Instantiate<GlobalBGScreenFadeController>("frontend/background-fade");
    fade->DarkenPanel(Note("darkest"), 1);
    RunSeconds(0.9);
    EXPECT_THAT(answers, testing::IsEmpty());
    ASSERT_TRUE(RunUntil([this] { return !answers.empty(); }, 0.3));
    EXPECT_TRUE(fade->IsAnimationActive());
    Play("wait gone Shade within 1");
}

TEST_F(LoadingVisualsTest, AFadedScreenTakesNoTapsUntilItIsBack) {
    Show(R"({"name": "Go", "button": "Go"})");
    const auto fade = Instantiate<ScreenFadeController>("frontend/screen-fade");
    fade->ShowBlackFade(Note("covered"));
    RunSeconds(0.5);
    // Play throws when an expectation fails, so the exception shows that the button is covered.
    EXPECT_THROW(Play("expect reachable Go"), std::runtime_error);
    fade->HideBlackFade(Note("back"));
    Play("wait reachable Go within 0.5");
    EXPECT_THAT(answers, testing::ElementsAre("covered", "back"));
}

}  // namespace
