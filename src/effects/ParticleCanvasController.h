#pragma once

#include "core/Singleton.h"
#include "engine/base/Math.h"
#include "ui/framework/widgets/UISpawnVFXOnClick.h"

class Camera;

/// The canvas above the screens and the bars on which effects play and rewards fly. It is part of "ui/services".
/// An effect ends its own life, or its caller does.
class ParticleCanvasController : public Singleton<ParticleCanvasController>, public IEffectCanvas {
public:
    /// The default spawn point, which also gives every effect its depth.
    Ref<SceneObject> VFXSpawnPoint;
    /// Callers pass this one for the effects of moves and boosters.
    Ref<SceneObject> VFXSpawnPointAbility;
    /// Effects are still made, but switched off.
    bool ForceDisableVFX = false;
    /// A scene that scales its board sets this to the board's size as a multiple of its usual one.
    float boardScale = 1;

    void Describe(Fields& f) override;

    /// The effect's own position counts as an offset from the spawn point, which may be empty.
    Ref<SceneObject> SpawnVFX(SceneObject& effect, Ref<SceneObject> spawnPoint, bool applyBoardScale);
    Ref<SceneObject> SpawnVFX(SceneObject& effect, Ref<SceneObject> spawnPoint) override;
    Ref<SceneObject> SpawnVFX(SceneObject& effect, Vec3 position, bool applyBoardScale = false);

    /// Returns the point at which `to` sees what `from` sees at `position`. An empty camera stands for the world that
    /// all canvases share.
    Vec3 GetProjectedUIPos(Vec3 position, Ref<Camera> from, Ref<Camera> to = {}) const;
    /// This is 1 up to a screen of 9:16, and less on a taller one.
    static float GetScaleRatioFromAspect();
};
