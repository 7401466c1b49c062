/*
 * Places a figure among its teammates and runs the wind-up of its moves. PlayAbilitySequence sets
 * a trigger and then waits for isFired, which the clip's events set through SetIsFired or
 * ExitCamCo. For the user's side it first brings in the ability camera, which ExitCamCo takes out
 * again. Camera, speed line and reticle are reached through the neighbouring fight scene.
 */
#include "battle/scene/WrestlerModel.h"

#include "battle/scene/IFightScene.h"
#include "core/util/QelRandom.h"
#include "engine/animation/Animator.h"
#include "engine/figures/Figure.h"
#include "engine/rendering/Renderer.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(WrestlerModel);

namespace {

constexpr float teammateSpacing = 0.9f;
constexpr int middleSlot = 2;
constexpr float secondsSeenAfterMove = 1;

}  // namespace

// Three teammates stand at x 0.9, 0 and -0.9, with z negative for even indices and positive for
// odd ones. The depth is drawn anew at each call; a lone wrestler has none. Slots 0 to 4 run from
// x 2 to -2.
Vec3 WrestlerModel::GetPlacement(int playerIndex, int teammateCount, int slot) {
    if (slot >= 0) return {middleSlot - slot, 0, slot % 2 == 0 ? -0.5f : 0.5f};
    const float fromMiddle = static_cast<float>(teammateCount - 1) / 2 - static_cast<float>(playerIndex);
    const float depth = teammateCount > 1 ? QelRandom::GetValue(0.4f, 1.0f) : 0;
    return {fromMiddle * teammateSpacing, 0, playerIndex % 2 == 0 ? -depth : depth};
}

void WrestlerModel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, unitsPerMetre, forceTimer, abilityTrigger, attackTrigger);
    ACTIONS(f, SetIsFired, ExitCamCo);
}

void WrestlerModel::Init(int playerIndex, int teammateCount, int slot) {
    PlayerIndex = playerIndex;
    const Vec3 offset = GetPlacement(playerIndex, teammateCount, slot) * unitsPerMetre;
    // The offset is added to where he is now, so a second call would move him again.
    GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() + offset);
}

Figure& WrestlerModel::GetFigure() const {
    return *GetComponent<Figure>();
}

Animator& WrestlerModel::GetAnimator() const {
    return *GetComponent<Animator>();
}

SceneObject& WrestlerModel::GetHead() const {
    return GetFigure().GetBone("Head");
}

SceneObject& WrestlerModel::GetPelvis() const {
    return GetFigure().GetBone("Pelvis");
}

SceneObject& WrestlerModel::GetRightHand() const {
    return GetFigure().GetActingBone("R_Hand");
}

// The trigger is taken by value, because the routine still needs it when the caller's string may
// be gone.
Routine WrestlerModel::TimedAnimTrigger(float seconds, std::string trigger) {
    co_await RealSeconds(seconds);
    GetAnimator().SetTrigger(trigger);
}

void WrestlerModel::SetTargetReticle() {
    Neighbour<IFightScene>().ShowTargetReticle(GetTransform().GetPosition());
}

void WrestlerModel::HideCharacterObjects(bool hide) {
    for (const Ref<Renderer> renderer : GetObject().GetComponentsInChildren<Renderer>()) renderer->SetEnabled(!hide);
}

Routine WrestlerModel::PlayAbilitySequence() {
    if (Type == PlayerType::User) {
        HideCharacterObjects(false);
        // This wait is not covered by forceTimer: the wind-up goes on when the camera calls done.
        co_await Answer([this](Completion done) { Neighbour<IFightScene>().IntoAbilityCamera(GetTransform(), done); });
        Neighbour<IFightScene>().ShowSpeedLine(true);
    }
    GetAnimator().SetTrigger(Type == PlayerType::User ? abilityTrigger : attackTrigger);
    // Cleared before the loop, or the event of an earlier move would end this wait at once.
    isFired = false;
    for (float elapsed = 0; !isFired && elapsed < forceTimer; elapsed += World::GetClock().GetFrameTime())
        co_await NextFrame();
}

Routine WrestlerModel::ExitCamCo() {
    Neighbour<IFightScene>().OutAbilityCamera(Player);
    Neighbour<IFightScene>().ShowSpeedLine(false);
    // Set before the pause, so that the wind-up can end while he is still seen for another second.
    isFired = true;
    co_await Seconds(secondsSeenAfterMove);
    HideCharacterObjects(true);
}
