/*
 * Puts a text at a point of the screen and leaves the rest to one routine, which shows it, waits
 * and hides it.
 */
#include "ui/framework/overlays/TimedNotice.h"

#include "engine/canvas/Canvas.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/overlays/KeepOnScreen.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(TimedNotice);

void TimedNotice::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, panel, simpleNotice, showTween, hideTween);
}

void TimedNotice::Show(Vec2 screenPoint, std::string_view text, float seconds) {
    simpleNotice->SetText(text);
    panel->GetObject().SetActive(true);
    panel->GetTransform().SetPosition(Canvas::Of(GetObject())->ScreenToWorld(screenPoint));
    KeepOnScreen(*panel);
    // A notice of 3 s that is replaced after 2 s would otherwise take the new text down 1 s later.
    staying.Stop();
    staying = StartRoutine(Stay(seconds));
}

Routine TimedNotice::Stay(float seconds) {
    showTween->Play();
    co_await Seconds(seconds);
    co_await hideTween->PlayAndWait();
    panel->GetObject().SetActive(false);
}
