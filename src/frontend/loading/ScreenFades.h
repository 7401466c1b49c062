#pragma once

#include "core/Singleton.h"

class CanvasGroup;
class Image;
class UITweenController;

/// Fades the whole screen to black or white, and back. A scene places it with the template "frontend/screen-fade".
class ScreenFadeController : public Singleton<ScreenFadeController> {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    void ShowBlackFade(Completion done = {}, bool isWhite = false);
    void HideBlackFade(Completion done = {}, bool isWhite = false);
    bool IsAnimationActive() const;

private:
    void Play(UITweenController& tween, Completion done, bool isWhite);

    Ref<UITweenController> FadeBlackShowTween;
    Ref<UITweenController> FadeBlackHideTween;
    Ref<Image> FadePlane;
    Ref<CanvasGroup> group;
    /// The scene begins covered.
    bool StartBlack = false;
};

/// Dims what lies behind the screens for a moment, so that it can be changed unseen. A scene places it with the
/// template "frontend/background-fade".
class GlobalBGScreenFadeController : public Singleton<GlobalBGScreenFadeController> {
public:
    void Describe(Fields& f) override;

    /// `darkest` is answered when it is dark; then it brightens again by itself.
    void DarkenPanel(Completion darkest, float duration);
    void BrightenPanel(Completion done, float duration);
    bool IsAnimationActive() const;

private:
    Ref<UITweenController> DarkenTween;
    Ref<UITweenController> BrightenTween;
};
