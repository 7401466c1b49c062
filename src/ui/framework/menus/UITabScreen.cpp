/*
 * Plays a tab screen's intro and outro; where a tween is absent, what would follow it happens at
 * once, so hooks and callbacks run either way.
 */
#include "ui/framework/menus/UITabScreen.h"

#include "engine/base/Guard.h"
#include "engine/templates/Fields.h"
#include "ui/framework/screens/OptionalFields.h"
#include "ui/framework/tweens/UITweenController.h"

void UITabScreen::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, introTween, outroTween);
}
COMPONENT(UITabScreen);
MAY_BE_LEFT_OUT(UITabScreen, introTween, outroTween);

void UITabScreen::Intro() {
    if (!introTween) return OnIntroFinished();
    introTween->PlayWithCallback({this, &UITabScreen::OnIntroFinished});
}

void UITabScreen::Outro(Callback<> onFinished) {
    // `onFinished` goes first, so a bar that waits for the outro makes its next screen before this
    // one is cleaned up and destroyed.
    const Callback<> finish(this, [this, onFinished] {
        Guarded(this, "What follows its outro", onFinished);
        Cleanup();
        Destroy(GetObject());
    });
    outroTween ? outroTween->PlayWithCallback(finish) : finish();
}

bool UITabScreen::AnyTweenPlaying() const {
    return (introTween && introTween->IsPlaying()) || (outroTween && outroTween->IsPlaying());
}
