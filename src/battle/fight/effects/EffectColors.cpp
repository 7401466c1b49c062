// Small parts of effect templates that colour, fade and light things. Images and labels have tweens for that; these
// work on meshes, through the value "tint" of their materials, on lights and on particles.

#include "core/util/HSVColorUtility.h"
#include "engine/canvas/Sprite.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

namespace {

constexpr std::string_view tintName = "tint";

/// Replaces the tint of each material in and below `root` with what `change` makes of it.
template <class Change>
void ChangeTints(SceneObject& root, Change change) {
    root.ForEachInSubtree([&](SceneObject& object) {
        const Ref<MeshRenderer> renderer = object.GetComponent<MeshRenderer>();
        for (size_t i = 0; renderer && i < renderer->GetMaterialCount(); ++i) {
            if (!renderer->GetMaterial(i).HasProperty(tintName)) continue;
            Material& material = renderer->EditMaterial(i);
            material.Set(tintName, change(material.Get<Color>(tintName)));
        }
    });
}

void SetTintAlpha(SceneObject& root, float alpha) {
    ChangeTints(root, [alpha](Color tint) { return tint.WithAlpha(alpha); });
}

float GetFrameTime() {
    return World::GetClock().GetFrameTime();
}

/// Sweeps from one tint to the other and back, a second each way.
class FX_ColorAnimation : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, startColor, endColor);
    }

    void OnFrame() override {
        time = std::fmod(time + GetFrameTime(), 2.f);
        ChangeTints(GetObject(), [this](Color) { return Mix(endColor, startColor, std::abs(time - 1)); });
    }

private:
    Color startColor;
    Color endColor;

    float time = 0;
};

/// Fades its meshes out in `FadeSpeed` seconds, after a delay.
class VFX_MeshFadeOut : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, FadeStartDelay, FadeSpeed);
    }

    void OnFrame() override {
        time += GetFrameTime();
        if (time < FadeStartDelay) return;
        const bool isDone = time >= FadeStartDelay + FadeSpeed;
        SetTintAlpha(GetObject(), isDone ? 0 : 1 - (time - FadeStartDelay) / FadeSpeed);
        SetEnabled(!isDone);
    }

private:
    float FadeStartDelay = 2;
    float FadeSpeed = 1;

    float time = 0;
};

/// Lets its meshes be seen through for as long as `SetTransparency(true)` comes in every frame, as for a post that
/// stands in the camera's way. They turn solid again by themselves.
class MaterialTransparencyEffect : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, seeThroughAlpha, fallOff);
        ACTIONS(f, SetTransparency);
    }

    void SetTransparency(bool flag) { isWanted = flag; }

    void OnLateFrame() override {
        const float step = (1 - seeThroughAlpha) * GetFrameTime() / fallOff;
        const float next = std::clamp(alpha + (std::exchange(isWanted, false) ? -step : step), seeThroughAlpha, 1.f);
        if (std::exchange(alpha, next) != next) SetTintAlpha(GetObject(), alpha);
    }

private:
    float seeThroughAlpha = 0;
    /// The seconds that a whole fade takes.
    float fallOff = 0.5f;

    float alpha = 1;
    bool isWanted = false;
};

/// Drives the `Light` beside it along a curve, from each time that it is switched on.
class FX_LightCurves : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, LightCurve, GraphTimeMultiplier, GraphIntensityMultiplier, IsLoop);
    }

    void OnEnable() override {
        time = 0;
        Shine();
    }

    void OnFrame() override {
        time += GetFrameTime() / GraphTimeMultiplier;
        time = IsLoop ? glm::fract(time) : std::min(time, 1.f);
        Shine();
    }

private:
    void Shine() { GetComponent<Light>()->intensity = LightCurve.Evaluate(time) * GraphIntensityMultiplier; }

    Curve LightCurve = Curve::EaseInOut();
    /// The curve's way from 0 to 1 takes so many seconds.
    float GraphTimeMultiplier = 1;
    float GraphIntensityMultiplier = 1;
    bool IsLoop = false;

    float time = 0;
};

/// Turns the hue of all particles in and below its object by so many degrees, so one effect serves in several colours.
class FX_ColorControl : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, ColorH_Adjust);
    }

    void OnFirstFrame() override {
        for (const Ref<ParticleSystem> system : GetObject().GetComponentsInChildren<ParticleSystem>()) {
            for (Color& color : system->GetSwarm().settings.colors) {
                color = HSVColorUtility::OffsetHue(color, ColorH_Adjust / 360);
            }
        }
    }

private:
    float ColorH_Adjust = 0;
};

/// A picture that slides through its rectangle and comes in again on the other side.
class UVScrollScript : public Graphic {
public:
    UVScrollScript() { SetRaycastTarget(false); }

    void Describe(Fields& f) override {
        Graphic::Describe(f);
        FIELDS(f, sprite, uvAnimationRate);
    }

    void OnLateFrame() override {
        if (uvAnimationRate == Vec2(0)) return;
        uvOffset = glm::fract(uvOffset + uvAnimationRate * GetFrameTime());
        MarkMeshDirty();
    }

private:
    void BuildMesh(CanvasMesh& mesh) override {
        const Rect rect = GetLocalRect();
        if (!sprite || rect.IsEmpty()) return;
        const TexturePatch whole = sprite->GetPatch(rect.size);
        for (const Vec2 copy : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
            const Vec2 corner = rect.min + (copy - uvOffset) * rect.size;
            const Rect seen = rect.Intersect({corner, rect.size});
            if (seen.IsEmpty()) continue;
            const Rect uv = Rect::FromCorners(whole.GetUv((seen.min - corner) / rect.size),
                                              whole.GetUv((seen.GetMax() - corner) / rect.size));
            mesh.Add(seen, {.texture = whole.texture, .uv = uv}, GetOpaqueColor());
        }
    }

    SpritePtr sprite;
    /// In widths and heights of the picture for each second.
    Vec2 uvAnimationRate{0, 1};

    Vec2 uvOffset{0};
};

}  // namespace

COMPONENT(FX_ColorAnimation);
COMPONENT(VFX_MeshFadeOut);
COMPONENT(MaterialTransparencyEffect);
COMPONENT(FX_LightCurves);
COMPONENT(FX_ColorControl);
COMPONENT(UVScrollScript);
