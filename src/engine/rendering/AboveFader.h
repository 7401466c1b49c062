#pragma once

#include "engine/base/Hold.h"
#include "engine/scene/Component.h"

/// While it is enabled, its object and all below are drawn above the veil that darkens the rest of the screen:
/// graphics of a canvas, and renderers of cameras that draw to the screen. They stay where they are in the tree.
class AboveFader : public Component {
public:
    static bool Lifts(const SceneObject& object);

    void OnEnable() override;
    void OnDisable() override { liftedCanvas.Release(); }

private:
    Hold liftedCanvas;
};
