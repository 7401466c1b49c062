#pragma once

#include "core/Neighbour.h"
#include "engine/templates/TemplateRef.h"

class UITweenController;

/// The canvas that shows effects above the screens. A scene without "ui/services" has none.
class IEffectCanvas {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Copies `effect` to the spawn point, or without one to the canvas's usual place.
    virtual Ref<SceneObject> SpawnVFX(SceneObject& /*effect*/, Ref<SceneObject> /*spawnPoint*/) { return {}; }
};

/// Plays an effect when its action `OnClick` is called, or when a set of tweens plays.
class UISpawnVFXOnClick : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    void OnClick() { Trigger(); }
    void Trigger();

private:
    TemplateRef<> vfxTemplate;
    Ref<SceneObject> spawnPoint;
    /// Keeps the effect below the spawn point, as in a scene without an effect canvas.
    bool useUICanvas = false;
    Ref<UITweenController> playsWith;
};
