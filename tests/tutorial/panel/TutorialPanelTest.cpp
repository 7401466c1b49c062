#include "engine/input/Things.h"
#include "engine/scene/RectTransform.h"
#include "engine/widgets/Button.h"
#include "support/ProfileTest.h"
#include "tutorial/ITutorialPanel.h"
#include "tutorial/tables/TutorialState.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A screen with two plates, and a lesson about the first one.
class TutorialPanelTest : public ProfileTest {
protected:
    using Answer = ITutorialPanel::Answer;

    TutorialPanelTest() {
        for (const char* name : {"Target", "Other"}) {
            Button* button = screen->FindByName(name)->GetComponent<Button>().Get();
            button->onClick.Connect(button, [this, name] { log.push_back(name); });
        }
        const auto target = std::make_shared<TutorialTargets>(std::vector<std::string>{"Target"});
        holds.push_back(panel.Show(step, [this](Answer answer) { answers.push_back(answer); }));
        holds.push_back(panel.PointAt(target, {}, [this] { log.push_back("lesson"); }));
        holds.push_back(panel.Restrict(target, nullptr));
        RunFrames(30);
    }

    Ref<SceneObject> services = Build(R"({"use": "ui/services"})");
    Ref<SceneObject> plates = Show(R"({"children": [
        {"name": "Target", "button": "Here", "at": [0, 100]}, {"name": "Other", "button": "There", "at": [0, -100]}]})");
    ITutorialPanel& panel = Neighbour<ITutorialPanel>();
    TutorialState step;
    std::vector<Hold> holds;
    std::vector<std::string> log;
    std::vector<Answer> answers;
};

TEST_F(TutorialPanelTest, TheLessonGoesOnAfterTheTapHasDoneItsWork) {
    Play("tap Target");
    EXPECT_THAT(log, ElementsAre("Target", "lesson"));
    EXPECT_THAT(answers, IsEmpty());
}

TEST_F(TutorialPanelTest, TapsElsewhereAndTheBackKeyReachOnlyTheLesson) {
    EXPECT_FALSE(FindReach("Other").point);
    Play("tap 320 500 \n key Back");
    EXPECT_THAT(log, IsEmpty());
    EXPECT_THAT(answers, ElementsAre(Answer::TapElsewhere, Answer::Back));
}

TEST_F(TutorialPanelTest, TheOpeningFollowsItsThing) {
    screen->FindByName("Target")->GetRect().SetAnchoredPosition({120, 300});
    RunFrames(2);
    Play("tap Target");
    EXPECT_THAT(log, ElementsAre("Target", "lesson"));
}

TEST_F(TutorialPanelTest, ThePaperStaysPutWhileAPressedThingGrowsTowardsIt) {
    step.Text = "Tap it!";
    holds.push_back(panel.Show(step, {}));
    RunFrames(60);
    RectTransform& paper = services->FindByName("Balloon")->GetRect();
    const float height = paper.GetAnchoredPosition().y;
    RectTransform& target = screen->FindByName("Target")->GetRect();
    target.SetAnchoredPosition({0, height + (paper.GetSize().y + target.GetSize().y) / 2 + 18});
    RunFrames(60);
    ASSERT_EQ(paper.GetAnchoredPosition().y, height);
    screen->FindByName("Target")->GetTransform().SetLocalScale(Vec3(1.2f));
    RunFrames(60);
    EXPECT_EQ(paper.GetAnchoredPosition().y, height);
}

TEST_F(TutorialPanelTest, ThePaperMayCoverWhatTheStepBeforeWasAbout) {
    step.Text = "Well done!";
    const auto showPaper = [&] {
        holds.clear();
        holds.push_back(panel.Show(step, {}));
        RunFrames(60);
        return services->FindByName("Balloon")->GetRect().GetAnchoredPosition().y;
    };
    const float height = showPaper();
    screen->FindByName("Target")->GetRect().SetAnchoredPosition({0, height});
    holds.push_back(panel.Restrict(std::make_shared<TutorialTargets>(std::vector<std::string>{"Target"}), nullptr));
    RunFrames(60);
    EXPECT_EQ(showPaper(), height);
}

TEST_F(TutorialPanelTest, WhoWaitsForLongIsInvitedToTap) {
    step.PopupType = TutorialState::PopupTypeEnum::Dialog;
    step.Text = "Well?";
    holds.push_back(panel.Show(step, {}));
    RunSeconds(9);
    Play("expect gone TapHint \n wait 1.5 \n expect exists TapHint");
    holds.clear();
    Play("expect gone TapHint");
}

TEST_F(TutorialPanelTest, NothingIsLeftAfterTheHolds) {
    Play("expect exists Hand");
    holds.clear();
    Play("tap Other \n key Back");
    EXPECT_THAT(log, ElementsAre("Other"));
    EXPECT_THAT(answers, IsEmpty());
    Play("wait gone Hand");
}

}  // namespace
