#include "battle/fight/effects/VFXManager.h"

#include "engine/canvas/Graphic.h"
#include "engine/figures/ClayRenderer.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(VFXManager);

namespace {

void ApplyBlend(const DesatFillSet& set, float blend, SceneObject& target) {
    const Color fill = set.FillColor;
    const float filled = set.FillRatio * blend;
    target.ForEachInSubtree([&](SceneObject& object) {
        if (const Ref<Graphic> graphic = object.GetComponent<Graphic>()) {
            graphic->SetTint(Mix(Color::White(), fill, filled));
        }
        if (const Ref<ClayRenderer> clay = object.GetComponent<ClayRenderer>()) {
            clay->desaturation = set.DesatRatio * blend;
            clay->fill = {fill.r, fill.g, fill.b, filled};
        }
    });
}

}  // namespace

void DesatFillSet::Describe(Fields& f) {
    FIELDS(f, DesatRatio, FillRatio, FillColor, TransitionTime, EaseType, StartBlend, EndBlend);
}

void VFXManager::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, TempHitVFX, TempReadyVFX, TempShootVFX, MuzzleEffect, vfx_list, BloodVFX, BloodVFXSword);
    FIELDS(f, DefeatBackgroundSet, DelayAfterDefeat, GemFXColors, TextSizeBoostLevel, GemMatchTemplates, ShakeAmt);
}

Ref<Effect> VFXManager::PlayVFX(const TemplateRef<Effect>& effect, Ref<SceneObject> layer, Vec3 position) {
    if (!layer || !effect.FindPrototype()) return {};
    const Ref<Effect> played = effect.Instantiate(layer);
    played->GetTransform().SetPosition(position);
    return played;
}

Ref<Effect> VFXManager::PlayVFX(std::string_view name, Ref<SceneObject> layer, Vec3 position) {
    return PlayVFX(TemplateRef<Effect>(fmt::format("effects/{}", name)), layer, position);
}

Ref<Effect> VFXManager::PlayVFX(int index, Ref<SceneObject> layer, Vec3 position) const {
    return index >= 0 && index < std::ssize(vfx_list) ? PlayVFX(vfx_list[index], layer, position) : Ref<Effect>();
}

Ref<Effect> VFXManager::PlayBlood(Ref<SceneObject> layer, Vec3 head, AttackEffectType type) {
    const bool isSwing = type != AttackEffectType::GunFire;
    // A splash that rests below a layer goes when the layer does.
    std::erase_if(splashes, [](const Splash& splash) { return !splash.effect; });
    for (const Splash& splash : splashes) {
        if (splash.isSwing != isSwing || splash.effect->IsPlaying()) continue;
        if (splash.effect->GetObject().GetParent() != layer) continue;
        splash.effect->GetTransform().SetPosition(head);
        splash.effect->Play();
        return splash.effect;
    }
    const Ref<Effect> effect = PlayVFX(isSwing ? BloodVFXSword : BloodVFX, layer, head);
    splashes.push_back({effect, isSwing});
    return effect;
}

void VFXManager::ImpactDesatCo(const DesatFillSet* set, Ref<SceneObject> target) {
    std::erase_if(dimmings, [](const Dimming& dimming) { return !dimming.target; });
    auto dimming = std::ranges::find(dimmings, target, &Dimming::target);
    if (dimming == dimmings.end()) {
        if (!set || !target) return;
        dimming = dimmings.insert(dimming, {target, {}, {}});
    }
    dimming->blending.Stop();
    if (set) {
        dimming->set = *set;
    } else {
        dimming->set.StartBlend = std::exchange(dimming->set.EndBlend, 0);
    }
    dimming->blending = StartRoutine(Blend(dimming->set, target));
}

Routine VFXManager::Blend(DesatFillSet set, Ref<SceneObject> target) {
    // It counts in real time, because a knock-out is shown in slow motion.
    for (float time = 0; time < set.TransitionTime && target; time += World::GetClock().GetRealFrameTime()) {
        ApplyBlend(set, glm::mix(set.StartBlend, set.EndBlend, set.EaseType.Evaluate(time / set.TransitionTime)),
                   *target);
        co_await NextFrame();
    }
    if (target) ApplyBlend(set, set.EndBlend, *target);
}

VFXManager::BoostLevel VFXManager::GetBoostLevel(int baseDamage, int boostedDamage) {
    if (baseDamage == -1 || boostedDamage == baseDamage) return BoostLevel::Usual;
    return boostedDamage > baseDamage ? BoostLevel::Boosted : BoostLevel::Weakened;
}

Ref<Effect> VFXManager::BoostLevelGemMatch(BoostLevel level, GemType type, Ref<SceneObject> layer,
                                           Vec3 position) const {
    const Ref<Effect> burst = PlayVFX(GemMatchTemplates[static_cast<size_t>(level)], layer, position);
    if (burst) burst->SetColor(GetGemFXColor(type));
    return burst;
}

Color VFXManager::GetGemFXColor(GemType type) const {
    return IsColoredGem(type) ? GemFXColors[GetGemSlot(type)] : Color::White();
}
