#include "tutorial/panel/TutorialPanel.h"

#include "engine/input/InputModule.h"
#include "engine/input/Things.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "resources/audio/QelSoundPlayer.h"
#include "tutorial/panel/ThingPlace.h"
#include "tutorial/panel/TutorialArrows.h"
#include "tutorial/panel/TutorialHand.h"
#include "tutorial/panel/TutorialPoster.h"
#include "tutorial/panel/TutorialSpeech.h"
#include "tutorial/panel/TutorialVeil.h"
#include "tutorial/tables/TutorialState.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/overlays/ToolTip.h"

COMPONENT(TutorialPanel);

namespace {

/// For so long the player may read before he is told that a tap leads on.
constexpr float secondsToHint = 10;

}  // namespace

void TutorialPanel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, veil, speech, poster, tapHint, pointers, hand, arrows);
    ACTIONS(f, OnClickContinue, OnClickLeave);
}

void TutorialPanel::OnCreate() {
    GetInputModule().clicking.Connect(this, &TutorialPanel::OnClicking);
    veil->tapped.Connect(this, &TutorialPanel::OnVeilTapped);
}

// A tap first does what it always does, and only then goes the lesson on.
void TutorialPanel::OnFrame() {
    std::vector<std::function<void()>> taps;
    for (Pointing& pointing : pointings) {
        if (std::exchange(pointing.wasTapped, false)) taps.push_back(pointing.tapped);
    }
    for (const auto& tapped : taps) tapped();
    if (std::exchange(takesBackKey, veil->IsCovering()) != takesBackKey) {
        BackButtonManager::SetTakesBackKey({this, &TutorialPanel::OnClickLeave}, takesBackKey);
    }
    if (speech->IsShown()) speech->KeepClearOf(FindBusyPlaces());
}

Hold TutorialPanel::Show(const TutorialState& step, std::function<void(Answer)> newAnswer) {
    shownNumber = ++lastNumber;
    answer = std::move(newAnswer);
    using enum TutorialState::PopupTypeEnum;
    if (step.PopupType == FullScreenODL) {
        poster->ShowPicture(step.FullScreenODL, step.FullScreenODLFlash);
    } else if (step.PopupType == fullScreenText) {
        poster->ShowTitle(step.TextHeader, step.Text);
    } else if (!step.Text.empty() || !step.ButtonText.empty()) {
        speech->KeepClearOf(FindBusyPlaces());
        speech->Show(step);
    }
    const bool hasButton = speech->IsShown() && !step.ButtonText.empty();
    continuesAtTap = step.UseFullScreenCollider() && !hasButton && step.ShouldEndFunctionCalls.empty();
    AwaitTap(continuesAtTap);
    return Hold([panel = Ref(this), number = shownNumber] {
        if (panel) panel->Hide(number);
    });
}

void TutorialPanel::Hide(int showNumber) {
    if (showNumber != shownNumber) return;
    shownNumber = 0;
    answer = nullptr;
    AwaitTap(false);
    speech->Hide();
    poster->Hide();
}

void TutorialPanel::AwaitTap(bool isDue) {
    invitation.Stop();
    tapHint->SetActive(false);
    if (isDue) invitation = StartRoutine(InviteTap());
}

Routine TutorialPanel::InviteTap() {
    co_await RealSeconds(secondsToHint);
    tapHint->SetActive(true);
}

Hold TutorialPanel::PointAt(TutorialTargetsPtr targets, PointerLook look, std::function<void()> tapped) {
    const int number = ++lastNumber;
    pointings.push_back({.number = number, .things = targets, .tapped = std::move(tapped)});
    const Ref<TutorialPointer> pointer = MakePointer(std::move(targets), look);
    return Hold([panel = Ref(this), pointer, number] {
        if (panel) panel->StopPointing(number);
        if (pointer) pointer->Leave();
    });
}

Ref<TutorialPointer> TutorialPanel::MakePointer(TutorialTargetsPtr targets, const PointerLook& look) {
    if (look.pointer == Pointer::Arrow) {
        const Ref<TutorialArrows> pointer = arrows.Instantiate(pointers);
        pointer->Begin(std::move(targets), look.offset);
        return pointer;
    }
    const Ref<TutorialHand> pointer = hand.Instantiate(pointers);
    const auto motion = look.pointer == Pointer::Drag ? TutorialHand::Motion::Slide : TutorialHand::Motion::Tap;
    pointer->Begin(std::move(targets), motion, look.offset, static_cast<TutorialHand::Side>(look.animation));
    return pointer;
}

void TutorialPanel::StopPointing(int number) {
    std::erase_if(pointings, [=](const Pointing& pointing) { return pointing.number == number; });
}

Hold TutorialPanel::Restrict(TutorialTargetsPtr open, TutorialTargetsPtr lit) {
    return veil->Cover(std::move(open), std::move(lit));
}

void TutorialPanel::HideArrows() {
    for (const Ref<TutorialArrows> pointer : pointers->GetComponentsInChildren<TutorialArrows>()) pointer->Leave();
    veil->HideLit();
}

Hold TutorialPanel::ShowSwipe(TutorialTargetsPtr things) {
    const Ref<TutorialHand> pointer = hand.Instantiate(pointers);
    pointer->Begin(std::move(things), TutorialHand::Motion::Slide);
    return Hold([pointer] {
        if (pointer) pointer->Leave();
    });
}

void TutorialPanel::ShowToolTip(Ref<SceneObject> thing, const std::string& text) {
    ToolTip::Explain(thing ? *thing : GetObject(), text);
}

void TutorialPanel::OnClickContinue() {
    Tell(Answer::Continue);
}

void TutorialPanel::OnClickLeave() {
    Tell(Answer::Back);
}

void TutorialPanel::OnClicking(const PointerEvent& event) {
    for (Pointing& pointing : pointings) {
        const auto isUsed = [&](const Ref<SceneObject>& thing) { return event.hit && IsUsedBy(*event.hit, *thing); };
        pointing.wasTapped = pointing.wasTapped || std::ranges::any_of(pointing.things->Get(), isUsed);
    }
}

void TutorialPanel::OnVeilTapped() {
    for (const Ref<TutorialHand> pointer : pointers->GetComponentsInChildren<TutorialHand>()) pointer->Urge();
    const Ref<QelSoundPlayer> sounds = QelSoundPlayer::Instance();
    if (continuesAtTap && sounds) sounds->PlayClickSound1();
    Tell(continuesAtTap ? Answer::Continue : Answer::TapElsewhere);
}

void TutorialPanel::Tell(Answer given) {
    const std::function<void(Answer)> listener = answer;
    if (listener) listener(given);
}

bool TutorialPanel::IsClear() const {
    return shownNumber == 0 && pointings.empty() && !veil->IsCovering() && pointers->GetChildren().empty();
}

std::vector<Ref<SceneObject>> TutorialPanel::GetPointedThings() const {
    std::vector<Ref<SceneObject>> things;
    for (const Pointing& pointing : pointings) std::ranges::copy(pointing.things->Get(), std::back_inserter(things));
    return things;
}

std::vector<Rect> TutorialPanel::FindBusyPlaces() const {
    std::vector<Rect> places = veil->GetOpenings();
    for (const Ref<SceneObject>& thing : GetPointedThings()) {
        if (const std::optional<Rect> place = FindPlaceOn(veil->GetObject(), *thing)) places.push_back(*place);
    }
    for (const Ref<TutorialHand> pointer : pointers->GetComponentsInChildren<TutorialHand>()) {
        if (!pointer->GetGlovePlace().IsEmpty()) places.push_back(pointer->GetGlovePlace());
    }
    return places;
}
