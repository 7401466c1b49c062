#include "battle/fight/effects/EffectMotion.h"

#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"

void FX_Destroy::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, obj, timer);
}

void FX_Destroy::OnFrame() {
    timer -= World::GetClock().GetFrameTime();
    if (timer > 0) return;
    SetEnabled(false);
    Destroy(obj.GetId() == ObjectId() ? Ref<SceneObject>(GetObject()) : obj);
}

void VFX_ParticlePositionFollower::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, BoneToFollow);
}

void VFX_ParticlePositionFollower::OnLateFrame() {
    if (BoneToFollow) GetTransform().SetPosition(BoneToFollow->GetPosition());
}

void FX_FlipTextureDirection::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, FlipP2);
    ACTIONS(f, Flip);
}

void FX_FlipTextureDirection::Flip() {
    const Vec3 scale = GetTransform().GetLocalScale();
    if (FlipP2) GetTransform().SetLocalScale({-std::abs(scale.x), scale.y, scale.z});
}

namespace {

/// Spins its object about its own axes.
class FX_Rotation : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, degreesPerSecond);
    }

    void OnFrame() override {
        const Quat step = FromEulerDegrees(degreesPerSecond * World::GetClock().GetFrameTime());
        GetTransform().SetLocalRotation(glm::normalize(GetTransform().GetLocalRotation() * step));
    }

private:
    Vec3 degreesPerSecond{0};
};

/// Keeps a part of an effect at the origin of the world, the middle of the screen or the ring, wherever the rest plays.
class FX_ResetTransform : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, resetScale);
    }

    void OnFirstFrame() override {
        if (resetScale) GetTransform().SetLocalScale(Vec3(1));
    }
    void OnFrame() override { GetTransform().SetPosition(Vec3(0)); }

private:
    bool resetScale = false;
};

/// Puts a copy of one effect below each of several objects, like sparks along a fuse.
class VFX_Fuse_Trail : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, VFX_Template, TrailObjs);
    }

    void OnFirstFrame() override {
        for (const Ref<SceneObject> place : TrailObjs) VFX_Template.Instantiate(place)->SetActive(true);
    }

private:
    TemplateRef<> VFX_Template;
    std::vector<Ref<SceneObject>> TrailObjs;
};

}  // namespace

COMPONENT(FX_Destroy);
COMPONENT(VFX_ParticlePositionFollower);
COMPONENT(FX_FlipTextureDirection);
COMPONENT(FX_Rotation);
COMPONENT(FX_ResetTransform);
COMPONENT(VFX_Fuse_Trail);
