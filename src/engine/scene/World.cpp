/*
 * Owns the clock, the scene's lifecycle, the scheduler and the ends of the services, and reaches
 * them through one pointer to the current world. The destructor empties the scene, ends the
 * youngest service and starts over until no service is left. The pointer stays set meanwhile, so
 * code that runs during the end can still use the world.
 */
#include "engine/scene/World.h"

#include "engine/base/Log.h"
#include "engine/scene/Lifecycle.h"

struct World::State {
    Clock clock;
    Lifecycle lifecycle;
    // Takes the clock, which therefore has to be declared above it.
    Scheduler scheduler{clock};
    Ref<SceneObject> persistentParent;
    uint64_t physicsSteps = 0;
    std::vector<std::function<void()>> serviceEnds;

    /// Tells whether nothing new was made meanwhile.
    bool EndObjectsAndRoutines() {
        SceneObject& scene = lifecycle.GetSceneRoot();
        SceneObject& prototypes = lifecycle.GetPrototypeRoot();
        scene.DestroyChildren();
        prototypes.DestroyChildren();
        scheduler.StopAll();
        lifecycle.RemoveDestroyed();
        Completion::ForgetDropped();
        lifecycle.RemoveDestroyed();
        return scene.GetChildren().empty() && prototypes.GetChildren().empty() && scheduler.IsIdle();
    }

    /// False when none was left.
    bool EndYoungestService() {
        if (serviceEnds.empty()) return false;
        // Taken off the list before it runs, so a service added by the call is not removed in its
        // place. A service that another one uses in its constructor is registered earlier and so
        // ends later.
        const std::function<void()> end = std::move(serviceEnds.back());
        serviceEnds.pop_back();
        end();
        return true;
    }
};

namespace {

World* current = nullptr;

}  // namespace

World::World() {
    if (current) Throw("There is a world already");
    state = std::make_unique<State>();
    // Set last: if building the state throws, no world is left registered.
    current = this;
}

// Whatever ends here may make something new, which then has to end too.
World::~World() {
    do {
        while (!state->EndObjectsAndRoutines()) continue;
    } while (state->EndYoungestService());
    current = nullptr;
}

bool World::Exists() {
    return current != nullptr;
}

World::State& World::GetState() {
    if (!current) Throw("There is no world");
    return *current->state;
}

Lifecycle& Lifecycle::Get() {
    return World::GetState().lifecycle;
}

Clock& World::GetClock() {
    return GetState().clock;
}

Scheduler& World::GetScheduler() {
    return GetState().scheduler;
}

RoutineHandle World::StartRoutine(Routine routine) {
    return GetScheduler().Start(std::move(routine));
}

SceneObject& World::GetRoot() {
    return Lifecycle::Get().GetSceneRoot();
}

SceneObject& World::GetPersistentParent() {
    Ref<SceneObject>& parent = GetState().persistentParent;
    // Made on first use, and made anew if it was destroyed, since the handle is then empty.
    if (!parent) parent = SceneObject::Create("Persistent");
    return *parent;
}

void World::KeepAcrossScenes(SceneObject& object) {
    object.SetParent(GetPersistentParent(), Keep::WorldPose);
}

void World::RunPhysicsSteps() {
    State& world = GetState();
    // Counted from the total time and not summed frame by frame, so rounding errors do not pile
    // up. If 7.6 steps' worth of time has passed and 5 have run, 2 more run now.
    const auto stepsDue = static_cast<uint64_t>(world.clock.GetTime() / Clock::physicsStep);
    for (; world.physicsSteps < stepsDue; ++world.physicsSteps) {
        world.lifecycle.RunPhysicsStepHooks();
        world.scheduler.Resume(Scheduler::Moment::PhysicsStep);
    }
}

void World::AddService(std::function<void()> end) {
    GetState().serviceEnds.push_back(std::move(end));
}
