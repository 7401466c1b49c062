/*
 * Strikes a scene with random operations and checks after every frame that it is still consistent.
 * Chaos, a service of the world, holds the random numbers and a budget of operations; Victim calls
 * back into it from its hooks, routines and holds, so operations nest inside one another. Each
 * Victim also checks the order of its own hooks, and ExpectASoundScene compares the states of
 * objects and components across the tree.
 */
#include <random>

#include "engine/layout/Layout.h"
#include "engine/layout/LinearLayout.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Templates.h"
#include "support/SceneTest.h"

namespace {

/// Random operations on the scene, which set off further ones from inside every hook, wait and hold.
struct Chaos {
    static constexpr size_t enoughComponents = 80;
    static constexpr int operationsPerFrame = 60;

    bool Chance(unsigned oneIn) { return random() % oneIn == 0; }
    void Strike();

    // Left at its default seed, it yields the same numbers in each run, so that a failure can be
    // repeated.
    std::minstd_rand random;
    int operationsLeft = 0;
};

void MaybeStrike() {
    if (WorldService<Chaos>().Chance(3)) WorldService<Chaos>().Strike();
}

/// Checks that its own hooks come in a possible order.
struct Victim : Component {
    bool isCreated = false;
    bool isOn = false;
    bool isRemoved = false;

    // Both may be false: a component that never got OnCreate must not get OnRemove either.
    ~Victim() override { EXPECT_EQ(isCreated, isRemoved); }
    void OnCreate() override { Pass(!std::exchange(isCreated, true)); }
    void OnEnable() override { Pass(!std::exchange(isOn, true)); }
    void OnFirstFrame() override { Pass(isOn); }
    void OnFrame() override { Pass(isOn && IsAlive()); }
    void OnDisable() override { Pass(std::exchange(isOn, false)); }
    void OnRemove() override { Pass(!isOn && !IsAlive() && !std::exchange(isRemoved, true)); }
    void OnRectChanged() override { Pass(IsAlive()); }
    void OnChildrenChanged() override { Pass(IsAlive()); }
    void OnParentChanged() override { Pass(IsAlive()); }

    // The check stands before the strike, which may destroy this component; no member is touched
    // afterwards.
    void Pass(bool isInOrder) const {
        EXPECT_TRUE(isCreated && isInOrder);
        MaybeStrike();
    }

    Routine Linger(Ref<Victim> other) {
        const Hold hold(MaybeStrike);
        co_await Until([] { return MaybeStrike(), WorldService<Chaos>().Chance(4); });
        MaybeStrike();
        // The component may have gone during the wait, so it is tested only now. Passing nullptr
        // ends the nesting after one level.
        if (other) co_await other->Linger(nullptr);
        // Started by the world, this routine can outlast the component. Doze can do that since it
        // reads no member.
        co_await EndOf(World::StartRoutine(Doze()));
    }
    Routine Doze() {
        const Hold hold(MaybeStrike);
        co_await Seconds(0.1);
    }
};

void Chaos::Strike() {
    // Strikes set off by a strike draw on the same budget, which is what ends the recursion.
    if (--operationsLeft < 0) return;
    const auto victims = FindAll<Victim>();
    if (victims.empty()) {
        SceneObject::Create("first")->AddComponent<Victim>();
        return;
    }

    const Ref<Victim> victim = victims[random() % victims.size()];
    const Ref<Victim> other = victims[random() % victims.size()];
    SceneObject& object = victim->GetObject();
    SceneObject& place = other->GetObject();
    switch (random() % 19) {
    case 0: return Destroy(object);
    case 1: return Chance(2) ? DestroyNow(object) : DestroyNow(victim);
    case 2: return Destroy(victim);
    case 3: return object.SetActive(!Chance(3));
    case 4: return victim->SetEnabled(!Chance(3));
    // Moving an object into its own subtree would close a circle, so it goes to the top level
    // instead.
    case 5: return object.SetParent(place.IsInside(object) ? nullptr : &place, Keep::WorldPose);
    case 6: return object.SetSiblingIndex(random() % 3);
    case 7: return object.GetRect().Place(Vec2(0), Vec2(1), Vec2(0), Vec2(random() % 9));
    case 8: return victim->StopAllRoutines();
    case 9: World::StartRoutine(victim->Linger(other)); break;
    case 10:
        if (victim->IsActiveAndEnabled() && object.IsActiveInHierarchy()) victim->StartRoutine(victim->Linger(other));
        break;
    case 11: object.AddComponent<Victim>(); break;
    case 12: object.GetOrAddComponent<VerticalLayout>(); break;
    case 13: return Layout::RebuildNow(object.GetParent() ? *object.GetParent() : object);
    case 14: return Layout::Update();
    // Four of the 19 numbers end here, which makes up for the destroying cases. The limit is
    // tested before the copy, so a large subtree can exceed it.
    default:
        if (World::GetRoot().GetComponentsInChildren<Component>().size() < enoughComponents)
            Instantiate(object, Chance(3) ? nullptr : &place);
    }
}

void ExpectASoundScene() {
    World::GetRoot().ForEachInSubtree([](SceneObject& object) {
        EXPECT_TRUE(object.IsAlive());
        const bool parentIsActive = !object.GetParent() || object.GetParent()->IsActiveInHierarchy();
        EXPECT_EQ(object.IsActiveInHierarchy(), object.IsActiveSelf() && parentIsActive);
    });
    const auto victims = World::GetRoot().GetComponentsInChildren<Victim>();
    EXPECT_EQ(FindAll<Victim>().size(), victims.size());
    for (const Ref<Victim> victim : victims) {
        EXPECT_EQ(victim->isOn, victim->IsEnabled() && victim->GetObject().IsActiveInHierarchy());
    }
}

using SceneChaosTest = SceneTest;

TEST_F(SceneChaosTest, TheSceneStaysSoundWhateverHooksDo) {
    Chaos& chaos = WorldService<Chaos>();
    constexpr int frames = 1500;
    for (int frame = 0; frame < frames && !HasFailure(); ++frame) {
        chaos.operationsLeft = Chaos::operationsPerFrame;
        // Five strikes come from outside the hooks; what is left of the 60 serves those within the
        // frame.
        for (int i = 0; i < 5; ++i) chaos.Strike();
        RunFrames();
        ExpectASoundScene();
        if (chaos.Chance(20)) World::GetRoot().DestroyChildren();
    }
}

}  // namespace
