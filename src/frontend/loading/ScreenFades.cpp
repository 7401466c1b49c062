#include "frontend/loading/ScreenFades.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Theme.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/framework/tweens/UITweener.h"

COMPONENT(ScreenFadeController);
COMPONENT(GlobalBGScreenFadeController);

namespace {

void SetDuration(const UITweenController& tweens, float duration) {
    for (const Ref<UITweener> tween : tweens.GetTweens()) tween->duration = duration;
}

}  // namespace

void ScreenFadeController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, FadeBlackShowTween, FadeBlackHideTween, FadePlane, group, StartBlack);
}

void ScreenFadeController::OnCreate() {
    Singleton::OnCreate();
    if (!StartBlack) return;
    group->GetObject().SetActive(true);
    group->SetAlpha(1);
}

void ScreenFadeController::ShowBlackFade(Completion done, bool isWhite) {
    Play(*FadeBlackShowTween, std::move(done), isWhite);
}

void ScreenFadeController::HideBlackFade(Completion done, bool isWhite) {
    Play(*FadeBlackHideTween, std::move(done), isWhite);
}

void ScreenFadeController::Play(UITweenController& tween, Completion done, bool isWhite) {
    FadePlane->SetColor(Theme::FindColor(isWhite ? "white" : "ink").value());
    tween.Play(std::move(done));
}

bool ScreenFadeController::IsAnimationActive() const {
    return FadeBlackShowTween->IsPlaying() || FadeBlackHideTween->IsPlaying();
}

void GlobalBGScreenFadeController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, DarkenTween, BrightenTween);
}

void GlobalBGScreenFadeController::DarkenPanel(Completion darkest, float duration) {
    SetDuration(*DarkenTween, duration);
    DarkenTween->Play(Completion(this, [this, darkest](Outcome outcome) {
        darkest.Finish(outcome);
        if (outcome == Outcome::Done) BrightenTween->Play();
    }));
}

void GlobalBGScreenFadeController::BrightenPanel(Completion done, float duration) {
    SetDuration(*BrightenTween, duration);
    BrightenTween->Play(std::move(done));
}

bool GlobalBGScreenFadeController::IsAnimationActive() const {
    return DarkenTween->AnyTweenPlaying() || BrightenTween->AnyTweenPlaying();
}
