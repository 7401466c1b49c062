/*
 * Carries out one wrestler's moves and turns the events of his clips into effects on the opponent.
 * Perform sets a trigger, and the events of the clip call OnContact, OnGrab or OnSlam. A hit or a
 * slam ends in LandBlow, which stops both animators and raises blowLanded; each wrestler's OnFrame
 * then counts down and lets his own animator run again.
 */
#include "battle/scene/RingWrestler.h"

#include "battle/scene/RingCamera.h"
#include "engine/animation/Animator.h"
#include "engine/effects/Effect.h"
#include "engine/figures/ClayRenderer.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioMixer.h"
#include "engine/templates/Fields.h"

COMPONENT(RingWrestler);

namespace {

constexpr float freezeSeconds = 0.07f;
/// From the wrist or the ankle to where the blow lands.
constexpr Vec3 reachOfBlow{0, 0, 44};
/// At this height above the mat the shadow is half as big.
constexpr float halfShadowHeight = 300;

}  // namespace

void RingWrestler::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, opponent, camera, effects, shadow, swingSound, hitSound, slamSound);
    ACTIONS(f, OnContact, OnGrab, OnSlam);
}

void RingWrestler::OnCreate() {
    figure = GetComponent<Figure>();
    animator = GetComponent<Animator>();
}

Figure& RingWrestler::GetFigure() const {
    return *figure;
}

Animator& RingWrestler::GetAnimator() const {
    return *animator;
}

void RingWrestler::Perform(std::string_view move) {
    // A trigger of the last move that is still waiting is taken back, or it could start that move
    // after the new one.
    if (!lastMove.empty()) animator->ResetTrigger(lastMove);
    lastMove = move;
    animator->SetTrigger(move);
}

bool RingWrestler::IsBusy() const {
    if (!lastMove.empty() && animator->GetBool(lastMove)) return true;
    const AnimatorStateInfo state = animator->GetState();
    return state.progress < 1 && !animator->GetClip(state.name)->loops;
}

void RingWrestler::OnFrame() {
    if (frozenSeconds <= 0) return;
    // At 60 frames a second, a freeze of 0.07 seconds ends on the fifth frame.
    frozenSeconds -= World::GetClock().GetFrameTime();
    if (frozenSeconds <= 0) animator->SetSpeed(1);
}

void RingWrestler::OnLateFrame() {
    const ClayModel& model = figure->GetModel();
    shadow->GetTransform().SetPosition(figure->GetRootPlace() * Vec3(1, 0, 1));
    // At a clearance of 300 the size is divided by 2, at 600 by 3.
    shadow->GetTransform().SetLocalScale(
        Vec3(model.limbSize * model.scale / (1 + figure->GetClearance() / halfShadowHeight)));
}

void RingWrestler::OnContact(std::string bone) {
    if (!HasOpponent()) {
        AudioMixer::Get().Play({.clip = swingSound});
        return;
    }
    // Starts before LandBlow stops the animators, so that the freeze holds the hit and not his
    // earlier pose.
    opponent->animator->Play("hit");
    const Vec3 limb = figure->GetActingBone(bone).GetTransform().GetPosition();
    LandBlow("hit", limb + GetTransform().TransformDirection(reachOfBlow), hitSound);
}

void RingWrestler::OnGrab() {
    if (!HasOpponent()) return;
    opponent->animator->Play("thrown");
    // The thrown one takes on the thrower's scale for the flight, until OnSlam clears it.
    opponent->figure->SetFlightScale(figure->GetModel().scale);
    camera->StepBack();
}

void RingWrestler::OnSlam() {
    if (!HasOpponent()) return;
    opponent->figure->SetFlightScale(std::nullopt);
    LandBlow("dust", opponent->figure->GetRootPlace() * Vec3(1, 0, 1), slamSound);
}

void RingWrestler::LandBlow(std::string_view effect, Vec3 place, const AudioClip& sound) {
    const int effectsOrder = effects->GetComponent<Renderer>()->GetSortingOrder();
    // The effects' own order is the fixed middle: if it is 10, the one who is hit gets 9 and the
    // hitter 11. It is set at each blow because the roles can change.
    opponent->figure->GetRenderer().SetSortingOrder(effectsOrder - 1);
    figure->GetRenderer().SetSortingOrder(effectsOrder + 1);
    Effect::Spawn(effect, effects, place);
    AudioMixer::Get().Play({.clip = sound});

    for (RingWrestler* wrestler : {this, opponent.Get()}) {
        wrestler->frozenSeconds = freezeSeconds;
        wrestler->animator->SetSpeed(0);
    }
    // The shake waits for the end of the freeze, while blowLanded is raised at once.
    CallLater(freezeSeconds, [this] { camera->Shake(); });
    blowLanded.Raise();
}
