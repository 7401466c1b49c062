/*
 * Drives tweens from one shared coroutine. `Play` lists a tween with the runner and shows its
 * first state at once; in later frames the runner calls `Advance`, which uses up the delay, moves
 * `factor` and applies the style. `Sample` eases `factor` and hands it to the kind's `OnUpdate`.
 * `factor` is progress before easing, so a tween can turn round midway. A one-shot ends in
 * `Finish`, which tells the listeners and then the controller.
 */
#include "ui/framework/tweens/UITweener.h"

#include <numbers>

#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "ui/framework/tweens/UITweenController.h"

/// All tweens that play, in one array. They go on while their object is switched off, so whoever waits for one
/// gets an answer.
class TweenRunner : public Object {
public:
    void Add(UITweener& tween) {
        if (!std::exchange(tween.isListed, true)) tweens.push_back(tween);
        if (!routine.IsActive()) routine = World::StartRoutine(Run());
    }

private:
    Routine Run() {
        while (true) {
            co_await NextFrame();
            AdvanceAll(World::GetClock());
        }
    }

    void AdvanceAll(const Clock& clock) {
        // Goes by index because a tween's listeners may play others, which appends to this array
        // and could invalidate iterators. Such newcomers are skipped by their `startFrame`, as
        // `Play` has already shown them in this frame.
        for (size_t i = 0; i < tweens.size(); ++i) {
            UITweener* tween = tweens[i].Get();
            if (!tween || !tween->isPlaying || tween->startFrame == clock.GetFrame()) continue;
            const float seconds = tween->ignoreTimeScale ? clock.GetRealFrameTime() : clock.GetFrameTime();
            Guarded(tween, "A tween", [&] { tween->Advance(std::min(seconds, UITweener::maxDelta)); });
        }
        // The assignment is intended: it clears `isListed` for a stopped tween as it is dropped,
        // so that `Add` can list it again.
        std::erase_if(tweens, [](Ref<UITweener> tween) { return !tween || !(tween->isListed = tween->isPlaying); });
    }

    std::vector<Ref<UITweener>> tweens;
    RoutineHandle routine;
};

namespace {

constexpr float pi = std::numbers::pi_v<float>;

float Square(float value) {
    return value * value;
}

// Four parabolas that meet at 1, with low points of 0, 0.75, 0.9375 and 0.984375. At 0.5 the
// second one gives about 0.766.
float Bounce(float at) {
    constexpr float steepness = 7.5625f;
    if (at < 0.363636f) return steepness * Square(at);
    if (at < 0.727272f) return steepness * Square(at - 0.545454f) + 0.75f;
    if (at < 0.909090f) return steepness * Square(at - 0.818181f) + 0.9375f;
    return steepness * Square(at - 0.9545454f) + 0.984375f;
}

}  // namespace

void UITweener::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, target, method, style, animationCurve, ignoreTimeScale, delay, duration, steeperCurves, tweenGroup,
           disableWhenFinished, onFinished);
    ACTIONS(f, PlayForward, PlayReverse, Toggle, ResetToBeginning);
}

void UITweener::OnEnable() {
    if (playsWhenEnabled) Play(isForward);
}

void UITweener::OnDisable() {
    if (IsEnabled() && style == Style::Once) End();
    Stop();
}

void UITweener::SetTweenFactor(float value) {
    factor = std::clamp(value, 0.f, 1.f);
}

void UITweener::Play(bool forward) {
    isForward = forward;
    // A looping tween without a controller resumes when it is enabled again; a one-shot that has
    // played does not repeat.
    playsWhenEnabled = !controller && style != Style::Once;
    // The delay is loaded only for a tween that was at rest, so reversing one in motion turns it
    // round at once from its present `factor`.
    if (!std::exchange(isPlaying, true)) delayLeft = delay;
    startFrame = World::GetClock().GetFrame();
    WorldService<TweenRunner>().Add(*this);
    Advance(0);
}

void UITweener::Stop() {
    if (std::exchange(isPlaying, false) && controller) controller->OnTweenStopped();
}

// A one-shot finishes with its listeners told, while a looping tween only shows its end and stops.
void UITweener::End() {
    if (!isPlaying) return;
    factor = isForward ? 1 : 0;
    if (style == Style::Once) return Finish();
    Sample(factor);
    Stop();
}

// The tween stays in play, so a one-shot finishes, and tells its listeners, at the next advance.
void UITweener::SkipToEnd() {
    if (!isPlaying) return;
    delayLeft = 0;
    factor = isForward ? 1 : 0;
    Sample(factor);
}

void UITweener::Sample(float at) {
    const float eased = Ease(std::clamp(at, 0.f, 1.f));
    OnUpdate(animationCurve.IsEmpty() ? eased : animationCurve.Evaluate(eased));
}

void UITweener::Restart(float seconds) {
    duration = seconds;
    factor = 0;
    style = Style::Once;
    animationCurve = {};
    // Makes `Play` load the delay again. Unlike `Stop`, it does not tell the controller.
    isPlaying = false;
    Play(true);
}

void UITweener::Advance(float seconds) {
    if (delayLeft > 0 && (delayLeft -= seconds) > 0) return;
    const float step = duration > 0 ? seconds / duration : 1;
    factor += isForward ? step : -step;

    if (style == Style::Once) {
        const bool isThere = isForward ? factor >= 1 : factor <= 0;
        SetTweenFactor(factor);
        // The call with 0 seconds from `Play` does not finish a tween that already stands at its
        // end; that waits for a later frame, unless the duration is zero.
        if (isThere && (seconds > 0 || duration <= 0)) return Finish();
    } else if (factor > 1 || factor < 0) {
        // A loop wraps 1.2 to 0.2. Ping-pong mirrors that to 0.8 and turns back; in the same way
        // -0.2 becomes 0.2, going forward.
        factor -= std::floor(factor);
        if (style == Style::PingPong) {
            factor = 1 - factor;
            isForward = !isForward;
        }
    }
    Sample(factor);
}

void UITweener::Rewind(float to) {
    factor = to;
    delayLeft = delay;
    Sample(factor);
}

void UITweener::Finish() {
    // Cleared first, so that a listener can play the tween again and switching the target off does
    // not end it twice.
    isPlaying = false;
    Guarded(this, "A tween's end", [&] {
        Sample(factor);
        OnFinish();
    });
    if (controller && (disableWhenFinished || controller->disableWhenFinished)) GetTarget().SetActive(false);
    finished.Raise();
    if (IsAlive()) onFinished.Invoke(GetObject());
    if (controller) controller->OnTweenStopped();
}

float UITweener::Ease(float at) const {
    // Returns the ends exactly, free of rounding in the sines.
    if (at == 0 || at == 1) return at;
    switch (method) {
    case Method::Linear: return at;
    // At 0.5 this gives about 0.293, or 0.086 with steeper curves.
    case Method::EaseIn: {
        const float eased = 1 - std::sin(pi / 2 * (1 - at));
        return steeperCurves ? Square(eased) : eased;
    }
    case Method::EaseOut: {
        const float eased = std::sin(pi / 2 * at);
        return steeperCurves ? 1 - Square(1 - eased) : eased;
    }
    case Method::EaseInOut: {
        const float eased = at - std::sin(2 * pi * at) / (2 * pi);
        // Steepens each half towards its own end: at 0.25, `eased` is about 0.091 and the result
        // about 0.017.
        const float fromMiddle = 2 * eased - 1;
        return steeperCurves ? std::copysign(1 - Square(1 - std::abs(fromMiddle)), fromMiddle) / 2 + 0.5f : eased;
    }
    case Method::BounceIn: return Bounce(at);
    // The same curve mirrored, so the bounces come at the start: at 0.5 it gives about 0.234.
    case Method::BounceOut: return 1 - Bounce(1 - at);
    }
    return at;
}
