#pragma once

#include "battle/fight/effects/VFXManager.h"
#include "core/motion/ClipHolder.h"
#include "engine/sound/AudioClip.h"
#include "resources/bundles/AnimationPackage.h"

// The packages that a bundle can bring for a model that an `Animator` moves. A field's name is that of the slot which
// it fills, so these names are a file format.

/// How an opponent strikes: beside his target, or from afar, after a step towards him or from where he is.
enum class OpponentAttackBehavior { LungeForward, StepForward, InPlace };
ENUM_NAMES(OpponentAttackBehavior, LungeForward, StepForward, InPlace);

/// How a wrestler's hits look and follow each other.
struct HitStyle {
    AttackEffectType type = AttackEffectType::None;
    OpponentAttackBehavior approach = OpponentAttackBehavior::LungeForward;
    TemplateRef<Effect> burst{"effects/hit"};
    /// The last hit of a move comes so many times, with these seconds between.
    int count = 1;
    float interval = 0;
};

/// All clips of one character.
class ZRAllInOnePackage : public AnimationPackage {
public:
    SingleAnimationSet Attack, HR, Defeat, AB1, Idle, Victory, RosterIdle, Evo, Fidget;
    std::vector<AudioClip> AudioClips;
    AttackEffectType HitEffectType = AttackEffectType::None;
    OpponentAttackBehavior OpponentAtkBehavior = OpponentAttackBehavior::LungeForward;

    void Describe(Fields& f) override;
    virtual HitStyle GetHitStyle() const { return {HitEffectType, OpponentAtkBehavior}; }
};

/// All clips of a character who carries a weapon, and how its hits look.
class OSPWeaponPackage : public ZRAllInOnePackage {
public:
    TemplateRef<> MuzzleEffectTemplate, MuzzleAttachPoint;
    TemplateRef<Effect> HitEffectTemplate = HitStyle().burst;
    int TotalHitCount = 1;
    /// In seconds.
    float HitInterval = 0;

    void Describe(Fields& f) override;
    HitStyle GetHitStyle() const override;
};

/// The clips of plain blows, by tier and variation.
class StrikeAnimPackage : public AnimationPackage {
public:
    struct PairedAnimationSet {
        Clip A, B;
        void Describe(Fields& f);
    };
    /// One clip for each side.
    struct PairedCamAnimationSet {
        Clip P1, P2;
        void Describe(Fields& f);
    };
    template <class Set>
    struct Tiers {
        Set T01_01, T01_02, T01_03, T01_04, T02_01, T02_02, T02_03, T02_04, T03_01, T03_02, T03_03, T04_01, T04_02,
            T04_03;
        void Describe(Fields& f);
    };

    Tiers<PairedAnimationSet> Strike_J, Strike_K;
    Tiers<PairedCamAnimationSet> Strike_Cam;

    void Describe(Fields& f) override;
    /// For each tier, the highest variation that has a camera clip, and at least 1.
    std::array<int, 4> GetComboVariationCount() const;
};

/// Holds only generic sets.
class GenericAnimPackage : public AnimationPackage {};

class LeafNodeAnimPackage : public AnimationPackage {
public:
    Clip LeafNode_1, LeafNode_2, LeafNode_3, LeafNode_4, LeafNode_5;

    void Describe(Fields& f) override;
};

/// One victory, for the winner's animator and the camera's.
class VictoryAnimationPackage : public Component {
public:
    AnimationPackage::Clip Victory, Camera_Normal;

    void Describe(Fields& f) override;
    /// Fills the slots "Gen_Victory_Dummy_0" and "Gen_Victory_Cam_Dummy_0" whose names carry `index`, and resets the
    /// ropes'. With `excludesTagLeader`, an animator that has the slots of a tag team's first wrestler is left alone.
    void LoadAnimationPackage(Animator& animator, int index, bool excludesTagLeader) const;
};
