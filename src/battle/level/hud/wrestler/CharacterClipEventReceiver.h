#pragma once

#include "effects/TrailVFXSet.h"
#include "engine/animation/AnimationClip.h"
#include "engine/sound/AudioClip.h"
#include "resources/bundles/AnimationPackage.h"

/// What a wrestler's clips can set off during a level. The events of the clips name these by their index.
struct CharacterEffects {
    std::vector<TemplateRef<>> CommonVFXList;
    std::vector<TrailVFXSet> AbilityTrailVFXList;
    std::vector<AudioClip> AudioClips;
    /// One large trail flies to the middle of the power's targets, whichever event throws it.
    bool targetCenterForAbility = false;

    void Describe(Fields& f);
};

/// A poster's package of clips that also brings the effects which they set off.
class DWAnimationPackage : public AnimationPackage {
public:
    CharacterEffects effects;

    void Describe(Fields& f) override;
};

/// Stands beside the animator of the wrestler above the board, and carries out the events of his clips: effects that
/// follow his bones, the throw of his power, and sounds. docs/levels.md lists the events.
class CharacterClipEventReceiver : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;
    void OnRemove() override { DestroyCommonVFXs(); }

    /// The package's effects replace those that all wrestlers share.
    void RegisterPackageItems(const DWAnimationPackage& package) { effects = package.effects; }
    void DestroyCommonVFXs();

private:
    struct LiveEffect {
        int index;
        Ref<SceneObject> object;
        Ref<SceneObject> bone;
    };

    // The clips call these. Each reads its index and its bone from `event`.
    void TriggerCommonVFX();
    void TriggerCommonScreenVFX() { TriggerCommonVFX(); }
    void DestroyCommonVFX();
    void TriggerTrailVFX() { LaunchTrails(effects.targetCenterForAbility); }
    void TriggerTrailVFXAtCenter() { LaunchTrails(true); }
    void PlayPkgSound();

    void LaunchTrails(bool atCenter);
    SceneObject& GetBone() const;
    /// Where the bone is seen, in the world of the canvases.
    Vec2 GetAttachNodeProjectedPos(SceneObject& bone) const;

    CharacterEffects effects;

    /// The event whose action is being called. An action itself would get only one of its values.
    ClipEvent event;
    std::vector<LiveEffect> currentVFXList;
};
