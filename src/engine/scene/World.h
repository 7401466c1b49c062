#pragma once

#include <memory>

#include "engine/base/Clock.h"
#include "engine/scene/LiveComponents.h"

/// Everything that lives while the program runs: the clock, the scene, the routines and the services. There is one
/// at a time, made by the application or by a test; its operations are static.
class World {
public:
    World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;
    ~World();

    static bool Exists();
    static Clock& GetClock();
    static Scheduler& GetScheduler();
    /// For a routine that belongs to no component. A member routine still ends with its object.
    static RoutineHandle StartRoutine(Routine routine);

    /// The unnamed holder of all roots, for searches: `World::GetRoot().FindByPath("Hud/Score")`.
    static SceneObject& GetRoot();
    /// What lies below this root survives the loading of a scene.
    static SceneObject& GetPersistentParent();
    static void KeepAcrossScenes(SceneObject& object);

    /// Runs as many physics steps as the game time has come on.
    static void RunPhysicsSteps();

private:
    template <class T>
    friend T& WorldService();
    friend class Lifecycle;

    struct State;
    static State& GetState();
    static void AddService(std::function<void()> end);

    std::unique_ptr<State> state;
};

/// The one `T` of the world. It is made when first asked for and ends after the world's objects.
template <class T>
T& WorldService() {
    static T* service = nullptr;
    if (!service) {
        std::unique_ptr<T> made(new T);
        World::AddService([] { delete std::exchange(service, nullptr); });
        service = made.release();
    }
    return *service;
}
