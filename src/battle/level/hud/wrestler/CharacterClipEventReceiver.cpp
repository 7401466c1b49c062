#include "battle/level/hud/wrestler/CharacterClipEventReceiver.h"

#include "battle/level/hud/BattleVFXController.h"
#include "effects/ParticleCanvasController.h"
#include "engine/animation/Animator.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "resources/audio/SoundEffect.h"
#include "superstars/stage/CharacterModelScript.h"

COMPONENT(CharacterClipEventReceiver);
COMPONENT(DWAnimationPackage);

namespace {

/// Ends the effects that a state's clip has started, however the state is left.
class CharacterAnimSmb : public StateBehaviour {
    void OnExit(Animator& animator, const AnimatorStateInfo&) override {
        if (const auto receiver = animator.GetComponent<CharacterClipEventReceiver>()) receiver->DestroyCommonVFXs();
    }
};

template <class Item>
const Item* Find(const std::vector<Item>& items, int index) {
    return index >= 0 && index < std::ssize(items) ? &items[index] : nullptr;
}

}  // namespace

STATE_BEHAVIOUR(CharacterAnimSmb);

void CharacterEffects::Describe(Fields& f) {
    FIELDS(f, CommonVFXList, AbilityTrailVFXList, AudioClips, targetCenterForAbility);
}

void DWAnimationPackage::Describe(Fields& f) {
    AnimationPackage::Describe(f);
    FIELDS(f, effects);
}

void CharacterClipEventReceiver::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, effects);
    ACTIONS(f, TriggerCommonVFX, TriggerCommonScreenVFX, DestroyCommonVFX);
    ACTIONS(f, TriggerTrailVFX, TriggerTrailVFXAtCenter, PlayPkgSound);
}

void CharacterClipEventReceiver::OnCreate() {
    GetComponent<Animator>()->clipEventReached.Connect(this, [this](const ClipEvent& reached) { event = reached; });
}

SceneObject& CharacterClipEventReceiver::GetBone() const {
    return GetComponent<CharacterModelScript>()->GetAttachNode(event.text);
}

void CharacterClipEventReceiver::TriggerCommonVFX() {
    const TemplateRef<>* effect = Find(effects.CommonVFXList, event.intValue);
    SceneObject& bone = GetBone();
    const bool isShown = std::ranges::any_of(currentVFXList, [&](const LiveEffect& live) {
        return live.index == event.intValue && live.bone == &bone && live.object;
    });
    if (!effect || isShown) return;
    const Ref<SceneObject> spawned =
        BattleVFXController::Instance()->SpawnVFX(*effect, GetAttachNodeProjectedPos(bone));
    currentVFXList.push_back({event.intValue, spawned, bone});
}

void CharacterClipEventReceiver::DestroyCommonVFX() {
    for (const LiveEffect& live : currentVFXList) {
        if (live.index == event.intValue) Destroy(live.object);
    }
}

void CharacterClipEventReceiver::DestroyCommonVFXs() {
    for (const LiveEffect& live : std::exchange(currentVFXList, {})) Destroy(live.object);
}

void CharacterClipEventReceiver::LaunchTrails(bool atCenter) {
    const TrailVFXSet* found = Find(effects.AbilityTrailVFXList, event.intValue);
    if (!found) return;
    TrailVFXSet set = *found;
    set.StartPos = Vec3(GetAttachNodeProjectedPos(GetBone()), 0);
    const bool throwsOneByOne = effects.AbilityTrailVFXList.size() > 1 && !atCenter;
    BattleVFXController::Instance()->PlayAbilityTrailVFXs(set, atCenter, throwsOneByOne ? event.intValue : -1);
}

void CharacterClipEventReceiver::PlayPkgSound() {
    const AudioClip* clip = Find(effects.AudioClips, event.intValue);
    if (clip) PlaySoundEffect(*clip);
}

void CharacterClipEventReceiver::OnLateFrame() {
    std::erase_if(currentVFXList, [](const LiveEffect& live) { return !live.object || !live.bone; });
    for (const LiveEffect& live : currentVFXList) {
        live.object->GetTransform().SetPosition(Vec3(GetAttachNodeProjectedPos(*live.bone), 0));
    }
}

Vec2 CharacterClipEventReceiver::GetAttachNodeProjectedPos(SceneObject& bone) const {
    return ParticleCanvasController::Instance()->GetProjectedUIPos(bone.GetTransform().GetPosition(),
                                                                   Camera::FindForLayer(GetObject().GetLayer()));
}
