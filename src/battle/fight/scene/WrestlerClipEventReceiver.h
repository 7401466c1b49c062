#pragma once

#include <map>
#include <memory>

#include "engine/scene/Component.h"

class Effect;
class Performer;
class WrestlerModel;
struct AnimationClip;
struct ClipEvent;

/// Dresses the acts of the `WrestlerModel` beside it with effects, props and sounds. Whenever he begins an act, the
/// events that the `ActLibrary` has for it run alongside; docs/ring.md lists what they can do. Bones are named for one
/// who faces right, and are mirrored for the other.
class WrestlerClipEventReceiver : public Component {
public:
    /// It looks after the performer has moved on.
    static constexpr int executionOrder = 1;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    static bool IsKnownEvent(std::string_view name);
    void Receive(const ClipEvent& event);

private:
    using Handler = void (WrestlerClipEventReceiver::*)(const ClipEvent&);
    /// An effect that stays at a bone, or flies from it to `target` within `flightSeconds`.
    struct LiveEffect {
        Ref<Effect> effect;
        Ref<SceneObject> bone;
        Ref<SceneObject> target{};
        float flightSeconds = 0;
        float age = 0;
    };

    static const std::map<std::string_view, Handler>& GetHandlers();
    void BeginCues(const Performer& performer);
    void AdvanceCues();
    void MoveEffects(float seconds);
    /// It stays with the one whom it has hit.
    void Land(LiveEffect& shot) const;
    /// It is the model's own object where there is no such bone.
    Ref<SceneObject> FindBone(std::string_view name) const;
    LiveEffect* Attach(Ref<Effect> effect, Ref<SceneObject> bone);

    void PlayNamedVFX(const ClipEvent& event);
    void PlayIndexedVFX(const ClipEvent& event);
    void ReadyVFX(const ClipEvent& event);
    void ShootVFX(const ClipEvent& event);
    void ThrowAttach(const ClipEvent& event);
    void ThrowDetach(const ClipEvent& event);
    void ThrowDestroy(const ClipEvent& event);
    void ThrowOnOff(const ClipEvent& event);
    void HideUnhideOBJ(const ClipEvent& event);
    void FireNamedTrigger(const ClipEvent& event);
    void PlayNamedSound(const ClipEvent& event);
    void PlayPackageSound(const ClipEvent& event);
    void PlayIndexedGenericSound(const ClipEvent& event);
    void PlayRandomImpact(const ClipEvent& event);

    /// It has a `SpriteRenderer`.
    Ref<SceneObject> effectLayer;

    Ref<WrestlerModel> model;
    std::string actName;
    std::shared_ptr<const AnimationClip> clip;
    float time = 0;
    float roundStart = 0;
    size_t nextEvent = 0;
    std::vector<LiveEffect> effects;
    /// The props of the running act, by their templates' paths.
    std::multimap<std::string, Ref<SceneObject>, std::less<>> ThrowObjs;
};
