#include "battle/fight/scene/WrestlerClipEventReceiver.h"

#include "battle/fight/effects/EffectMotion.h"
#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/scene/WrestlerModel.h"
#include "battle/fight/scene/acts/ActLibrary.h"
#include "battle/fight/scene/set/RingCamera.h"
#include "engine/animation/AnimationClip.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/audio/QelSoundPlayer.h"
#include "resources/audio/SoundEffect.h"
#include "resources/quality/QelLODManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/PropScripts.h"

COMPONENT(WrestlerClipEventReceiver);

namespace {

constexpr float defaultFlightSeconds = 0.5f;

/// The second part is empty where there is no separator.
std::pair<std::string_view, std::string_view> SplitAt(std::string_view text, char separator) {
    const size_t at = text.find(separator);
    return {text.substr(0, at), at == text.npos ? "" : text.substr(at + 1)};
}

std::string GetFlippedBoneName(std::string name) {
    const size_t side = std::min(name.find("L_"), name.find("R_"));
    if (side != name.npos) name[side] = name[side] == 'L' ? 'R' : 'L';
    return name;
}

}  // namespace

void WrestlerClipEventReceiver::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, effectLayer);
}

void WrestlerClipEventReceiver::OnCreate() {
    model = GetComponent<WrestlerModel>();
}

const std::map<std::string_view, WrestlerClipEventReceiver::Handler>& WrestlerClipEventReceiver::GetHandlers() {
    using Self = WrestlerClipEventReceiver;
    static const std::map<std::string_view, Handler> handlers{
        {"PlayNamedVFX", &Self::PlayNamedVFX},
        {"PlayIndexedVFX", &Self::PlayIndexedVFX},
        {"ReadyVFX", &Self::ReadyVFX},
        {"ShootVFX", &Self::ShootVFX},
        {"ThrowAttach", &Self::ThrowAttach},
        {"ThrowDetach", &Self::ThrowDetach},
        {"ThrowDestroy", &Self::ThrowDestroy},
        {"ThrowOnOff", &Self::ThrowOnOff},
        {"HideUnhideOBJ", &Self::HideUnhideOBJ},
        {"FireNamedTrigger", &Self::FireNamedTrigger},
        {"PlayNamedSound", &Self::PlayNamedSound},
        {"PlayPackageSound", &Self::PlayPackageSound},
        {"PlayIndexedGenericSound", &Self::PlayIndexedGenericSound},
        {"PlayRandomImpact", &Self::PlayRandomImpact}};
    return handlers;
}

bool WrestlerClipEventReceiver::IsKnownEvent(std::string_view name) {
    return GetHandlers().contains(name);
}

void WrestlerClipEventReceiver::Receive(const ClipEvent& event) {
    if (!IsKnownEvent(event.name)) return Log::Error("{} knows no event \"{}\"", GetLogName(), event.name);
    (this->*GetHandlers().at(event.name))(event);
}

void WrestlerClipEventReceiver::OnFrame() {
    const Performer& performer = model->GetPerformer();
    const float seconds = performer.speed * World::GetClock().GetFrameTime();
    if (performer.GetActName() != actName || performer.GetActTime() < time) BeginCues(performer);
    time = performer.GetActTime();
    if (clip && model->IsSeen()) AdvanceCues();
    MoveEffects(seconds);
}

void WrestlerClipEventReceiver::BeginCues(const Performer& performer) {
    for (const LiveEffect& live : effects) {
        if (live.effect) live.effect->Stop();
    }
    ThrowDestroy({});
    actName = performer.GetActName();
    roundStart = 0;
    nextEvent = 0;
    clip = ActLibrary::Get().FindCues(fmt::format("{}{}", actName, performer.IsLeading() ? "" : " partner"));
}

void WrestlerClipEventReceiver::AdvanceCues() {
    const float inRound = time - roundStart;
    while (nextEvent < clip->events.size() && clip->events[nextEvent].time <= inRound)
        Receive(clip->events[nextEvent++]);
    if (!clip->loops || inRound < clip->length) return;
    roundStart = time;
    nextEvent = 0;
}

void WrestlerClipEventReceiver::MoveEffects(float seconds) {
    std::erase_if(effects, [](const LiveEffect& live) { return !live.effect || !live.bone; });
    for (LiveEffect& live : effects) {
        live.age += seconds;
        Vec3 place = live.bone->GetTransform().GetPosition();
        if (live.target) {
            place = glm::mix(place, live.target->GetTransform().GetPosition(),
                             std::min(live.age / live.flightSeconds, 1.0f));
            if (live.age >= live.flightSeconds) Land(live);
        }
        live.effect->GetTransform().SetPosition(place);
    }
}

void WrestlerClipEventReceiver::Land(LiveEffect& shot) const {
    shot.bone = std::exchange(shot.target, {});
    shot.effect->Stop();
    if (const Ref<VFXManager> manager = VFXManager::Instance())
        VFXManager::PlayVFX(manager->TempHitVFX, effectLayer, shot.bone->GetTransform().GetPosition());
}

Ref<SceneObject> WrestlerClipEventReceiver::FindBone(std::string_view name) const {
    const bool isMirrored = !model->GetPerformer().GetMark().facesRight;
    const Ref<SceneObject> bone =
        GetObject().FindByName(isMirrored ? GetFlippedBoneName(std::string(name)) : std::string(name));
    return bone && !name.empty() ? bone : Ref<SceneObject>(GetObject());
}

WrestlerClipEventReceiver::LiveEffect* WrestlerClipEventReceiver::Attach(Ref<Effect> effect, Ref<SceneObject> bone) {
    if (!effect) return nullptr;
    effect->SetColor(model->GetEntrant().color);
    if (!model->GetPerformer().GetMark().facesRight) {
        for (const auto& part : effect->GetObject().GetComponentsInChildren<FX_FlipTextureDirection>()) part->Flip();
    }
    return &effects.emplace_back(LiveEffect{effect, bone});
}

void WrestlerClipEventReceiver::PlayNamedVFX(const ClipEvent& event) {
    if (event.intValue == 1 && QelLODManager::IsLowEndDevice()) return;
    const auto [boneName, effectName] = SplitAt(event.text, ':');
    const Ref<SceneObject> bone = FindBone(boneName);
    if (bone == &GetObject() && boneName != "Null") return;
    Attach(VFXManager::PlayVFX(effectName, effectLayer, bone->GetTransform().GetPosition()), bone);
}

void WrestlerClipEventReceiver::PlayIndexedVFX(const ClipEvent& event) {
    const Ref<SceneObject> bone = FindBone(event.text);
    if (const Ref<VFXManager> manager = VFXManager::Instance())
        Attach(manager->PlayVFX(event.intValue, effectLayer, bone->GetTransform().GetPosition()), bone);
}

void WrestlerClipEventReceiver::ReadyVFX(const ClipEvent& event) {
    const Ref<SceneObject> bone = FindBone(event.text);
    const Vec3 place = bone->GetTransform().GetPosition();
    if (!event.object.empty()) {
        Attach(VFXManager::PlayVFX(event.object, effectLayer, place), bone);
    } else if (const Ref<VFXManager> manager = VFXManager::Instance()) {
        Attach(VFXManager::PlayVFX(manager->TempReadyVFX, effectLayer, place), bone);
    }
}

void WrestlerClipEventReceiver::ShootVFX(const ClipEvent& event) {
    const Ref<VFXManager> manager = VFXManager::Instance();
    if (!manager || !model->GetPartner()) return;
    const auto [from, to] = SplitAt(event.text, ',');
    const Ref<SceneObject> bone = FindBone(from.empty() ? "Puppet_R_Hand" : from);
    const Vec3 place = bone->GetTransform().GetPosition();
    const Ref<Effect> shot = event.object.empty() ? VFXManager::PlayVFX(manager->TempShootVFX, effectLayer, place)
                                                  : VFXManager::PlayVFX(event.object, effectLayer, place);
    if (LiveEffect* flight = Attach(shot, bone)) {
        flight->target =
            model->GetPartner()->GetComponent<WrestlerClipEventReceiver>()->FindBone(to.empty() ? "Puppet_Head" : to);
        flight->flightSeconds = event.floatValue > 0 ? event.floatValue : defaultFlightSeconds;
        Attach(VFXManager::PlayVFX(manager->MuzzleEffect, effectLayer, place), bone);
    }
}

void WrestlerClipEventReceiver::ThrowAttach(const ClipEvent& event) {
    const Ref<SceneObject> bone = FindBone(event.text);
    if (event.object.empty()) {
        for (const auto& [path, prop] : ThrowObjs) {
            if (!prop) continue;
            prop->SetParent(bone);
            prop->GetTransform().SetLocalPosition(Vec3(0));
        }
        return;
    }
    const Ref<SceneObject> prototype = Templates::Find(event.object);
    if (!prototype) return;
    const Ref<SceneObject> prop = ThrowObjs.emplace(event.object, Instantiate(*prototype, bone))->second;
    prop->SetLayerOfSubtree(GetObject().GetLayer());
    if (const auto options = prop->GetComponent<PropOptionScript>();
        options && !model->GetPerformer().GetMark().facesRight)
        options->Flip();
}

void WrestlerClipEventReceiver::ThrowDetach(const ClipEvent&) {
    for (const auto& [path, prop] : ThrowObjs) {
        if (prop) prop->SetParent(GetObject().GetParent(), Keep::WorldPose);
    }
}

void WrestlerClipEventReceiver::ThrowDestroy(const ClipEvent&) {
    for (const auto& [path, prop] : ThrowObjs) Destroy(prop);
    ThrowObjs.clear();
}

void WrestlerClipEventReceiver::ThrowOnOff(const ClipEvent& event) {
    for (const auto& [path, prop] : ThrowObjs) {
        if (prop && path == event.text) prop->SetActive(event.intValue != 0);
    }
}

void WrestlerClipEventReceiver::HideUnhideOBJ(const ClipEvent& event) {
    for (std::string_view names = event.text; !names.empty(); names = SplitAt(names, ':').second) {
        const std::string_view name = SplitAt(names, ':').first;
        const Ref<SceneObject> part =
            name.find('/') == name.npos ? GetObject().FindByName(name) : GetObject().FindByPath(name);
        if (part) part->SetActive(event.intValue != 0);
    }
}

void WrestlerClipEventReceiver::FireNamedTrigger(const ClipEvent& event) {
    const Ref<RingCamera> camera = FindFirst<RingCamera>();
    const auto shot = ParseEnum<RingCamera::Shot>(event.text);
    if (shot && camera && camera->GetObject().GetLayer() == GetObject().GetLayer())
        camera->SetShot(*shot, !model->GetPerformer().GetMark().facesRight);
}

void WrestlerClipEventReceiver::PlayNamedSound(const ClipEvent& event) {
    PlaySoundEffect(AudioClip::Load(event.text));
}

void WrestlerClipEventReceiver::PlayPackageSound(const ClipEvent& event) {
    const auto& wrestler = model->GetEntrant().wrestler;
    if (const Ref<QelSoundPlayer> sounds = QelSoundPlayer::Instance(); sounds && wrestler)
        sounds->PlayPackageSound(wrestler->Form->SSGroupID, event.intValue);
}

void WrestlerClipEventReceiver::PlayIndexedGenericSound(const ClipEvent& event) {
    if (const Ref<QelSoundPlayer> sounds = QelSoundPlayer::Instance()) sounds->PlayIndexedGenericSound(event.intValue);
}

void WrestlerClipEventReceiver::PlayRandomImpact(const ClipEvent&) {
    if (const Ref<QelSoundPlayer> sounds = QelSoundPlayer::Instance()) sounds->PlayRandomImpactSound();
}
