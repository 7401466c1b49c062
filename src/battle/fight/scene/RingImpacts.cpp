#include "battle/fight/scene/RingImpacts.h"

#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/scene/WrestlerModel.h"
#include "battle/fight/scene/set/Crowd.h"
#include "battle/fight/scene/set/RingCamera.h"
#include "battle/fight/scene/set/RingMat.h"
#include "battle/fight/scene/set/RingRopes.h"
#include "engine/rendering/Renderer.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(RingImpacts);

namespace {

/// What a hit of one strength does.
struct Weight {
    float freezeSeconds;
    float shake;
    float burstScale;
    float excitement;
};
constexpr std::array<Weight, 4> weights{
    {{0.04f, 0.4f, 0.62f, 0.08f}, {0.055f, 0.7f, 0.78f, 0.15f}, {0.07f, 1, 0.95f, 0.3f}, {0.11f, 1.7f, 1.15f, 0.6f}}};
constexpr int heavyStrength = 3;
constexpr float pitchPerCount = 0.06f;

}  // namespace

void RingImpacts::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, hitSounds, slamSound, squeezeSound, thudSound, swingSound, slapSound, ropeSound, flourishSound);
    FIELDS(f, bellSound, countSound, SlowTime, SlowSpeed);
}

void RingImpacts::OnFrame() {
    float& running = frozenSeconds > 0 ? frozenSeconds : slowSeconds;
    running = std::max(running - World::GetClock().GetFrameTime(), 0.0f);
}

float RingImpacts::GetSpeed() const {
    if (frozenSeconds > 0) return 0;
    return slowSeconds > 0 ? SlowSpeed : 1;
}

void RingImpacts::Spawn(std::string_view effect, Vec3 place, float scale) const {
    Spawn(TemplateRef<Effect>(fmt::format("effects/{}", effect)), place, scale);
}

void RingImpacts::Spawn(const TemplateRef<Effect>& effect, Vec3 place, float scale) const {
    if (const Ref<Effect> played = VFXManager::PlayVFX(effect, ring->GetSet().effects, place))
        played->GetTransform().SetLocalScale(Vec3(scale));
}

Hold RingImpacts::Glow(const WrestlerModel& model) const {
    const Ref<Effect> glow =
        VFXManager::PlayVFX("ready", ring->GetSet().effects, model.GetPerformer().GetPlace("chest"));
    if (glow) glow->SetColor(model.GetEntrant().color);
    return Hold([glow] {
        if (glow) glow->Stop();
    });
}

void RingImpacts::Show(const ActMoment& moment, Ref<WrestlerModel> leader, Ref<WrestlerModel> victim) {
    const Ring::Set& set = ring->GetSet();
    if (!set.root) return;
    switch (moment.kind) {
        using enum ActMoment::Kind;
    case Hit:
    case Slam:
    case Squeeze: return ShowHit(moment, leader, victim);
    case Thud:
        set.mat->Strike(moment.place, 1);
        set.ropes->Rattle(0.4f);
        return PlayVariedSoundEffect(thudSound);
    case Swing: return PlayVariedSoundEffect(swingSound);
    case Slap: return PlayVariedSoundEffect(slapSound);
    case Lift: return set.crowd->Excite(0.3f);
    case Ropes: set.ropes->Pluck(moment.place, 2); return PlayVariedSoundEffect(ropeSound);
    case Flourish:
        Spawn("energy-hit", moment.place, 1.5f);
        set.crowd->Excite(0.4f);
        return PlaySoundEffect(flourishSound);
    }
}

void RingImpacts::ShowHit(const ActMoment& moment, Ref<WrestlerModel> leader, Ref<WrestlerModel> victim) {
    const Ring::Set& set = ring->GetSet();
    const size_t level = std::clamp<int>(moment.strength, 1, weights.size()) - 1;
    const Weight& weight = weights[level];
    const HitStyle style = leader ? leader->GetHitStyle() : HitStyle();
    const int effectsOrder = set.effects->GetComponent<Renderer>()->GetSortingOrder();
    if (const Ref<WrestlerModel> before = std::exchange(lastLeader, leader)) before->SetSortingOrder(0);
    if (leader) leader->SetSortingOrder(effectsOrder + 1);

    if (moment.kind == ActMoment::Kind::Slam) {
        Spawn("dust", moment.place, 1.4f * weight.burstScale);
        set.mat->Strike(moment.place, 3 * weight.burstScale);
        set.ropes->Rattle(3 * weight.burstScale);
        PlayVariedSoundEffect(slamSound);
    } else if (moment.kind == ActMoment::Kind::Squeeze) {
        PlayVariedSoundEffect(squeezeSound);
    } else {
        Spawn(style.burst, moment.place, weight.burstScale);
        set.ropes->Rattle(weight.shake / 2);
        PlayVariedSoundEffect(hitSounds[level]);
    }
    using enum AttackEffectType;
    AttackEffectType type = style.type;
    if (type == None) type = level == 0 ? GunFire : SwordSlash;
    if (const Ref<VFXManager> effects = VFXManager::Instance(); effects && victim)
        effects->PlayBlood(set.effects, victim->GetPerformer().GetPlace("head"), type);

    frozenSeconds = weight.freezeSeconds;
    set.camera->DoCameraShake(weight.shake, weight.freezeSeconds);
    set.crowd->Excite(weight.excitement);
    if (moment.strength >= heavyStrength) set.crowd->Gasp();
}

void RingImpacts::RingBell() const {
    PlaySoundEffect(bellSound);
}

void RingImpacts::Count(int count) const {
    PlaySoundEffect(countSound, 1 + pitchPerCount * static_cast<float>(count - 1));
    if (const Ring::Set& set = ring->GetSet(); set.root) {
        set.mat->Strike({0, 0, 200}, 1.5f);
        set.camera->DoCameraShake(0.5f, 0);
        set.crowd->Excite(0.3f);
    }
}
