/*
 * Runs a small door controller through the animator and checks its states, triggers, blends, clip
 * events and overrides, and at the end a clip player that has no states. Clip events call the
 * actions of a Listener beside the animator, and a Witness hears of its state from the controller.
 * Both write to one shared list, which the fixture clears before each test. The numbers expected
 * rest on frames of 1/60 second.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/ClipTarget.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "support/SceneTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by listeners and witnesses, since a Witness is made from its name in the controller and
// no test holds one to ask.
std::vector<std::string> heard;

class Listener : public Component, public ClipTarget {
public:
    // Clip events find their action by these names, so they have to match the names in the door's
    // events.
    void Describe(Fields& f) override { ACTIONS(f, Say, Count, Do); }
    void Say(std::string text) { heard.push_back(text); }
    void Count(int number) { heard.push_back(std::to_string(number)); }
    void Do() { deed(); }

    void BeginClip(size_t, const AnimationClip*, std::span<const std::string>) override {}
    void SampleClip(size_t, float, float, float) override {}
    void ShowPose() override {}
    // The only answer to the animator that a test changes; the other methods of the target do
    // nothing.
    bool IsHidden() const override { return isHidden; }

    std::function<void()> deed = [] {};
    bool isHidden = false;
};

class Witness : public StateBehaviour {
    void OnEnter(Animator&, const AnimatorStateInfo& state) override {
        heard.push_back(fmt::format("enter {}", state.name));
    }
    // The count is kept in the behaviour and told on exit, which shows that the same Witness lives
    // from entry to exit.
    void OnUpdate(Animator&, const AnimatorStateInfo&) override { ++updates; }
    void OnExit(Animator&, const AnimatorStateInfo&) override {
        heard.push_back(fmt::format("exit after {}", updates));
    }

    int updates = 0;
};
STATE_BEHAVIOUR(Witness);

class Opener : public Component {
public:
    void OnCreate() override {
        GetComponent<Animator>()->SetTrigger("Open");
        // Reads the trigger back at once, before the animator has run a frame.
        EXPECT_TRUE(GetComponent<Animator>()->GetBool("Open"));
    }
};
COMPONENT(Opener);

// States play the clip of their own name. The slide moves x from 0 to 60 in one second and raises
// two events at 0.5, Do before Say; ajar holds x at 20. A transition without conditions, as from
// slide to ajar, waits for the end of the clip. Both layers listen for the same trigger, and
// "watched" can be entered from any state.
constexpr std::string_view door = R"({"class": "Animator", "controller": {
    "clips": {
        "slide": {"tracks": [{"property": "position", "x": [[0, 0], [1, 60]]}],
                  "events": [{"time": 0.5, "name": "Do"}, {"time": 0.5, "name": "Say", "text": "half"}]},
        "ajar": {"tracks": [{"property": "position", "x": [[0, 20]]}]},
        "tick": {"loop": true, "length": 0.1, "events": [{"time": 0, "name": "Count", "int": 7}]}},
    "parameters": {"Open": "trigger", "Locked": false, "Wind": 0},
    "layers": [
        {"states": {
            "shut": {"transitions": [{"to": "slide", "when": ["Open", "!Locked"]}]},
            "slide": {"transitions": [{"to": "ajar", "blend": 1}]},
            "ajar": {}, "tick": {}, "watched": {"behaviours": ["Witness"]}},
         "fromAnyState": [{"to": "watched", "when": ["Wind > 2.5"]}]},
        {"states": {"dark": {"transitions": [{"to": "lit", "when": ["Open"]}]}, "lit": {}}}]}})";

class AnimatorTest : public SceneTest {
protected:
    // The list outlives a test, so what an earlier one has heard must go first.
    AnimatorTest() { heard.clear(); }

    static Ref<Animator> BuildDoor() {
        const Ref<SceneObject> object = Build(door);
        object->AddComponent<Listener>();
        return object->GetComponent<Animator>();
    }
    static float GetX(Ref<Component> component) { return component->GetTransform().GetLocalPosition().x; }

    Ref<Animator> animator = BuildDoor();
};

TEST_F(AnimatorTest, ATriggerStaysSetUntilItIsUsed) {
    // Takes the second layer out of "dark", where it would use up the trigger while the first
    // layer is still locked.
    animator->Play("lit", 1);
    animator->SetBool("Locked", true);
    animator->SetTrigger("Open");
    RunFrames(5);
    EXPECT_EQ(animator->GetState().name, "shut");
    animator->SetBool("Locked", false);
    RunFrames();
    EXPECT_EQ(animator->GetState().name, "slide");
    EXPECT_FALSE(animator->GetBool("Open"));
}

TEST_F(AnimatorTest, OneTriggerMovesAllLayersOfOneModelOnly) {
    // The copy shares the controller but not the trigger: it stays shut although the first model
    // opens.
    const Ref<Animator> copy = Instantiate(*animator);
    animator->SetTrigger("Open");
    RunFrames();
    EXPECT_EQ(animator->GetState(0).name, "slide");
    EXPECT_EQ(animator->GetState(1).name, "lit");
    EXPECT_EQ(copy->GetController(), animator->GetController());
    EXPECT_EQ(copy->GetState().name, "shut");
}

TEST_F(AnimatorTest, AClipRunsAtTheModelsSpeedAndBlendsIntoTheNext) {
    animator->SetSpeed(2);
    animator->SetTrigger("Open");
    RunFrames(10);
    // Ten frames at double speed are 20/60 second of the clip, a third of the way to 60.
    EXPECT_NEAR(GetX(animator), 20, 0.01f);
    ASSERT_TRUE(RunUntil([&] { return animator->GetState().name == "ajar"; }));
    // The state is already called "ajar" when the blend begins, and that frame counts as its
    // first. With 14 more, 15 frames at double speed are half of the one-second blend, halfway
    // between 60 and 20.
    RunFrames(14);
    EXPECT_NEAR(GetX(animator), 40, 0.01f);
    EXPECT_THAT(heard, ElementsAre("half"));
}

TEST_F(AnimatorTest, WhatIsSetWhileTheModelIsBeingCreatedCounts) {
    // Cuts off the door's opening brace, so that its fields follow the added component list within
    // one object.
    const Ref<SceneObject> opened = Build(R"({"components": ["Opener"],)" + std::string(door.substr(1)));
    RunFrames();
    EXPECT_EQ(opened->GetComponent<Animator>()->GetState().name, "slide");
}

TEST_F(AnimatorTest, ASpeedFromADivisionByZeroDoesNotHangALoop) {
    animator->Play("tick");
    for (const float speed : {INFINITY, NAN}) {
        animator->SetSpeed(speed);
        // Ends the test before a frame is run: a clip of 0.1 seconds could be looped without end
        // at an infinite speed.
        ASSERT_TRUE(std::isfinite(animator->GetSpeed()));
        RunFrames();
    }
    EXPECT_EQ(animator->GetSpeed(), 0);
}

TEST_F(AnimatorTest, ALongFrameLosesNoEventOfALoop) {
    animator->SetSpeed(15);
    animator->Play("tick");
    RunFrames();
    // One frame at speed 15 covers 0.25 seconds, so the event at the start of the loop falls due
    // at 0, 0.1 and 0.2.
    EXPECT_THAT(heard, ElementsAre("7", "7", "7"));
}

TEST_F(AnimatorTest, EventsComeAfterAllModelsMovedAndMayDestroyThem) {
    const Ref<Animator> later = BuildDoor();
    // Equal positions show that the second model has moved before the first one's event is raised.
    // Say is due at the same time as Do, but its model is gone by then, as is the other one, so
    // nothing is heard.
    animator->GetComponent<Listener>()->deed = [&] {
        EXPECT_EQ(GetX(later), GetX(animator));
        Destroy(later->GetObject());
        Destroy(animator->GetObject());
    };
    animator->Play("slide");
    later->Play("slide");
    RunSeconds(1);
    EXPECT_FALSE(animator);
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(AnimatorTest, AHiddenModelSkipsOnlyItsPosing) {
    animator->GetComponent<Listener>()->isHidden = true;
    animator->SetTrigger("Open");
    // Long enough for the slide to end after one second: time, transitions and events go on while
    // the position stays at 0.
    RunSeconds(1.2);
    EXPECT_EQ(GetX(animator), 0);
    EXPECT_EQ(animator->GetState().name, "ajar");
    EXPECT_THAT(heard, ElementsAre("half"));
}

TEST_F(AnimatorTest, BehavioursHearOfTheirStateWhichALastingValueEntersOnce) {
    animator->SetFloat("Wind", 3);
    RunFrames(4);
    // Must come before the change of state: with Wind still at 3, the transition from any state
    // would lead straight back. 2.5 itself is not above the limit.
    animator->SetFloat("Wind", 2.5f);
    animator->Play("shut");
    RunFrames();
    // Four frames give one entry and three updates, as the frame of entry has no update of its
    // own. The condition holds all the time without entering the state again.
    EXPECT_THAT(heard, ElementsAre("enter watched", "exit after 3"));
}

TEST_F(AnimatorTest, AnOverrideTakesTheSlotUntilItIsTakenBack) {
    animator->Play("ajar");
    // The state keeps its name and plays the slide instead: six frames move x by 6, and taking the
    // clip back returns it to 20.
    animator->SetOverride("ajar", animator->GetClip("slide"));
    RunFrames(6);
    EXPECT_NEAR(GetX(animator), 6, 0.01f);
    animator->SetOverride("ajar", nullptr);
    RunFrames();
    EXPECT_EQ(GetX(animator), 20);
}

TEST_F(AnimatorTest, AControllerThatNamesWhatIsNotThereIsRefused) {
    // Each entry breaks one rule: an unknown clip, an unknown behaviour, a negative speed, an
    // unknown target, an unknown parameter, and a comparison without its number.
    for (const char* state :
         {R"({"clip": "none"})", R"({"behaviours": ["None"]})", R"({"speed": -1})",
          R"({"transitions": [{"to": "none"}]})", R"({"transitions": [{"to": "a", "when": ["None"]}]})",
          R"({"transitions": [{"to": "a", "when": ["N >"]}]})"}) {
        // Doubled braces come out as single ones; the lone pair takes the state.
        const auto text = fmt::format(R"({{"parameters": {{"N": 0}}, "layers": [{{"states": {{"a": {}}}}}]}})", state);
        const JsonDocument document = JsonDocument::Parse(text);
        EXPECT_THROW(AnimatorController::Read(document.GetRoot()), std::exception) << state;
    }
}

TEST_F(AnimatorTest, AClipPlayerNeedsNoStatesAndLetsGoAtTheEnd) {
    const Ref<SceneObject> lamp = Build(R"({"class": "ClipPlayer", "children": [{"name": "Bulb"}], "clip": {"tracks": [
        {"path": "Bulb", "property": "active", "all": [[0, 0], [0.2, 0], [0.2, 1]]},
        {"property": "scale", "all": [[0, 2], [0.5, 3]]}]}})");
    // The first pose shows as soon as the object is built, before any frame.
    EXPECT_FALSE(lamp->FindByPath("Bulb")->IsActiveSelf());
    // Two keys at 0.2 make the bulb switch at once instead of gradually. The clip ends with its
    // last key at 0.5, and its last values stay after the player has stopped.
    RunSeconds(0.6);
    EXPECT_TRUE(lamp->FindByPath("Bulb")->IsActiveSelf());
    EXPECT_EQ(lamp->GetTransform().GetLocalScale(), Vec3(3));
    EXPECT_FALSE(lamp->GetComponent<ClipPlayer>()->IsPlaying());
}

}  // namespace
