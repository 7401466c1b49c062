/*
 * Checks in what order a component's hooks run while objects are created, switched, destroyed or
 * replaced by another scene, and how searches, poses and rectangles follow the object tree. Tracer
 * adds a line with its object's name to the shared list trace for each hook it overrides, and the
 * tests compare the list with the sequence they expect. Creating and disabling add lines at once,
 * while the frame hooks and the removal after Destroy need RunFrames.
 */
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scenes.h"
#include "engine/templates/Fields.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::vector<std::string> trace;

class Tracer : public Component {
public:
    std::function<void()> onFrame;
    std::function<void()> onDisable;

    void OnCreate() override { Trace("create"); }
    void OnEnable() override { Trace("enable"); }
    void OnFirstFrame() override { Trace("first"); }
    void OnFrame() override {
        Trace("frame");
        if (onFrame) onFrame();
    }
    void OnLateFrame() override { Trace("late"); }
    void OnDisable() override {
        // A Ref turns false as soon as its component counts as destroyed. OnDisable must still
        // find it true and OnRemove must find it false, otherwise the differing text makes a
        // comparison fail.
        Trace(Ref(this) ? "disable" : "disable too late");
        if (onDisable) onDisable();
    }
    void OnRemove() override { Trace(Ref(this) ? "remove too early" : "remove"); }

    Routine HoldForEver() {
        // The hold runs its function when the routine's frame is destroyed, so this line shows
        // when the routine was ended, long before its 1000 seconds are over.
        const Hold hold([this] { Trace("released"); });
        co_await Seconds(1000);
    }
    Routine TraceMoments() {
        co_await NextFrame();
        Trace("routine");
        co_await EndOfFrame();
        Trace("end");
    }

private:
    void Trace(std::string_view what) { trace.push_back(fmt::format("{} {}", GetObject().GetName(), what)); }
};
COMPONENT(Tracer);

// The lower order lets its frame hooks run before those of a plain Tracer, even when it was
// created last.
struct EarlyTracer : Tracer {
    static constexpr int executionOrder = -1;
};

struct StepCounter : Component {
    int steps = 0;
    void OnPhysicsStep() override { ++steps; }
};

class LifecycleTest : public SceneTest {
protected:
    LifecycleTest() { trace.clear(); }

    template <class T = Tracer>
    static Ref<T> Add(std::string name, Ref<SceneObject> parent = {}) {
        return SceneObject::Create(std::move(name), parent)->AddComponent<T>();
    }
    static std::vector<std::string> TakeTrace() { return std::exchange(trace, {}); }
};

// An inactive child is created together with its parent but not enabled, and therefore gets
// OnRemove without OnDisable. Both are created before the parent is enabled.
TEST_F(LifecycleTest, HooksRunInTheirOrder) {
    const auto root = Build(R"({"name": "a", "class": "Tracer", "children": [
        {"name": "off", "class": "Tracer", "active": false}]})");
    EXPECT_THAT(TakeTrace(), ElementsAre("a create", "off create", "a enable"));
    const auto tracer = root->GetComponent<Tracer>();
    tracer->StartRoutine(tracer->TraceMoments());
    RunFrames();
    EXPECT_THAT(TakeTrace(), ElementsAre("a first", "a frame", "a routine", "a late", "a end"));
    Destroy(root);
    EXPECT_THAT(TakeTrace(), ElementsAre("a disable"));
    EXPECT_FALSE(tracer);
    EXPECT_FALSE(FindFirst<Tracer>());
    RunFrames();
    EXPECT_THAT(TakeTrace(), ElementsAre("a remove", "off remove"));
}

TEST_F(LifecycleTest, FirstFrameWaitsUntilTheObjectIsActive) {
    const auto tracer = Add("a");
    tracer->GetObject().SetActive(false);
    RunFrames();
    tracer->GetObject().SetActive(true);
    RunFrames();
    EXPECT_THAT(trace, ElementsAre("a create", "a enable", "a disable", "a enable", "a first", "a frame", "a late"));
}

TEST_F(LifecycleTest, FrameGoesOnAfterAHookDestroysOrThrows) {
    LogCapture log;
    const auto hud = SceneObject::Create("hud");
    const auto a = Add("a", hud), b = Add("b"), c = Add("c");
    // Its OnFrame comes first and empties the list, which drops the lines of creation, of
    // OnFirstFrame and its own frame line.
    Add<EarlyTracer>("early")->onFrame = [] { trace.clear(); };
    // DestroyNow runs both of b's last hooks inside a's frame hook, so b never gets its own frame.
    // The exception ends only a's hook: c still runs, and a still gets OnLateFrame.
    a->onFrame = [&] {
        DestroyNow(b->GetObject());
        Throw("broken");
    };
    c->onFrame = [&] { Destroy(c); };
    RunFrames();
    EXPECT_THAT(trace, ElementsAre("a frame", "b disable", "b remove", "c frame", "c disable", "early late", "a late",
                                   "c remove"));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Tracer of hud/a: broken")));
}

TEST_F(LifecycleTest, OnDisableMayDestroyTheParent) {
    const auto parent = Add("parent");
    const auto child = Add("child", parent->GetObject());
    // The child is already being destroyed when its hook destroys the parent, which reaches the
    // child again. It must still get OnDisable and OnRemove once each.
    child->onDisable = [&] { Destroy(parent->GetObject()); };
    TakeTrace();
    Destroy(child->GetObject());
    RunFrames();
    EXPECT_THAT(trace, ElementsAre("child disable", "parent disable", "parent remove", "child remove"));
}

TEST_F(LifecycleTest, SwitchingOffEndsRoutinesButNotDelayedCalls) {
    const auto parent = SceneObject::Create("parent");
    const auto tracer = Add("a", parent), doomed = Add("b");
    const RoutineHandle routine = tracer->StartRoutine(tracer->HoldForEver());
    int calls = 0;
    tracer->CallLater(0.1, [&] { calls += 1; });
    // Adding 10 tells the two calls apart: a sum of 1 means that the call of the switched-off
    // component ran and that of the destroyed one did not.
    doomed->CallLater(0.1, [&] { calls += 10; });
    Destroy(doomed);
    TakeTrace();
    parent->SetActive(false);
    EXPECT_THAT(trace, ElementsAre("a disable", "a released"));
    EXPECT_EQ(routine.GetState(), RoutineState::OwnerGone);
    EXPECT_TRUE(tracer->GetObject().IsActiveSelf());
    RunSeconds(0.2);
    EXPECT_EQ(calls, 1);
}

TEST_F(LifecycleTest, PhysicsStepsFollowGameTime) {
    const auto counter = Add<StepCounter>("a");
    // With frames of 1/60 second, 61 frames last about 1.017 seconds. That holds 50 steps of 0.02
    // seconds; the next would be due at 1.02.
    RunFrames(61);
    EXPECT_EQ(counter->steps, 50);
    const Hold pause = World::GetClock().HoldTimeScale(0);
    RunFrames(10);
    EXPECT_EQ(counter->steps, 50);
}

TEST_F(LifecycleTest, FindFirstKnowsDerivedClassesAndCreationOrder) {
    const auto early = Add<EarlyTracer>("early");
    const auto plain = Add("plain");
    EXPECT_EQ(FindFirst<Tracer>(), early);
    EXPECT_THAT(FindAll<EarlyTracer>(), ElementsAre(early));
    Destroy(early);
    EXPECT_EQ(FindFirst<Tracer>(), plain);
    EXPECT_THAT(FindAll<EarlyTracer>(), IsEmpty());
}

TEST_F(LifecycleTest, SearchesGoDepthFirstInSiblingOrder) {
    const auto root = Build(R"({"name": "root", "children": [
        {"name": "off", "active": false, "children": [{"name": "deep one", "class": "Tracer"}]},
        {"name": "second", "class": "Tracer"}]})");
    // The branch under "off" comes before "second" and is searched first, inactive or not.
    // Inactive::Skip passes over it although "deep one" is not switched off itself.
    EXPECT_EQ(root->GetComponentInChildren<Tracer>()->GetObject().GetPath(), "root/off/deep one");
    EXPECT_EQ(root->GetComponentInChildren<Tracer>(Inactive::Skip)->GetObject().GetName(), "second");
    EXPECT_EQ(World::GetRoot().FindByPath("root/off/deep one"), root->FindByName("deep one"));
    root->FindByName("second")->SetAsFirstSibling();
    EXPECT_EQ(root->GetComponentInChildren<Tracer>()->GetObject().GetName(), "second");
}

TEST_F(LifecycleTest, ChangingTheParentKeepsThePoseThatWasAskedFor) {
    const auto turned = Build(R"({"at": [10, 0, 0], "turn": 90, "scale": 2})");
    const auto object = Build(R"({"at": [1, 0, 0]})");
    Transform& transform = object->GetTransform();
    object->SetParent(turned);
    // Without Keep::WorldPose the local pose stays: (1, 0, 0) is doubled to (2, 0, 0), turned by
    // 90 degrees to (0, 2, 0) and moved by 10 along x.
    EXPECT_LT(glm::distance(transform.GetPosition(), Vec3(10, 2, 0)), 1e-4);
    turned->GetTransform().SetLocalPosition(Vec3(0));
    object->SetParent(nullptr, Keep::WorldPose);
    EXPECT_LT(glm::distance(transform.GetLocalPosition(), Vec3(0, 2, 0)), 1e-4);
    EXPECT_NEAR(transform.GetLocalEulerAngles().z, 90, 1e-3);
    EXPECT_EQ(transform.GetLocalScale(), Vec3(2));
    EXPECT_THROW(turned->SetParent(turned), std::runtime_error);
}

TEST_F(LifecycleTest, RectanglesFollowTheirParentAndTheirTransform) {
    const auto screen = Build(R"({"box": [600, 400], "children": [
        {"name": "bar", "anchor": "top-wide", "box": [0, 50], "at": [0, -10], "inset": [20, 0, 40, 0]}]})");
    RectTransform& bar = screen->FindByName("bar")->GetRect();
    // The screen spans -300 to 300 and -200 to 200. Insets of 20 and 40 leave a width of 540 from
    // -280 on, and the top edge is 10 below 200, so the lower edge is at 140.
    EXPECT_EQ(bar.GetWorldRect(), (Rect{{-280, 140}, {540, 50}}));
    // The shift by 5 must be kept as an offset from the anchor: after the resize the top edge is
    // at 300 - 15 = 285 and the lower one at 235.
    bar.GetTransform().SetPosition(bar.GetTransform().GetPosition() + Vec3(0, -5, 0));
    screen->GetRect().SetSize({800, 600});
    EXPECT_EQ(bar.GetWorldRect(), (Rect{{-380, 235}, {740, 50}}));
}

TEST_F(LifecycleTest, LoadingASceneSparesWhatIsPersistentAndAMissingSceneSparesAll) {
    Templates::AddGenerator("scenes/next", [] { return JsonDocument::Parse(R"({"class": "Tracer"})"); });
    const auto old = Add("old");
    const auto kept = SceneObject::Create("kept");
    World::KeepAcrossScenes(*kept);
    std::vector<Outcome> outcomes;
    const auto load = [&](std::string name) {
        Scenes::Load(name, Completion([&](Outcome outcome) { outcomes.push_back(outcome); }));
        // Loading takes effect in the frame that follows. If Load disabled the old object by
        // itself, its line would be lost here and the comparison would fail.
        TakeTrace();
        RunFrames();
    };
    LogCapture log;
    load("missing");
    EXPECT_TRUE(old);
    load("next");
    EXPECT_THAT(trace, ElementsAre("old disable", "old remove", "next create", "next enable", "next first",
                                   "next frame", "next late"));
    EXPECT_TRUE(kept);
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Failed, Outcome::Done));
}

}  // namespace
