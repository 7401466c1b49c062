#include "battle/fight/scene/set/Crowd.h"

#include <glm/gtc/constants.hpp>

#include "core/motion/Numerics.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioSource.h"
#include "engine/templates/Fields.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(Crowd);

namespace {

constexpr float risePerSecond = 5;
constexpr float ebbPerSecond = 0.3f;
constexpr float quietVolume = 0.5f;
constexpr float pitchRise = 0.12f;

constexpr size_t kindsOfFan = 6;
constexpr float hopsPerSecond = 2.2f;
// These three are fractions of a fan's height.
constexpr float calmHop = 0.02f;
constexpr float wildHop = 0.16f;
constexpr float heightSpread = 0.16f;

/// A number from 0 to 1 that is always the same for a fan.
float GetTrait(float fan, float trait) {
    return glm::fract(std::sin(fan * 12.9898f + trait * 78.233f) * 43758.5453f);
}

/// One row of the public in a flat colour. The fans' shoulders stand on the upper edge of its rectangle, which is
/// filled. The more excited the `Crowd` above it is, the more of them hop and raise their arms.
class CrowdRow : public Graphic {
public:
    void Describe(Fields& f) override {
        Graphic::Describe(f);
        FIELDS(f, fanSize, spacing, attendance, lights, lightColor);
    }

    void OnCreate() override {
        crowd = GetComponentInParents<Crowd>();
        light = Sprite::Load("effects/dot");
        for (size_t kind = 0; kind < kindsOfFan; ++kind) {
            seated[kind] = Sprite::Load(fmt::format("ring/fan#kind{}", kind));
            cheering[kind] = Sprite::Load(fmt::format("ring/fan#kind{0} up up{0}", kind));
        }
    }

    void OnFrame() override { MarkMeshDirty(); }

protected:
    void BuildMesh(CanvasMesh& mesh) override {
        const Rect bench = GetLocalRect();
        for (float x = bench.min.x; x < bench.GetMax().x; x += spacing) {
            if (GetTrait(x, 0) < attendance) AddFan(mesh, {x, bench.GetMax().y});
        }
        if (!seated[0]) return;
        // The bench is cut from a fan's solid chest, because a plain colour would cost a draw call of its own.
        TexturePatch solid = seated[0]->GetPatch(fanSize);
        solid.uv = {solid.GetUv({0.5f, 0.2f}), Vec2(0)};
        mesh.Add(bench, solid, GetOpaqueColor());
    }

private:
    void AddFan(CanvasMesh& mesh, Vec2 seat) const {
        const auto trait = [&](float which) { return GetTrait(seat.x, which); };
        const auto time = static_cast<float>(World::GetClock().GetTime());
        const bool cheers = trait(1) < 0.08f + (crowd ? crowd->GetExcitement() : 0);
        const float beat =
            std::abs(std::sin((time * hopsPerSecond * (0.7f + 0.5f * trait(2)) + trait(3)) * glm::pi<float>()));
        const float sunk = wildHop + heightSpread * trait(4) - beat * (cheers ? wildHop : calmHop);
        const Vec2 corner = seat + Vec2((trait(5) - 0.5f) * spacing * 0.4f - fanSize.x / 2, -sunk * fanSize.y);
        const size_t kind = std::min(static_cast<size_t>(trait(6) * kindsOfFan), kindsOfFan - 1);
        if (const SpritePtr& fan = (cheers ? cheering : seated)[kind])
            mesh.Add(Rect{corner, fanSize}, fan->GetPatch(fanSize), GetOpaqueColor());

        if (!light || trait(7) >= lights) return;
        const Vec2 lightSize(fanSize.x / 9);
        mesh.Add(Rect{corner + fanSize * Vec2(0.8f, 0.75f), lightSize * (0.7f + 0.3f * beat)},
                 light->GetPatch(lightSize), lightColor);
    }

    Vec2 fanSize{64, 96};
    float spacing = 40;
    /// The fraction of the seats that are taken, and of the fans who hold up a light.
    float attendance = 1;
    float lights = 0;
    Color lightColor;

    Ref<Crowd> crowd;
    std::array<SpritePtr, kindsOfFan> seated;
    std::array<SpritePtr, kindsOfFan> cheering;
    SpritePtr light;
};
COMPONENT(CrowdRow);

}  // namespace

void Crowd::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, gaspSound, cheerSound);
}

void Crowd::OnCreate() {
    hum = GetComponent<AudioSource>();
}

void Crowd::OnFrame() {
    peak = EngineUtils::TickTowards(peak, tension, risePerSecond, ebbPerSecond);
    excitement = EngineUtils::TickTowards(excitement, peak, risePerSecond);
    if (!hum) return;
    hum->SetVolume(glm::mix(quietVolume, 1.0f, excitement));
    hum->SetPitch(1 + pitchRise * excitement);
}

void Crowd::Excite(float amount) {
    peak = std::min(peak + amount, 1.0f);
}

void Crowd::Gasp() {
    Excite(0.4f);
    PlayVariedSoundEffect(gaspSound);
}

void Crowd::Cheer() {
    Excite(1);
    PlayVariedSoundEffect(cheerSound);
}
