#pragma once

#include "engine/animation/Curve.h"
#include "engine/base/Event.h"
#include "engine/templates/Calls.h"

class UITweenController;

/// Animates one property of one object. It owns the timing and the easing; a kind (Tweens.h) writes the value.
/// Beside a `UITweenController` it waits to be played; alone it plays when it is enabled.
class UITweener : public Component {
public:
    enum class Method { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut };
    enum class Style { Once, Loop, PingPong };
    /// A slow frame moves a tween on by no more than this.
    static constexpr float maxDelta = 1.f / 15;

    /// Without one, the tween's own object.
    Ref<SceneObject> target;
    Method method = Method::Linear;
    Style style = Style::Once;
    /// Shapes the eased factor, unless it is empty. It may overshoot.
    Curve animationCurve;
    bool ignoreTimeScale = true;
    float delay = 0;
    float duration = 1;
    bool steeperCurves = false;
    int tweenGroup = 0;
    bool disableWhenFinished = false;
    /// A `Once` tween reached its end. In a template: `onFinished`.
    Event<> finished;

    void Describe(Fields& f) override;
    void OnEnable() override;
    /// Switching its object off completes a tween; disabling the component only stops it.
    void OnDisable() override;

    SceneObject& GetTarget() const { return target ? *target : GetObject(); }
    bool IsPlaying() const { return isPlaying; }
    void SetTweenFactor(float value);

    /// Goes on from the present factor.
    void Play(bool forward);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle() { Play(factor <= 0 || !isForward); }
    /// Stops where it is and tells nobody that it finished.
    void Stop();
    /// Jumps to the end of its direction and finishes now.
    void End();
    /// Finishes in the next frame.
    void SkipToEnd();
    void ResetToBeginning() { Rewind(isForward ? 0 : 1); }
    void ResetToZero() { Rewind(0); }
    /// Writes the value for a factor from 0 to 1.
    void Sample(float at);
    /// Puts back what the target had before the tween first touched it.
    virtual void RestorePrevious() {}

protected:
    virtual void OnUpdate(float eased) = 0;
    virtual void OnFinish() {}
    /// Makes it a plain run from the start, for a tween that code has set up.
    void Restart(float seconds);

private:
    friend class TweenRunner;
    friend class UITweenController;

    void Advance(float seconds);
    void Rewind(float to);
    void Finish();
    float Ease(float at) const;

    ActionCall onFinished;

    Ref<UITweenController> controller;
    bool playsWhenEnabled = true;
    bool isPlaying = false;
    bool isForward = true;
    bool isListed = false;
    float factor = 0;
    float delayLeft = 0;
    uint64_t startFrame = 0;
};

ENUM_NAMES(UITweener::Method, Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut);
ENUM_NAMES(UITweener::Style, Once, Loop, PingPong);
