/*
 * Hands out copies of a prototype and takes them back, so that they need not be made anew.
 * `objectStore` holds only the idle copies; one in use is known solely by its object name, which
 * must stay unchanged until it is released. Both ways of fetching go through `TakeIdle`, which
 * fills an empty pool first, and `Release` puts the copy back below the manager.
 */
#include "resources/loading/PoolManager.h"

#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(PoolManager);

void PoolManager::PreloadEntry::Describe(Fields& f) {
    FIELDS(f, source, count);
}

void PoolManager::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, preload, stackCount);
}

void PoolManager::OnCreate() {
    Singleton::OnCreate();
    if (Instance() != this) Destroy(Ref<Component>(this));
}

std::string PoolManager::GetPoolName(const SceneObject& prototype) {
    // The hash of the id keeps prototypes that share a name in separate pools.
    return fmt::format("{}[{}](Pool)", prototype.GetName(), std::hash<ObjectId>()(prototype.GetId()));
}

void PoolManager::PopulateStore(SceneObject& prototype, int count) {
    const std::string poolName = GetPoolName(prototype);
    std::vector<Ref<SceneObject>>& idle = objectStore[poolName];
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> copy = Instantiate(prototype, GetObject());
        copy->SetActive(false);
        copy->SetName(poolName);
        idle.push_back(copy);
    }
}

Ref<SceneObject> PoolManager::Fetch(SceneObject& prototype, Vec3 position, Quat rotation) {
    const Ref<SceneObject> copy = TakeIdle(prototype);
    copy->SetParent(nullptr);
    copy->GetTransform().SetPosition(position);
    copy->GetTransform().SetRotation(rotation);
    // Switched on last, so that the copy is already in its new place when it becomes active.
    copy->SetActive(true);
    return copy;
}

Ref<SceneObject> PoolManager::FetchChild(SceneObject& parent, SceneObject& prototype) {
    const Ref<SceneObject> copy = TakeIdle(prototype);
    copy->SetParent(parent);
    copy->GetTransform().SetLocalPosition(Vec3(0));
    copy->GetTransform().SetLocalEulerAngles(Vec3(0));
    copy->GetTransform().SetLocalScale(Vec3(1));
    copy->SetLayer(parent.GetLayer());
    copy->SetActive(true);
    return copy;
}

void PoolManager::Release(Ref<SceneObject> object) {
    if (!object) return;
    const auto pool = objectStore.find(object->GetName());
    if (pool == objectStore.end()) return Destroy(object);
    // A copy released twice would stand in the list twice and could be handed to two users at
    // once.
    if (std::ranges::count(pool->second, object) > 0) return;
    object->SetActive(false);
    object->SetParent(GetObject());
    pool->second.push_back(object);
}

void PoolManager::ReleaseLater(Ref<SceneObject> object, float seconds) {
    CallLater(seconds, [this, object] { Release(object); });
}

void PoolManager::RemoveAll(const SceneObject& prototype) {
    // A copy still in use goes back into a pool after all if a later fetch has made one of the
    // same name by the time it is released.
    const auto pool = objectStore.extract(GetPoolName(prototype));
    if (!pool) return;
    for (const Ref<SceneObject> idle : pool.mapped()) Destroy(idle);
}

Routine PoolManager::Preload() {
    for (const PreloadEntry& entry : preload) {
        if (!entry.source.FindPrototype()) continue;
        // Each entry waits for a frame of its own, which spreads the cost of the copies. The
        // prototype is looked up again after the wait.
        co_await NextFrame();
        PopulateStore(*entry.source.FindPrototype(), entry.count);
    }
}

SceneObject& PoolManager::TakeIdle(SceneObject& prototype) {
    std::vector<Ref<SceneObject>>& idle = objectStore[GetPoolName(prototype)];
    // Idle copies that were destroyed elsewhere leave empty references behind, which must not be
    // handed out.
    std::erase_if(idle, std::logical_not());
    // `PopulateStore` appends to this same list. At least one copy is made even if `stackCount` is
    // 0 or less, so `back()` below has something to give.
    if (idle.empty()) PopulateStore(prototype, std::max(stackCount, 1));
    SceneObject& copy = *idle.back();
    idle.pop_back();
    return copy;
}
