#pragma once

#include <array>

#include "battle/board/rules/core/GemType.h"
#include "battle/board/view/marks/GemDamageIndicator.h"
#include "core/Singleton.h"
#include "engine/animation/Curve.h"
#include "engine/effects/Effect.h"
#include "engine/templates/TemplateRef.h"

/// How a blow was dealt, which decides what flies off its target: a straight blow or a thrown thing, or a swing.
enum class AttackEffectType { None, GunFire, SwordSlash };
ENUM_NAMES(AttackEffectType, None, GunFire, SwordSlash);

/// How something loses its colour and sinks into another, such as the hall behind a knock-out.
struct DesatFillSet {
    float DesatRatio = 0.5f;
    float FillRatio = 0.5f;
    Color FillColor;
    float TransitionTime = 0.5f;
    Curve EaseType = Curve({{0, 0, 2, 2}, {1, 1, 0, 0}});
    float StartBlend = 0;
    float EndBlend = 1;

    void Describe(Fields& f);
};

/// The effects that ring, board and HUD of a fight share: the template battle/vfx-manager. An effect plays below a
/// `layer`, which is a part of a canvas or of a `SpriteRenderer`, at a point of the world.
class VFXManager : public Singleton<VFXManager> {
public:
    using BoostLevel = GemDamageIndicator::BoostLevel;

    TemplateRef<Effect> TempHitVFX;
    /// These two take a colour, and run until they are stopped: a wrestler's wind-up, and what he throws.
    TemplateRef<Effect> TempReadyVFX;
    TemplateRef<Effect> TempShootVFX;
    /// The puff where a throw leaves the hand.
    TemplateRef<Effect> MuzzleEffect;
    DesatFillSet DefeatBackgroundSet;
    /// A knocked-out wrestler lies there for so many seconds before he gets up and leaves.
    float DelayAfterDefeat = 0.45f;

    void Describe(Fields& f) override;

    // Each gives none, and plays nothing, when there is no such effect.
    static Ref<Effect> PlayVFX(const TemplateRef<Effect>& effect, Ref<SceneObject> layer, Vec3 position);
    /// `name` is that of a template in effects/.
    static Ref<Effect> PlayVFX(std::string_view name, Ref<SceneObject> layer, Vec3 position);
    /// For clip events, which name an effect by its place in `vfx_list`.
    Ref<Effect> PlayVFX(int index, Ref<SceneObject> layer, Vec3 position) const;

    /// Sweat flies off a wrestler who is hit. The splashes are pooled, so the result is good only while it plays.
    Ref<Effect> PlayBlood(Ref<SceneObject> layer, Vec3 head, AttackEffectType type = AttackEffectType::None);

    /// Blends the figures and pictures in and below `target`. Without a set it brings their colours back.
    void ImpactDesatCo(const DesatFillSet* set, Ref<SceneObject> target);

    /// A `baseDamage` of -1 stands for a blow that cannot be boosted.
    static BoostLevel GetBoostLevel(int baseDamage, int boostedDamage);
    float GetBoostLevelFontSize(BoostLevel level) const { return TextSizeBoostLevel[static_cast<size_t>(level)]; }
    /// How far a match shakes the board, in units.
    float GetShakeAmount(BoostLevel level) const { return ShakeAmt * static_cast<float>(level); }
    /// The burst of a matched gem, in its colour.
    Ref<Effect> BoostLevelGemMatch(BoostLevel level, GemType type, Ref<SceneObject> layer, Vec3 position) const;
    /// A little lighter than the gem, so that it shows on the dark strap. White for what has no colour.
    Color GetGemFXColor(GemType type) const;

private:
    struct Splash {
        Ref<Effect> effect;
        bool isSwing = false;
    };
    struct Dimming {
        Ref<SceneObject> target;
        DesatFillSet set;
        RoutineHandle blending;
    };

    static Routine Blend(DesatFillSet set, Ref<SceneObject> target);

    std::vector<TemplateRef<Effect>> vfx_list;
    /// In the order of `gemColors`.
    std::array<Color, gemColors.size()> GemFXColors;
    std::array<float, 3> TextSizeBoostLevel{};
    std::array<TemplateRef<Effect>, 3> GemMatchTemplates;
    float ShakeAmt = 1;
    TemplateRef<Effect> BloodVFX;
    TemplateRef<Effect> BloodVFXSword;

    std::vector<Splash> splashes;
    std::vector<Dimming> dimmings;
};
