#pragma once

#include <array>

#include "battle/fight/scene/Ring.h"
#include "engine/base/Hold.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class Effect;
class WrestlerModel;
struct ActMoment;

/// Gives weight to the moments of an act: the burst, the freeze, the shake, the sound, and the answer of mat, ropes and
/// crowd. It stands beside the `Ring`.
class RingImpacts : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override { ring = GetComponent<Ring>(); }
    void OnFrame() override;

    /// `victim` is empty for an act without a partner.
    void Show(const ActMoment& moment, Ref<WrestlerModel> leader, Ref<WrestlerModel> victim);
    /// Plays the template of effects/ that has this name.
    void Spawn(std::string_view effect, Vec3 place, float scale = 1) const;
    /// A wrestler glows in his class's colour for as long as this is held.
    Hold Glow(const WrestlerModel& model) const;
    /// Slows all wrestlers down for a moment, as at a knock-out.
    void AbilitySlowMoment() { slowSeconds = SlowTime; }
    /// The speed at which all wrestlers act now.
    float GetSpeed() const;
    void Reset() { frozenSeconds = slowSeconds = 0; }

    void RingBell() const;
    /// The referee's hand comes down.
    void Count(int count) const;

private:
    void Spawn(const TemplateRef<Effect>& effect, Vec3 place, float scale) const;
    void ShowHit(const ActMoment& moment, Ref<WrestlerModel> leader, Ref<WrestlerModel> victim);

    /// By strength, from 1.
    std::array<AudioClip, 4> hitSounds;
    AudioClip slamSound, squeezeSound, thudSound, swingSound, slapSound, ropeSound, flourishSound, bellSound,
        countSound;
    float SlowTime = 0.55f;
    float SlowSpeed = 0.25f;

    Ref<Ring> ring;
    /// He is drawn over the burst of his blow.
    Ref<WrestlerModel> lastLeader;
    float frozenSeconds = 0;
    float slowSeconds = 0;
};
