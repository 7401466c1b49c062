/*
 * Shows and hides things over time by fading a canvas group, by playing tween controllers, or by
 * following a toggle. Both visibility components compare a request with `IsVisible` and ignore one
 * for the state they already head to, so repeated calls don't restart the motion. An interrupted
 * fade is stopped before the next one starts, which goes on from the alpha reached. Thus two
 * routines don't write one alpha.
 */
#include "ui/framework/tweens/Visibility.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Toggle.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

Ref<FadeVisibility> FadeVisibility::InitFader(SceneObject& controller, SceneObject& target, Ref<FadeVisibility> fader,
                                              std::optional<float> fadeDuration) {
    if (fader) return fader;
    fader = controller.AddComponent<FadeVisibility>();
    fader->target = target;
    if (fadeDuration) fader->fadeDuration = *fadeDuration;
    return fader;
}

void FadeVisibility::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, target, fadeDuration);
    ACTIONS(f, SetVisible);
}
COMPONENT(FadeVisibility);

// The fade runs on the world: this component may stand on the very object that it switches off.
void FadeVisibility::SetVisible(bool isOn) {
    if (isOn == IsVisible()) return;
    fade.Stop();
    fadesIn = isOn;
    fade = World::StartRoutine(Fade());
}

void FadeVisibility::SetTargetActive(bool isOn) {
    // A fade left running would write its own alpha and active state over these.
    fade.Stop();
    GetGroup().SetAlpha(isOn ? 1 : 0);
    target->SetActive(isOn);
}

CanvasGroup& FadeVisibility::GetGroup() const {
    return *target->GetOrAddComponent<CanvasGroup>();
}

Routine FadeVisibility::Fade() {
    // An inactive object counts as transparent whatever alpha its group still holds, so it fades
    // in from 0.
    const float from = target->IsActiveSelf() ? GetGroup().GetAlpha() : 0;
    const float to = fadesIn ? 1 : 0;
    const Callback<float> setAlpha(&GetGroup(), &CanvasGroup::SetAlpha);
    target->SetActive(true);
    co_await Ramp(from, to, fadeDuration, setAlpha);
    // The target may be gone after the wait. A fade out switches it off only here, when the ramp
    // is done.
    if (target) target->SetActive(fadesIn);
}

void TweenVisibility::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, target, showTween, hideTween);
    ACTIONS(f, SetVisible);
}
COMPONENT(TweenVisibility);

bool TweenVisibility::IsVisible() const {
    return target && target->IsActiveSelf() && !hideTween->IsPlaying();
}

void TweenVisibility::SetVisible(bool isOn) {
    if (!target || isOn == IsVisible()) return;
    // Ends a half-played tween of either way. Hiding also needs the object on until the callback
    // switches it off.
    SetTargetActive(true);
    if (isOn) return showTween->Play();
    hideTween->PlayWithCallback({target.Get(), [hidden = target] { hidden->SetActive(false); }});
}

void TweenVisibility::SetTargetActive(bool isOn) {
    if (!target) return;
    showTween->End();
    hideTween->End();
    // Comes after both `End` calls, so the requested state wins over whatever the finishing tweens
    // did to the target.
    target->SetActive(isOn);
}

void ToggleCanvasGroups::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, canvasGroup, duration);
}
COMPONENT(ToggleCanvasGroups);

void ToggleCanvasGroups::OnFirstFrame() {
    const Ref<Toggle> toggle = GetComponent<Toggle>();
    toggle->onValueChanged.Connect(this, &ToggleCanvasGroups::OnToggled);
    // The initial state is taken over without a fade.
    canvasGroup->SetAlpha(toggle->IsOn() ? 1 : 0);
}

void ToggleCanvasGroups::OnToggled(bool isOn) {
    fade.Stop();
    const Callback<float> setAlpha(canvasGroup.Get(), &CanvasGroup::SetAlpha);
    fade = World::StartRoutine(Ramp(canvasGroup->GetAlpha(), isOn ? 1 : 0, duration, setAlpha));
}
