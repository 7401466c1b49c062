/*
 * Builds trees of objects, wakes them, calls their hooks and takes them down again. A woken
 * component passes through `Create`, waits in `awaitingFirstFrame` once it runs, and then joins
 * the lists from which the hooks of each frame are called. `stage` and `isRunning` decide which
 * hooks it may get, and both are set before the hook in question is called. Destroying only
 * retires things and moves them to the destroyed lists; `RemoveDestroyed` later calls `OnRemove`,
 * clears the plain pointers and frees the memory, in that order.
 */
#include "engine/scene/Lifecycle.h"

#include <algorithm>
#include <boost/container/small_vector.hpp>
#include <ranges>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

namespace {

/// The transform and the rectangle are a part of their object: they have no hooks and cannot be taken off it.
bool IsPartOfObject(const Component& component) {
    const SceneObject& object = component.GetObject();
    return &component == &object.GetTransform() || &component == object.FindRect();
}

Component* FindYoungestAlive(const SceneObject& object) {
    const auto components = object.GetAllComponents();
    const auto found = std::ranges::find_if(components.rbegin(), components.rend(), &Component::IsAlive);
    return found == components.rend() ? nullptr : found->get();
}

}  // namespace

// Nothing under the prototype root wakes, since `Wake` turns back when the parent is not in the
// scene.
Lifecycle::Lifecycle() : sceneRoot(CreateHiddenRoot(true)), prototypeRoot(CreateHiddenRoot(false)) {}

std::unique_ptr<SceneObject> Lifecycle::CreateHiddenRoot(bool isInScene) {
    std::unique_ptr<SceneObject> root(new SceneObject(""));
    root->isHiddenRoot = true;
    // Set by hand, because `UpdateActivityFlags` counts an object without a parent as inactive.
    root->isInScene = root->isActiveInHierarchy = isInScene;
    return root;
}

SceneObject& Lifecycle::CreateDormant(std::string name, SceneObject& parent) {
    auto* object = new SceneObject(std::move(name));
    // Only a default: `CopyStructure` replaces it with the original's layer.
    object->layer = parent.layer;
    object->AttachTo(parent, std::unique_ptr<SceneObject>(object));
    return *object;
}

Component& Lifecycle::AddDormant(SceneObject& object, const ComponentClass& componentClass) {
    Component& component = *object.components.emplace_back(componentClass.create());
    component.object = &object;
    component.componentClass = &componentClass;
    // A new rectangle takes over the transform's place as its anchored position. Its object must
    // be set by now, as placing it moves the transform.
    if (&componentClass == &ComponentClass::Of<RectTransform>()) {
        object.rect = static_cast<RectTransform*>(&component);
        object.rect->SetAnchoredPosition(Vec2(object.transform->GetLocalPosition()));
    }
    object.MarkChanged();
    return component;
}

void Lifecycle::CopyInto(SceneObject& original, SceneObject& target) {
    CopiedPairs pairs;
    CopyStructure(original, target, target, pairs);
    // The whole structure stands before any field is copied, so `ObjectTable` by now pairs every
    // copied original with its copy, even one that comes later in the tree.
    for (const auto& [from, to] : pairs) from->GetClass().GetFields().Copy(to, from);
    for (const auto& [from, to] : pairs) {
        ObjectTable::ClearCopy(from->GetId());
        ObjectTable::ClearCopy(from->object->GetId());
    }
    // The fields were written without the setters, so poses and rectangles are brought up to date
    // here. No hook runs on the copies, because `Tell` passes over dormant components.
    target.transform->OnPoseChanged();
    target.ForEachInSubtree([](SceneObject& object) {
        if (object.rect) object.rect->Refresh();
    });
}

// `wholeCopy` may lie inside its own original, and is no part of it.
void Lifecycle::CopyStructure(SceneObject& original, SceneObject& target, const SceneObject& wholeCopy,
                              CopiedPairs& pairs) {
    ObjectTable::SetCopy(original.GetId(), target.GetId());
    target.tag = original.tag;
    target.layer = original.layer;
    target.isActiveSelf = original.isActiveSelf;
    for (const auto& component : original.components) {
        // A retired component that still sits in the list gets neither a copy nor a pair.
        if (!component->IsAlive()) continue;
        Component* copy = target.transform;
        if (component.get() == original.rect) copy = &target.GetRect();
        if (!IsPartOfObject(*component)) copy = &AddDormant(target, component->GetClass());
        ObjectTable::SetCopy(component->GetId(), copy->GetId());
        pairs.emplace_back(component.get(), copy);
    }
    // If A is copied to A2 under A itself, A's children are B and A2. B is copied, A2 is passed
    // over; otherwise the copy would go on copying itself without end.
    for (const auto& child : original.children) {
        if (child.get() != &wholeCopy) CopyStructure(*child, CreateDormant(child->name, target), wholeCopy, pairs);
    }
}

void Lifecycle::Wake(SceneObject& root) {
    if (!root.parent || !root.parent->isInScene) return;
    // Taken before the hooks run, since one of them may move or destroy `root`.
    SceneObject& parent = *root.parent;
    if (root.isInScene) {
        RefreshActivity(root);
    } else {
        // Parents must be visited before their children, whose flag is worked out from the
        // parent's. The flags of the whole tree are set before its first hook runs.
        root.ForEachInSubtree([](SceneObject& object) {
            object.isInScene = true;
            object.isActiveInHierarchy = object.isActiveSelf && object.parent->isActiveInHierarchy;
        });
        Create(CollectComponents(root));
    }
    Tell(parent, &Component::OnChildrenChanged);
}

void Lifecycle::Wake(Component& component) {
    // Transforms and rectangles therefore stay `Dormant`, and are never listed in
    // `LiveComponents`.
    if (!IsPartOfObject(component)) Create({&component});
}

void Lifecycle::Create(Components components) {
    // All are listed before the sorting, so the lists keep the order of creation and an `OnCreate`
    // can already find the others.
    for (Component* component : components) {
        component->stage = Component::Stage::Listed;
        LiveComponents::Add(*component);
    }
    SortByExecutionOrder(components);
    for (Component* component : components) {
        // One that an earlier `OnCreate` destroyed stays `Listed`, and so gets no `OnRemove`
        // either.
        if (!component->IsAlive()) continue;
        component->stage = Component::Stage::Created;
        Call(*component, &Component::OnCreate);
    }
    // A separate pass, so that `OnEnable` normally finds every `OnCreate` of the batch done.
    for (Component* component : components) RefreshRunning(*component);
}

void Lifecycle::RefreshActivity(SceneObject& root) {
    Components affected = std::exchange(spareList, {});  // taken, since a hook may switch another object
    // All flags change before the first hook. `RefreshRunning` then reads them afresh for each
    // component, so if a hook switches the object back, the rest of this walk follows the newer
    // state.
    UpdateActivityFlags(root, affected);
    SortByExecutionOrder(affected);
    for (Component* component : affected) {
        RefreshRunning(*component);
        // Disabled components are affected too and lose their routines. `SetEnabled(false)` does
        // not come this way and leaves routines running.
        if (!component->object->isActiveInHierarchy) component->routines.EndAll(RoutineState::OwnerGone);
    }
    affected.clear();
    spareList = std::move(affected);
}

void Lifecycle::UpdateActivityFlags(SceneObject& object, Components& affected) {
    const bool parentIsActive = object.parent && object.parent->isActiveInHierarchy;
    const bool active = parentIsActive && object.isActiveSelf && object.isInScene && !object.isBeingDestroyed;
    // An unchanged flag ends the descent, as the flags below depend on nothing else that has
    // changed. A child that is switched off itself thus keeps its whole subtree out of `affected`.
    if (std::exchange(object.isActiveInHierarchy, active) == active) return;
    for (const auto& component : object.components) {
        if (!IsPartOfObject(*component)) affected.push_back(component.get());
    }
    for (const auto& child : object.children) UpdateActivityFlags(*child, affected);
}

void Lifecycle::RefreshRunning(Component& component) {
    const bool shouldRun = component.stage >= Component::Stage::Created && component.enabled &&
                           !component.isBeingDestroyed && component.object->isActiveInHierarchy;
    // Setting the flag before the call makes repeated calls harmless and lets `OnEnable` and
    // `OnDisable` alternate, even if a hook switches the component again.
    if (std::exchange(component.isRunning, shouldRun) == shouldRun) return;
    // Only a switch to running gets here with `Created`. On, off and on again before the first
    // frame queues it once, because the stage has moved on.
    if (component.stage == Component::Stage::Created) {
        component.stage = Component::Stage::AwaitsFirstFrame;
        awaitingFirstFrame.push_back(&component);
    }
    Call(component, shouldRun ? &Component::OnEnable : &Component::OnDisable);
}

void Lifecycle::Destroy(SceneObject& object) {
    if (std::exchange(object.isBeingDestroyed, true)) return;
    // Runs `OnDisable` while the object still hangs in the tree and Refs to it still read.
    RefreshActivity(object);
    if (!object.IsAlive()) return;  // an OnDisable destroyed what it lay in

    // Read only now, because an `OnDisable` may have given the object another parent.
    SceneObject& parent = *object.parent;
    // Ownership moves here before the retiring, so the memory outlasts every hook that follows.
    destroyedObjects.push_back(object.Detach());
    Retire(object);
    Tell(parent, &Component::OnChildrenChanged);
}

void Lifecycle::Destroy(Component& component) {
    if (IsPartOfObject(component)) Throw("{} cannot be destroyed without its object", component.GetLogName());
    // If the whole object is going, its own destruction retires this component.
    if (component.object->isBeingDestroyed || std::exchange(component.isBeingDestroyed, true)) return;
    RefreshRunning(component);
    Retire(component);

    auto& components = component.object->components;
    // Looked up after the hooks, which may have added or removed components and so shifted its
    // place.
    const auto place = std::ranges::find(components, &component, &std::unique_ptr<Component>::get);
    destroyedComponents.push_back(std::move(*place));
    components.erase(place);
    component.object->MarkChanged();
}

// Retiring a component ends its routines, whose holds may still add to the tree or take something out of it.
void Lifecycle::Retire(SceneObject& object) {
    object.isBeingDestroyed = true;
    while (Component* component = FindYoungestAlive(object)) Retire(*component);
    object.Retire();
    // The youngest first, which `LiveComponents` finds fastest.
    const std::vector<Ref<SceneObject>> children = object.CopyChildren();
    for (const Ref<SceneObject> child : children | std::views::reverse) {
        // Ending routines may have destroyed a child of the copied list or moved it elsewhere; one
        // that was moved away survives.
        if (child && child->parent == &object) Retire(*child);
    }
}

void Lifecycle::Retire(Component& component) {
    component.isBeingDestroyed = true;
    // Mostly without effect, as `Destroy` has done it already; it makes sure that nothing is
    // retired while still running.
    Get().RefreshRunning(component);
    component.routines.EndAll(RoutineState::OwnerGone);
    if (component.stage != Component::Stage::Dormant) LiveComponents::Remove(component);
    component.Retire();
}

void Lifecycle::RunOnRemove(SceneObject& root) {
    for (Component* component : CollectComponents(root)) RunOnRemove(*component);
}

void Lifecycle::RunOnRemove(Component& component) {
    const Component::Stage stage = std::exchange(component.stage, Component::Stage::Removed);
    // Without `OnCreate` there is no `OnRemove`. One that got `OnCreate` but never ran still gets
    // it, and the mark `Removed` keeps it from coming twice.
    if (stage >= Component::Stage::Created && stage != Component::Stage::Removed) {
        Call(component, &Component::OnRemove);
    }
}

// A destructor may destroy something more.
void Lifecycle::RemoveDestroyed() {
    while (!destroyedObjects.empty() || !destroyedComponents.empty()) {
        RunOnRemoveOfDestroyed();
        // Must come before the freeing, since these lists hold plain pointers.
        ForgetRemoved();
        // Locals go in reverse order, so single components are freed before objects, to which they
        // still point. The members are already empty, ready for whatever a destructor destroys.
        const auto freedLast = std::exchange(destroyedObjects, {});
        const auto freedFirst = std::exchange(destroyedComponents, {});
    }
}

void Lifecycle::RunOnRemoveOfDestroyed() {
    size_t objects = 0;
    size_t components = 0;
    // Indices, because an `OnRemove` may destroy more and make the vectors grow. If the last
    // object's hook destroys a component, the outer loop goes round once more for it.
    while (objects < destroyedObjects.size() || components < destroyedComponents.size()) {
        while (components < destroyedComponents.size()) RunOnRemove(*destroyedComponents[components++]);
        while (objects < destroyedObjects.size()) RunOnRemove(*destroyedObjects[objects++]);
    }
}

void Lifecycle::ForgetRemoved() {
    const auto isRemoved = [](const Component* component) { return component->stage == Component::Stage::Removed; };
    std::erase_if(awaitingFirstFrame, isRemoved);
    for (HookList* list : {&physicsStepList, &frameList, &lateFrameList}) {
        for (auto& [order, members] : *list) std::erase_if(members, isRemoved);
    }
}

void Lifecycle::RunFirstFrameHooks() {
    // What an `OnFirstFrame` creates gets its own in the same call, but in a later batch, whatever
    // its execution order.
    while (!awaitingFirstFrame.empty()) {
        Components batch = std::exchange(awaitingFirstFrame, {});
        SortByExecutionOrder(batch);
        for (Component* component : batch) {
            if (!component->IsAlive()) continue;
            // One that is switched off goes back to `Created`, so that its next `OnEnable` queues
            // it again. `HadFirstFrame` is final, so a component joins the hook lists only once.
            component->stage = component->isRunning ? Component::Stage::HadFirstFrame : Component::Stage::Created;
            if (!component->isRunning) continue;
            JoinHookLists(*component);
            Call(*component, &Component::OnFirstFrame);
        }
    }
}

void Lifecycle::JoinHookLists(Component& component) {
    const ComponentClass& componentClass = component.GetClass();
    if (componentClass.hasPhysicsStep) physicsStepList[componentClass.executionOrder].push_back(&component);
    if (componentClass.hasFrame) frameList[componentClass.executionOrder].push_back(&component);
    if (componentClass.hasLateFrame) lateFrameList[componentClass.executionOrder].push_back(&component);
}

void Lifecycle::RunPhysicsStepHooks() {
    RunHookList(physicsStepList, &Component::OnPhysicsStep);
}

void Lifecycle::RunFrameHooks() {
    RunHookList(frameList, &Component::OnFrame);
}

void Lifecycle::RunLateFrameHooks() {
    RunHookList(lateFrameList, &Component::OnLateFrame);
}

void Lifecycle::RunHookList(const HookList& list, Hook hook) {
    // The lists must not change during this walk: they grow only in `RunFirstFrameHooks` and
    // shrink only in `RemoveDestroyed`, so no hook may call those. A component that stopped
    // running earlier in the walk is skipped.
    for (const auto& [order, members] : list) {
        for (Component* component : members) {
            if (component->isRunning) Call(*component, hook);
        }
    }
}

void Lifecycle::Tell(SceneObject& object, Hook hook) {
    constexpr size_t usualCount = 8;
    boost::container::small_vector<Component*, usualCount> present;  // a hook may destroy any of them
    for (const auto& component : object.components) {
        if (!IsPartOfObject(*component)) present.push_back(component.get());
    }
    for (Component* component : present) Tell(*component, hook);
}

void Lifecycle::TellSubtree(SceneObject& root, Hook hook) {
    for (Component* component : CollectComponents(root)) Tell(*component, hook);
}

void Lifecycle::Tell(Component& component, Hook hook) {
    // `isRunning` is not asked, so disabled components are told as well.
    if (component.stage >= Component::Stage::Created && component.IsAlive()) Call(component, hook);
}

void Lifecycle::TellAll(Hook hook) {
    TellSubtree(Get().GetSceneRoot(), hook);
}

Lifecycle::Components Lifecycle::CollectComponents(SceneObject& root) {
    Components components;
    root.ForEachInSubtree([&](SceneObject& object) {
        for (const auto& component : object.components) {
            if (!IsPartOfObject(*component)) components.push_back(component.get());
        }
    });
    return components;
}

void Lifecycle::SortByExecutionOrder(Components& components) {
    const auto order = [](const Component* component) { return component->GetClass().executionOrder; };
    // Equal orders keep their sequence: 0, -10, 0 becomes -10 and then both zeros as they stood.
    // The check first spares the buffer that a stable sort may allocate.
    if (!std::ranges::is_sorted(components, {}, order)) std::ranges::stable_sort(components, {}, order);
}

void Lifecycle::Call(Component& component, Hook hook) {
    // A hook that throws must not keep the others from running. What was set before it stays:
    // after a failed `OnEnable` the component still counts as running.
    try {
        (component.*hook)();
    } catch (...) {
        LogFailure(&component, "A hook");
    }
}
