/*
 * Checks two kinds of singleton. One only finds components already in the scene and passes to the
 * next when the oldest is gone; the other makes its own object on first demand and again after
 * that object is destroyed.
 */
#include "core/QelSingleton.h"
#include "support/SceneTest.h"

namespace {

using SingletonTest = SceneTest;

struct Referee : Singleton<Referee> {};

struct Announcer : QelSingleton<Announcer> {
    // Instance() must already return this object here, so it has to be registered before OnCreate
    // runs; otherwise the call could not give back the one being made.
    void OnCreate() override { seenWhileCreated = Instance(); }
    Ref<Announcer> seenWhileCreated;
};

TEST_F(SingletonTest, SceneSingletonIsTheOldestAliveAndIsNeverMade) {
    EXPECT_FALSE(Referee::Instance());
    const auto first = SceneObject::Create("First")->AddComponent<Referee>();
    const auto second = SceneObject::Create("Second")->AddComponent<Referee>();
    EXPECT_EQ(Referee::Instance(), first);

    Destroy(first->GetObject());
    EXPECT_FALSE(Referee::HasInstance());
    EXPECT_EQ(Referee::Instance(), second);

    // The object stays in the scene, but an unregistered component no longer counts, so the later
    // one is found.
    second->Unregister();
    const auto successor = SceneObject::Create("Successor")->AddComponent<Referee>();
    EXPECT_EQ(Referee::Instance(), successor);
}

TEST_F(SingletonTest, PersistentSingletonIsMadeOnceAndAgainAfterItsEnd) {
    EXPECT_FALSE(Announcer::FindInstance());
    const Ref<Announcer> first = Announcer::Instance();
    EXPECT_EQ(first->seenWhileCreated, first);
    EXPECT_EQ(Announcer::Instance(), first);
    EXPECT_EQ(first->GetObject().GetParent(), &World::GetPersistentParent());

    Destroy(first->GetObject());
    EXPECT_TRUE(Announcer::Instance());
    EXPECT_EQ(FindAll<Announcer>().size(), 1u);
}

}  // namespace
