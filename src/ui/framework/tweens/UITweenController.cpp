/*
 * Runs the tweens of one object as a single run and reports its end once. `Play` completes an
 * earlier run, starts the tweens and then marks the run as active; each tween that stops calls
 * `OnTweenStopped`, which reports when no one-shot tween is left playing. `isRunning` is the
 * switch for that report: while it is false, stopping tweens go unnoticed, and `Play`, `End` and
 * `ForceEnd` rely on this.
 */
#include "ui/framework/tweens/UITweenController.h"

#include "engine/sound/AudioSource.h"
#include "engine/templates/Fields.h"
#include "ui/framework/tweens/UITweener.h"

COMPONENT(UITweenController);

namespace {

bool IsOneShot(Ref<UITweener> tween) {
    return tween && tween->style == UITweener::Style::Once;
}

}  // namespace

void UITweenController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, disableInput, enableOnPlayIfDisabled, resetOnPlay, disableWhenFinished, autoPlayOnEnable, tweensToCancel,
           onFinished);
    ACTIONS(f, PlayAndWait, End);
}

// The list is taken once, so tweens added to the object later are not part of the run. Clearing
// `playsWhenEnabled` leaves the start to the controller.
void UITweenController::OnCreate() {
    tweens = GetObject().GetComponents<UITweener>();
    for (const Ref<UITweener> tween : tweens) {
        tween->controller = this;
        tween->playsWhenEnabled = false;
    }
}

void UITweenController::OnEnable() {
    if (autoPlayOnEnable) Play();
}

template <class Operation>
void UITweenController::ForEachTween(Operation operation) const {
    for (const Ref<UITweener> tween : tweens) {
        if (tween) std::invoke(operation, *tween);
    }
}

void UITweenController::Play(Completion done, bool playSounds) {
    End();
    for (const Ref<UITweenController> other : tweensToCancel) {
        if (other) other->End();
    }
    if (playSounds) {
        for (const Ref<AudioSource> sound : GetObject().GetComponents<AudioSource>()) sound->Play();
    }
    // `isRunning` is still false here, so a tween of zero duration that finishes at once cannot
    // report the run before the others have started.
    ForEachTween([this](UITweener& tween) { Start(tween); });
    played.Raise();

    isRunning = true;
    runDone = std::move(done);
    if (disableInput && GetObject().IsActiveInHierarchy()) inputLock.emplace();
    // Covers a run with nothing left to wait for, which no later stop would report.
    OnTweenStopped();
}

void UITweenController::PlayWithCallback(Callback<> onDone, bool playSounds) {
    const auto tell = [onDone = std::move(onDone)](Outcome outcome) {
        if (outcome == Outcome::Done) onDone();
    };
    Play(Completion(tell), playSounds);
}

Routine UITweenController::PlayAndWait() {
    co_await Answer([this](Completion done) { Play(std::move(done)); });
}

void UITweenController::Start(UITweener& tween) const {
    if (enableOnPlayIfDisabled) tween.GetTarget().SetActive(true);
    if (!tween.GetTarget().IsActiveSelf()) return;
    if (resetOnPlay) tween.ResetToZero();
    tween.PlayForward();
}

// Looping tweens are not awaited. The state is cleared and `runDone` moved out before anyone is
// told, so a listener can start a new run without its completion being taken for this one.
void UITweenController::OnTweenStopped() {
    const auto isAwaited = [](Ref<UITweener> tween) { return IsOneShot(tween) && tween->IsPlaying(); };
    if (!isRunning || std::ranges::any_of(tweens, isAwaited)) return;
    isRunning = false;
    inputLock.reset();
    const Completion done = std::exchange(runDone, {});
    finished.Raise();
    if (IsAlive()) onFinished.Invoke(GetObject());
    done.Done();
}

// The run is told last, so that a listener who plays it again does not have the new run ended too.
void UITweenController::End() {
    const bool wasRunning = std::exchange(isRunning, false);
    ForEachTween(&UITweener::End);
    // Restores the flag so that the one report can follow. With `|=`, a run that a tween's
    // listener started meanwhile also stays marked as running.
    isRunning |= wasRunning;
    OnTweenStopped();
}

// The flag and the completion are cleared before the tweens stop, which keeps `OnTweenStopped`
// silent. `Sample(1)` then shows the end.
void UITweenController::ForceEnd() {
    isRunning = false;
    inputLock.reset();
    runDone = {};
    ForEachTween(&UITweener::Stop);
    Sample(1);
}

// `End` writes the final values, so the old ones can only be put back after it.
void UITweenController::StopAndReset() {
    End();
    ForEachTween(&UITweener::RestorePrevious);
}

void UITweenController::ResetToBeginning() {
    ForEachTween(&UITweener::ResetToBeginning);
    inputLock.reset();
}

// The tweens stay in play, and the run is reported when the runner next advances them.
void UITweenController::SkipToEnd() {
    ForEachTween(&UITweener::SkipToEnd);
}

void UITweenController::Sample(float factor) {
    ForEachTween([factor](UITweener& tween) { tween.Sample(factor); });
}

bool UITweenController::AnyTweenPlaying() const {
    return std::ranges::any_of(tweens, [](Ref<UITweener> tween) { return tween && tween->IsPlaying(); });
}
