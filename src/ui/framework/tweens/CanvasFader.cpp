#include "ui/framework/tweens/CanvasFader.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/World.h"
#include "ui/framework/tweens/Ramp.h"

COMPONENT(CanvasFader);

// Fades run on the world, so that a canvas that is switched off meanwhile does not stay half faded.
void CanvasFader::FadeStart(float seconds) {
    if (!group) {
        addedGroup = !GetComponent<CanvasGroup>();
        group = GetObject().GetOrAddComponent<CanvasGroup>();
        startAlpha = group->GetAlpha();
    }
    fade.Stop();
    fade = World::StartRoutine(FadeTo(0, seconds));
}

void CanvasFader::FadeBackIn(float seconds) {
    fade.Stop();
    fade = World::StartRoutine(FadeInAndLeave(seconds));
}

Routine CanvasFader::FadeTo(float alpha, float seconds) {
    return Ramp(group->GetAlpha(), alpha, seconds, {group.Get(), &CanvasGroup::SetAlpha});
}

Routine CanvasFader::FadeInAndLeave(float seconds) {
    if (group) co_await FadeTo(startAlpha, seconds);
    if (addedGroup) Destroy(group);
    Destroy(this);
}
