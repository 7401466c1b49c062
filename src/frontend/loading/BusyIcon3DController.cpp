/*
 * Fades the busy icon in and out by a routine that moves its alpha towards a target. At most one
 * fade runs, since StartFade stops the last one first.
 */
#include "frontend/loading/BusyIcon3DController.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(BusyIcon3DController);

void BusyIcon3DController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, alphaRoot);
}

void BusyIcon3DController::OnCreate() {
    Singleton::OnCreate();
    World::KeepAcrossScenes(GetObject());
    alphaRoot->SetAlpha(0);
    EnableBusyIcon(true);
}

void BusyIcon3DController::StartFade(float targetAlpha) {
    StopFade();
    fade = World::StartRoutine(FadingSequence(std::clamp(targetAlpha, 0.f, 1.f)));
}

// The fade counts frames and not time, because a frame during a load may be long.
Routine BusyIcon3DController::FadingSequence(float targetAlpha) {
    constexpr float step = 0.2f;
    alphaRoot->GetObject().SetActive(true);
    while (alphaRoot->GetAlpha() != targetAlpha) {
        const float alpha = alphaRoot->GetAlpha();
        // The clamp lands exactly on the target, which ends the loop: from 0 to 1 takes about five
        // frames, and from 0.9 to 1 just one.
        alphaRoot->SetAlpha(std::clamp(targetAlpha, alpha - step, alpha + step));
        co_await NextFrame();
    }
    alphaRoot->GetObject().SetActive(targetAlpha > 0);
}
