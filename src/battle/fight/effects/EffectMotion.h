#pragma once

#include "engine/scene/Component.h"

// Small parts of effect templates that code also sets. EffectMotion.cpp has some more that only templates name.

/// Destroys `obj`, or else its own object, after `timer` seconds. An `Effect` needs none unless it loops.
class FX_Destroy : public Component {
public:
    Ref<SceneObject> obj;
    float timer = 0;

    void Describe(Fields& f) override;
    void OnFrame() override;
};

/// Keeps its object at a bone without turning or scaling with it, so an effect can follow a wrestler from its own
/// layer.
class VFX_ParticlePositionFollower : public Component {
public:
    Ref<Transform> BoneToFollow;

    void Describe(Fields& f) override;
    void OnLateFrame() override;
};

/// Marks an effect that points to the right, and has to be mirrored for the opponents' side.
class FX_FlipTextureDirection : public Component {
public:
    void Describe(Fields& f) override;
    void Flip();

private:
    bool FlipP2 = true;
};
