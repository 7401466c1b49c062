#pragma once

#include <map>

#include "engine/scene/Component.h"

/// Owns the objects of a world and leads their components from `OnCreate` to `OnRemove`. It is the engine's own;
/// game code goes through `SceneObject`, `Component` and `World`. No memory is freed before the end of a frame,
/// which is why a hook may destroy anything while plain pointers are being walked here.
class Lifecycle {
public:
    using Hook = void (Component::*)();

    Lifecycle();
    static Lifecycle& Get();

    SceneObject& GetSceneRoot() { return *sceneRoot; }
    SceneObject& GetPrototypeRoot() { return *prototypeRoot; }

    /// A tree is first built dormant, with no hook running, and then woken as a whole.
    static SceneObject& CreateDormant(std::string name, SceneObject& parent);
    static Component& AddDormant(SceneObject& object, const ComponentClass& componentClass);
    /// Gives the dormant `target` copies of the components and children of `original`.
    static void CopyInto(SceneObject& original, SceneObject& target);
    /// Brings what is dormant in `root` into the scene, if its parent is there.
    void Wake(SceneObject& root);
    void Wake(Component& component);

    void RefreshActivity(SceneObject& root);
    void RefreshRunning(Component& component);

    void Destroy(SceneObject& object);
    void Destroy(Component& component);
    static void RunOnRemove(SceneObject& root);
    static void RunOnRemove(Component& component);
    void RemoveDestroyed();

    void RunFirstFrameHooks();
    void RunPhysicsStepHooks();
    void RunFrameHooks();
    void RunLateFrameHooks();

    static void Tell(SceneObject& object, Hook hook);
    static void TellSubtree(SceneObject& root, Hook hook);
    static void TellAll(Hook hook);

private:
    using Components = std::vector<Component*>;
    using HookList = std::map<int, Components>;  // by execution order
    using CopiedPairs = std::vector<std::pair<Component*, Component*>>;

    static std::unique_ptr<SceneObject> CreateHiddenRoot(bool isInScene);
    static void CopyStructure(SceneObject& original, SceneObject& target, const SceneObject& wholeCopy,
                              CopiedPairs& pairs);
    static Components CollectComponents(SceneObject& root);
    static void UpdateActivityFlags(SceneObject& object, Components& affected);
    static void SortByExecutionOrder(Components& components);
    static void Call(Component& component, Hook hook);
    static void Tell(Component& component, Hook hook);
    static void Retire(SceneObject& object);
    static void Retire(Component& component);
    static void RunHookList(const HookList& list, Hook hook);
    void Create(Components components);
    void JoinHookLists(Component& component);
    void RunOnRemoveOfDestroyed();
    void ForgetRemoved();

    std::unique_ptr<SceneObject> sceneRoot;
    std::unique_ptr<SceneObject> prototypeRoot;
    Components awaitingFirstFrame;
    Components spareList;  // empty; its room lets objects be switched on and off without allocating
    HookList physicsStepList;
    HookList frameList;
    HookList lateFrameList;
    std::vector<std::unique_ptr<SceneObject>> destroyedObjects;
    std::vector<std::unique_ptr<Component>> destroyedComponents;
};
