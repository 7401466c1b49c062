#include "battle/hud/CharacterClipEventReceiver.h"

#include "battle/hud/BattleVFXController.h"
#include "effects/ParticleCanvasController.h"
#include "engine/animation/Animator.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "resources/audio/QelSoundPlayer.h"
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
}

void CharacterClipEventReceiver::OnCreate() {
    // An action gets only one of an event's values, and these need both its index and its bone.
    GetComponent<Animator>()->clipEventReached.Connect(this, &CharacterClipEventReceiver::OnClipEvent);
}

void CharacterClipEventReceiver::OnClipEvent(const ClipEvent& event) {
    const std::string& name = event.name;
    const int index = event.intValue;
    SceneObject& bone = GetComponent<CharacterModelScript>()->GetAttachNode(event.text);
    if (name == "TriggerCommonVFX" || name == "TriggerCommonScreenVFX") return TriggerCommonVFX(index, bone);
    if (name == "DestroyCommonVFX") return DestroyCommonVFX(index);
    if (name == "TriggerTrailVFX") return TriggerTrailVFX(index, bone, effects.targetCenterForAbility);
    if (name == "TriggerTrailVFXAtCenter") return TriggerTrailVFX(index, bone, true);
    if (name == "PlayPkgSound") return PlayPkgSound(index);
}

void CharacterClipEventReceiver::TriggerCommonVFX(int index, SceneObject& bone) {
    const TemplateRef<>* effect = Find(effects.CommonVFXList, index);
    const bool isShown = std::ranges::any_of(currentVFXList, [&](const LiveEffect& live) {
        return live.index == index && live.bone == &bone && live.object;
    });
    if (!effect || isShown) return;
    currentVFXList.push_back(
        {index, BattleVFXController::Instance()->SpawnVFX(*effect, GetAttachNodeProjectedPos(bone)), bone});
}

void CharacterClipEventReceiver::DestroyCommonVFX(int index) {
    for (const LiveEffect& live : currentVFXList) {
        if (live.index == index) Destroy(live.object);
    }
}

void CharacterClipEventReceiver::DestroyCommonVFXs() {
    for (const LiveEffect& live : std::exchange(currentVFXList, {})) Destroy(live.object);
}

void CharacterClipEventReceiver::TriggerTrailVFX(int index, SceneObject& bone, bool atCenter) {
    const TrailVFXSet* found = Find(effects.AbilityTrailVFXList, index);
    if (!found) return;
    TrailVFXSet set = *found;
    set.StartPos = Vec3(GetAttachNodeProjectedPos(bone), 0);
    const bool throwsOneByOne = effects.AbilityTrailVFXList.size() > 1 && !atCenter;
    BattleVFXController::Instance()->PlayAbilityTrailVFXs(set, atCenter, throwsOneByOne ? index : -1);
}

void CharacterClipEventReceiver::PlayPkgSound(int index) const {
    const AudioClip* clip = Find(effects.AudioClips, index);
    const auto player = QelSoundPlayer::Instance();
    if (clip && player) player->PlayOneShot(*clip);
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
