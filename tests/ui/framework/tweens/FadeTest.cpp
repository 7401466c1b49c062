/*
 * Checks fades that are interrupted part way: by a call to fade back, by a change of wish, or by
 * the object being switched off. Objects are shown from JSON, orders are given while a fade is
 * running, time is run on, and then the alpha or the object's presence is read. Expected values
 * lie well inside a fade or just past its end, so changing a duration means changing the waits
 * around it.
 */
#include "engine/canvas/CanvasGroup.h"
#include "support/PlayTest.h"
#include "ui/framework/tweens/CanvasFader.h"
#include "ui/framework/tweens/Visibility.h"

namespace {

using FadeTest = PlayTest;

float GetAlpha(Ref<SceneObject> object) {
    return object->GetComponent<CanvasGroup>()->GetAlpha();
}

TEST_F(FadeTest, ACanvasComesBackAsItWasEvenWhenSwitchedOffMeanwhile) {
    const Ref<SceneObject> plain = Show("{}");
    const Ref<SceneObject> dimmed = Show(R"({"groupAlpha": 0.5})");
    for (const auto canvas : {plain, dimmed}) canvas->AddComponent<CanvasFader>()->FadeStart(1);
    RunSeconds(0.5);
    // Half of a one second fade has passed, and it scales the group's own alpha: 0.5 * (1 - 0.5) =
    // 0.25.
    EXPECT_NEAR(GetAlpha(dimmed), 0.25, 0.02);

    for (const auto canvas : {plain, dimmed}) canvas->GetComponent<CanvasFader>()->FadeBackIn(0.1f);
    dimmed->SetActive(false);
    RunSeconds(1);
    // Switched off during its way back, the canvas must still hold exactly the 0.5 it was shown
    // with.
    EXPECT_EQ(GetAlpha(dimmed), 0.5);
    // This canvas was described without a group, so none may be left behind, and neither may a
    // fader.
    EXPECT_FALSE(plain->GetComponent<CanvasGroup>());
    EXPECT_FALSE(screen->GetComponentInChildren<CanvasFader>());
}

TEST_F(FadeTest, AFadeTurnsRoundWhereItIsAndYieldsToASwitch) {
    const Ref<SceneObject> target = Show("{}");
    const Ref<FadeVisibility> fader = FadeVisibility::InitFader(*target, *target, nullptr, 1);
    // Handed a fader that exists, the call gives back that one.
    EXPECT_EQ(FadeVisibility::InitFader(*target, *target, fader), fader);

    fader->SetVisible(false);
    RunSeconds(0.5);
    fader->SetVisible(true);
    // No frame runs between the turn and this check, so a jump to either end would show here.
    EXPECT_NEAR(GetAlpha(target), 0.5, 0.03);
    RunSeconds(1.1);
    EXPECT_EQ(GetAlpha(target), 1);

    fader->SetVisible(false);
    RunSeconds(1.1);
    EXPECT_FALSE(target->IsActiveSelf());
    fader->SetVisible(true);
    // The fade in has just begun; when its second is over it must not switch the target on again.
    fader->SetTargetActive(false);
    RunSeconds(1.1);
    EXPECT_FALSE(target->IsActiveSelf());
}

TEST_F(FadeTest, TheLastWishWinsOverATweenUnderWay) {
    const auto visibility = Show(R"({"class": "TweenVisibility", "children": [
        {"id": "target", "name": "content", "groupAlpha": 1},
        {"id": "showTween", "style": "screenIntro"}, {"id": "hideTween", "style": "screenOutro"}]})")
                                ->GetComponent<TweenVisibility>();
    // The hide is recalled before a frame has run, so the content must still be there 0.3 seconds
    // later.
    visibility->SetVisible(false);
    visibility->SetVisible(true);
    Play("wait 0.3 \n expect value content alpha 1");
    visibility->SetVisible(false);
    Play("expect exists content \n wait 0.3 \n expect gone content");
}

TEST_F(FadeTest, AGroupFollowsItsToggle) {
    Show(
        R"({"name": "Switch", "toggle": "On", "class": "ToggleCanvasGroups", "children": [{"id": "canvasGroup", "groupAlpha": 1}]})");
    Play("frames 1 \n expect value canvasGroup alpha 0 \n tap Switch \n wait 0.1");
    Play("expect value canvasGroup alpha between 0.2 0.8 \n wait value canvasGroup alpha 1");
}

}  // namespace
