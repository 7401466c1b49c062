/*
 * Interferes with objects at the worst moments of their destruction and checks that the world
 * stays consistent. A Meddler runs a test's action when it is removed, when its rectangle changes,
 * when its member routines end or when it is freed. Destroy ends routines and takes things out of
 * the world at once, but memory is freed later, so a plain reference still works until the next
 * frame. The last tests end a whole World and look for leftovers.
 */
#include "engine/scene/RectTransform.h"
#include "engine/templates/Templates.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Does whatever a test wants at the awkward moments.
struct Meddler : Component {
    std::function<void()> onRemove;
    std::function<void()> onRectChanged;
    // Let go by the component's destructor, so its action runs when the memory is freed, later
    // than OnRemove.
    Hold onFree;

    void OnRemove() override {
        if (onRemove) onRemove();
    }
    void OnRectChanged() override {
        if (onRectChanged) onRectChanged();
    }
    /// `action` runs in the middle of `Destroy`, when the component's member routines end.
    void WhenRetired(std::function<void()> action) { World::StartRoutine(Keep(Hold(std::move(action)))); }

    // Does not end by itself while the hold is full. When the routine is ended from outside, its
    // parameter dies with it, and that runs the hold's action.
    Routine Keep(Hold hold) {
        while (hold) co_await NextFrame();
    }
};

Ref<Meddler> Add(Ref<SceneObject> parent = {}) {
    return SceneObject::Create("meddler", parent)->AddComponent<Meddler>();
}

using DestructionTest = SceneTest;

TEST_F(DestructionTest, ComponentMayDestroyItsObjectWhileItGoes) {
    const auto bystander = Add(), meddler = Add();
    // Calls Destroy again from inside the Destroy of the component on the same object.
    meddler->WhenRetired([&] { Destroy(meddler->GetObject()); });
    Destroy(meddler);
    EXPECT_THAT(FindAll<Meddler>(), ElementsAre(bystander));
}

TEST_F(DestructionTest, WhatIsAddedToADyingObjectDiesWithIt) {
    const auto meddler = Add();
    // Adds both a child and a component while the object is going. Neither may be left behind as
    // an orphan.
    meddler->WhenRetired([&] {
        Add(meddler->GetObject());
        meddler->GetObject().AddComponent<Meddler>();
    });
    Destroy(meddler->GetObject());
    EXPECT_THAT(FindAll<Meddler>(), IsEmpty());
}

TEST_F(DestructionTest, AChildCanBeTakenOutOfADyingObjectButADyingOneStays) {
    const auto parent = Add(), rescued = Add(parent->GetObject()), fleeing = Add(parent->GetObject());
    // The parent's routines end while the child can still be saved. The other child tries it from
    // its own destruction, which is too late.
    parent->WhenRetired([&] { rescued->GetObject().SetParent(nullptr); });
    fleeing->WhenRetired([&] { fleeing->GetObject().SetParent(nullptr); });
    Destroy(parent->GetObject());
    // Frees what has died, so that the checks see whether the rescued child was really cut loose.
    RunFrames();
    ASSERT_THAT(FindAll<Meddler>(), ElementsAre(rescued));
    EXPECT_TRUE(rescued->IsActiveAndEnabled());
    EXPECT_THAT(World::GetRoot().CopyChildren(), ElementsAre(Ref(rescued->GetObject())));
}

TEST_F(DestructionTest, ADestroyedObjectCannotBeExtendedMovedOrCloned) {
    const auto parent = SceneObject::Create("parent");
    // A plain reference: no frame is run in this test, so the object is dead but not yet freed.
    SceneObject& dead = Add(parent)->GetObject();
    Destroy(parent);
    EXPECT_THROW(dead.AddComponent<Meddler>(), std::runtime_error);
    EXPECT_THROW(dead.SetParent(nullptr), std::runtime_error);
    EXPECT_THROW(Instantiate(dead), std::runtime_error);
    EXPECT_EQ(dead.GetRect().GetSize(), Vec2(0));
    EXPECT_THAT(World::GetRoot().CopyChildren(), IsEmpty());
}

TEST_F(DestructionTest, AHoldThatThrowsIsLogged) {
    LogCapture log;
    const auto meddler = Add();
    // Using an empty Ref throws, here in the middle of Destroy. The error has to end in the log
    // and not reach the caller.
    meddler->WhenRetired([gone = Ref<SceneObject>()] { gone->SetActive(true); });
    Destroy(meddler);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("An empty Ref<SceneObject>")));
}

TEST_F(DestructionTest, AConditionMayEndItsOwnRoutine) {
    const auto wait = [](Ref<Meddler> owner, int* frames) -> Routine {
        co_await Until([=] {
            // Ends the routine whose condition is just being asked. The next line still uses the
            // captured pointer, so the condition must survive this call.
            if (*frames == 1) Destroy(owner);
            return ++*frames > 5;
        });
    };
    int frames = 0;
    const auto meddler = Add();
    const RoutineHandle routine = meddler->StartRoutine(wait(meddler, &frames));
    RunFrames(3);
    EXPECT_EQ(routine.GetState(), RoutineState::OwnerGone);
    // The first check makes it 1, the second destroys the owner and makes it 2. A third frame must
    // not ask again.
    EXPECT_EQ(frames, 2);
}

TEST_F(DestructionTest, NobodyMissesAResizeBecauseANeighbourLeft) {
    const auto parent = Build(R"({"box": [10, 10], "children": [{"repeat": 2, "anchor": "fill"}]})");
    const auto children = parent->CopyChildren();
    // A whole sibling goes during the round of resizing, and below a component goes with another
    // one behind it. Skipping the next in line after a removal would show in either list.
    children[0]->AddComponent<Meddler>()->onRectChanged = [&] { Destroy(children[0]); };
    const auto leaving = children[1]->AddComponent<Meddler>();
    leaving->onRectChanged = [&] { Destroy(leaving); };
    bool heard = false;
    children[1]->AddComponent<Meddler>()->onRectChanged = [&] { heard = true; };
    parent->GetRect().SetSize({20, 20});
    EXPECT_EQ(children[1]->GetRect().GetSize(), Vec2(20));
    EXPECT_TRUE(heard);
}

TEST_F(DestructionTest, AComponentIsFreedBeforeItsObject) {
    const auto meddler = Add();
    SceneObject& object = meddler->GetObject();
    std::string name;
    // Reads the object while the component is being freed, so the object has to be freed after it,
    // although both were destroyed in the same frame.
    meddler->onFree = Hold([&] { name = object.GetName(); });
    Destroy(meddler);
    Destroy(object);
    RunFrames();
    EXPECT_EQ(name, "meddler");
}

TEST_F(DestructionTest, APrototypeCanBeClonedIntoItself) {
    const JsonDocument node = JsonDocument::Parse(R"({"children": [{"name": "part"}]})");
    SceneObject& prototype = Templates::BuildPrototype(node.GetRoot(), "nest");
    // The copy goes under a part of what is being copied. The children must be taken as they were
    // before, or the copy would contain itself.
    const auto copy = Instantiate(prototype, prototype.FindByName("part"));
    EXPECT_THAT(copy->FindByName("part")->CopyChildren(), IsEmpty());
}

// Counts its living instances. As a service it shows whether one was made and whether it was ended
// with the world.
struct Tally {
    static inline int alive = 0;
    Tally() { ++alive; }
    ~Tally() { --alive; }
};

TEST(WorldEndTest, WhatTheLastThingsMakeEndsToo) {
    struct LastService {
        ~LastService() {
            // The callback does nothing, but it owns this hold. Letting go of the dropped callback
            // therefore asks for one more service while the services are already ending.
            const auto ask = std::make_shared<Hold>([] { WorldService<Tally>(); });
            const Completion dropped([ask](Outcome) {});
        }
    };
    {
        const World world;
        WorldService<LastService>();
        // Removal at the world's end adds a new object, and freeing that one asks for a service:
        // each step of the clean-up makes work for another.
        Add()->onRemove = [] { Add()->onFree = Hold([] { WorldService<Tally>(); }); };
    }
    EXPECT_EQ(Tally::alive, 0);
}

TEST(WorldEndTest, WithoutAWorldThereIsNoService) {
    EXPECT_THROW(WorldService<Tally>(), std::runtime_error);
    // The throw must come before the service is constructed.
    EXPECT_EQ(Tally::alive, 0);
}

}  // namespace
