#pragma once

#include "engine/scene/Component.h"

class Camera;

/// Lightens a scene for a low-end device, beyond what the tier does to all drawing. The developers' menu tries it out.
class LowEndManager : public Component {
public:
    /// The scene's own, made if there is none.
    static Ref<LowEndManager> Instance();

    /// Once: switches off all particle systems, and all lights without "main" in their name.
    void Init();

    /// Without a camera, takes the first. One that has a resolution keeps it.
    static void SetResolution(float quality, Ref<Camera> camera = {});

private:
    bool active = false;
};
