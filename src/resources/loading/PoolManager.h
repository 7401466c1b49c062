#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/base/Math.h"
#include "engine/templates/TemplateRef.h"

/// Keeps idle copies of templates below its object, for things that come and go often. A copy bears the name of its
/// pool and finds its way back by it.
class PoolManager : public Singleton<PoolManager> {
public:
    struct PreloadEntry {
        TemplateRef<> source;
        int count = 0;

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFirstFrame() override { StartRoutine(Preload()); }

    static std::string GetPoolName(const SceneObject& prototype);
    void PopulateStore(SceneObject& prototype, int count);
    /// As a root of the scene.
    Ref<SceneObject> Fetch(SceneObject& prototype, Vec3 position, Quat rotation);
    Ref<SceneObject> FetchChild(SceneObject& parent, SceneObject& prototype);
    /// Destroys an object that belongs to no pool.
    void Release(Ref<SceneObject> object);
    void ReleaseLater(Ref<SceneObject> object, float seconds);
    /// Destroys the idle copies; the others are destroyed when they are released.
    void RemoveAll(const SceneObject& prototype);

private:
    Routine Preload();
    SceneObject& TakeIdle(SceneObject& prototype);

    std::vector<PreloadEntry> preload;
    /// How many copies are made when a pool has run dry.
    int stackCount = 1;

    std::map<std::string, std::vector<Ref<SceneObject>>> objectStore;
};
