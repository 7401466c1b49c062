#pragma once

#include "core/Singleton.h"
#include "engine/base/Color.h"

class Image;
class UITweenController;

/// Covers the stage while one figure is swapped for another: `{"use": "roster/stage-fade"}` fills its parent.
class WrestlerScreenFadeController : public Singleton<WrestlerScreenFadeController> {
public:
    void Describe(Fields& f) override;

    void ShowBlackFade(Completion done, bool isWhite, float duration);
    void HideBlackFade(Completion done, bool isWhite, float duration);
    bool IsAnimationActive() const;

private:
    void Play(UITweenController& tweens, Completion done, bool isWhite, float duration);

    Ref<UITweenController> FadeBlackShowTween, FadeBlackHideTween;
    Ref<Image> FadePlane;
    Color darkColor;
};
