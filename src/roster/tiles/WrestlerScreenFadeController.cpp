/*
 * Plays a show or a hide tween over a plane in the chosen colour. Both public fades go through
 * Play, which colours the plane and sets the times before it starts the tweens and hands them the
 * completion.
 */
#include "roster/tiles/WrestlerScreenFadeController.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/framework/tweens/UITweener.h"

COMPONENT(WrestlerScreenFadeController);

void WrestlerScreenFadeController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, FadeBlackShowTween, FadeBlackHideTween, FadePlane, darkColor);
}

void WrestlerScreenFadeController::ShowBlackFade(Completion done, bool isWhite, float duration) {
    Play(*FadeBlackShowTween, std::move(done), isWhite, duration);
}

void WrestlerScreenFadeController::HideBlackFade(Completion done, bool isWhite, float duration) {
    Play(*FadeBlackHideTween, std::move(done), isWhite, duration);
}

bool WrestlerScreenFadeController::IsAnimationActive() const {
    return FadeBlackShowTween->AnyTweenPlaying() || FadeBlackHideTween->AnyTweenPlaying();
}

void WrestlerScreenFadeController::Play(UITweenController& tweens, Completion done, bool isWhite, float duration) {
    FadePlane->SetColor(isWhite ? Color::White() : darkColor);
    // The durations are overwritten on each call, before the start, so the length of an earlier
    // fade does not carry over.
    for (const Ref<UITweener>& tween : tweens.GetTweens()) tween->duration = duration;
    tweens.Play(std::move(done));
}
