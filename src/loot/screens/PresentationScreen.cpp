/*
 * Drives a show that subclasses fill in. Once the screen is pushed, Run waits for the model, plays
 * Perform and calls End. A click during Run skips to the same End, and a later click leaves
 * through OnAdvance and Finish. ShowEnd must therefore complete the picture from whatever point
 * Perform had reached.
 */
#include "loot/screens/PresentationScreen.h"

#include "core/text/QelLocalization.h"
#include "engine/base/Guard.h"
#include "engine/effects/Effect.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/sound/AudioSource.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/QelMusicController.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

void PresentationScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, stage, chest, flyingRoot, effectRoot, cannons, headline, headlineTween, flashTween, continuePrompt, music,
           playsMusic);
    ACTIONS(f, OnClickAdvance);
}

Routine PresentationScreen::PushRoutine(ScreenInfo info) {
    const Ref<QelMusicController> menuMusic = QelMusicController::Instance();
    if (playsMusic && menuMusic) {
        // The menu music stays lowered for as long as this hold is kept, and Leave releases it.
        loweredMusic = menuMusic->LowerMusicVolume();
        menuMusic->LoadRecruitMusicClip({this, [this](AudioClip clip) {
                                             music->SetClip(std::move(clip));
                                             music->Play();
                                         }});
    }
    co_await ShowScreen::PushRoutine(info);
}

void PresentationScreen::PostPush() {
    UIScreen::PostPush();
    performing = StartRoutine(Run());
}

Routine PresentationScreen::Run() {
    co_await Until([this] { return stage->IsModelLoadingDone(); });
    try {
        co_await Perform();
    } catch (...) {
        // A failed show is logged and still reaches End, so the player gets the prompt to
        // continue.
        LogFailure(this, "The show");
    }
    End();
}

void PresentationScreen::End() {
    // Removes what a skipped show left in flight.
    flyingRoot->DestroyChildren();
    continuePrompt->SetActive(true);
    ShowEnd();
}

void PresentationScreen::OnClickAdvance() {
    performing.IsActive() ? Skip() : Leave();
}

void PresentationScreen::Skip() {
    // Stopping Run first keeps it from reaching its own End, which would then happen twice.
    performing.Stop();
    End();
}

void PresentationScreen::Leave() {
    // Further clicks while the end plays are ignored, so OnAdvance runs once.
    if (IsClosing() || finishing.IsActive()) return;
    continuePrompt->SetActive(false);
    OnAdvance();
    loweredMusic.Release();
    StartRoutine(Ramp(1, 0, 0.1f, Callback<float>(music.Get(), &AudioSource::SetVolume)));
    finishing = StartRoutine(FinishAndClose());
}

Routine PresentationScreen::FinishAndClose() {
    try {
        co_await Finish();
    } catch (...) {
        // The screen closes even if Finish fails.
        LogFailure(this, "The end of the show");
    }
    CloseScreen();
}

void PresentationScreen::Announce(std::string_view keyOrText) {
    // A visible headline is left alone, so Perform and ShowEnd can both announce without
    // restarting the tween.
    if (headline->GetObject().IsActiveInHierarchy()) return;
    headline->SetText(QelLocalization::Get(keyOrText));
    headlineTween->Play();
}

void PresentationScreen::ClearAnnouncement() {
    headlineTween->ForceEnd();
    headline->GetObject().GetParent()->SetActive(false);
}

void PresentationScreen::Flash() {
    flashTween->Play();
    SpawnEffect("power-born", *chest, 4);
}

void PresentationScreen::FireConfetti() {
    for (const Ref<SceneObject> cannon : cannons)
        Effect::Spawn("confetti", cannon, cannon->GetTransform().GetPosition());
}

void PresentationScreen::SpawnEffect(std::string_view name, const SceneObject& place, float scale) {
    Effect::Spawn(name, effectRoot, place.GetTransform().GetPosition())->GetTransform().SetLocalScale(Vec3(scale));
}
