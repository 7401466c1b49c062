/*
 * Moves the pin meter's handle towards the notch of the latest record, and shows the lock, the
 * warning lights and how many notches a move has gained. An animated Show sets the target and
 * starts the count; OnFrame then eases the handle, counts the notches it passes and fades the
 * group. ShowValue keeps bar and handle at the same value.
 */
#include "battle/fight/hud/pins/PinMeterView.h"

#include "battle/fight/rules/records/PinRecords.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(PinMeterView);

namespace {

/// The handle closes this many times its gap in a second, and never moves more slowly than so many meters a second.
constexpr float easeRate = 5;
constexpr float leastSpeed = 0.12f;
constexpr float fadeSeconds = 0.15f;
constexpr double bubbleSeconds = 1;

}  // namespace

void PinMeterView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, group, p1Fill, handle, pinnedLights, matchCountText, lockedTurnsText, lockMeterTween, unlockMeterTween);
    FIELDS(f, pinMeterSound, dominationGlows, unlockFXTemplate);
    ACTIONS(f, OnClickMeter);
}

void PinMeterView::Show(const PinMeterRecord& record, bool animate) {
    notchCount = record.notchCount;
    // A reset does not cut short a fade that StepBack has asked for; other records bring the meter
    // back.
    if (record.cause != PinMeterCause::Reset) returnTime = 0;
    // Notches spread evenly from 0 to 1: with 5 of them, notch 3 lies at 0.75. A single notch sits
    // in the middle, which also avoids a division by zero.
    destScrollbarValue = notchCount > 1 ? static_cast<float>(record.after) / static_cast<float>(notchCount - 1) : 0.5f;
    SetWarningLight(PlayerType::User, record.after == 0);
    SetWarningLight(PlayerType::Opponent, record.after == notchCount - 1);
    ShowLock(record.freezeCounter);
    if (!animate) return ShowValue(destScrollbarValue);
    // After a reset the handle still glides to its target, but without sound or count.
    if (record.cause == PinMeterCause::Reset || record.after == record.before) return;

    startNotch = record.before;
    currentMatchCount = 0;
    // Infinity means that the count is still running; OnFrame replaces it with a real end time
    // when the handle stops. Zero keeps the bubble hidden for causes other than a move.
    bubbleEndTime = record.cause == PinMeterCause::Move ? INFINITY : 0;
    PlaySoundEffect(pinMeterSound);
    for (const char* step : {"Fight2_ExplainAbilityCharge", "Fight4_ExplainPinMeter"})
        Neighbour<ITutorial>().StartTutorialIfPrevStateComplete(step);
}

void PinMeterView::StepBack(float seconds) {
    returnTime = World::GetClock().GetTime() + seconds;
}

void PinMeterView::OnFrame() {
    const Clock& clock = World::GetClock();
    // Alpha falls until returnTime and rises after it, and a full fade takes 0.15 seconds either
    // way.
    const float fading = (clock.GetTime() < returnTime ? -1.f : 1.f) * clock.GetFrameTime() / fadeSeconds;
    group->SetAlpha(std::clamp(group->GetAlpha() + fading, 0.f, 1.f));
    // Once fully faded, the meter lets touches through.
    group->SetBlocksRaycasts(group->GetAlpha() > 0);

    if (IsMoving()) {
        const float gap = destScrollbarValue - currentScrollbarValue;
        // A gap of 0.5 closes at 2.5 a second; below a gap of 0.024 the least speed takes over, so
        // the handle arrives instead of creeping.
        const float step = std::max(std::abs(gap) * easeRate, leastSpeed) * clock.GetFrameTime();
        ShowValue(step >= std::abs(gap) ? destScrollbarValue : currentScrollbarValue + std::copysign(step, gap));
        if (std::isinf(bubbleEndTime)) CountPassedNotches();
    } else if (std::isinf(bubbleEndTime)) {
        bubbleEndTime = clock.GetTime() + bubbleSeconds;
    }
    matchCountText->GetObject().SetActive(currentMatchCount > 0 && clock.GetTime() < bubbleEndTime);
}

void PinMeterView::ShowValue(float value) {
    currentScrollbarValue = value;
    p1Fill->SetFillAmount(value);
    handle->SetAnchors({value, 0.5f}, {value, 0.5f});
}

void PinMeterView::CountPassedNotches() {
    // Rounds to the nearest notch: with 5 notches, a value of 0.6 gives 2.4 and so notch 2, which
    // is one passed from a start at 1.
    const int notch = static_cast<int>(std::lround(currentScrollbarValue * static_cast<float>(notchCount - 1)));
    const int passed = std::abs(notch - startNotch);
    if (std::exchange(currentMatchCount, passed) != passed) matchCountText->SetText(fmt::format("×{}", passed));
}

void PinMeterView::ShowLock(int freezeCounter) {
    if (freezeCounter > 0) lockedTurnsText->SetText(std::to_string(freezeCounter));
    // The tweens play only when the lock changes, while the number above is renewed at each record
    // of a locked meter.
    if (isLocked == (freezeCounter > 0)) return;
    isLocked = !isLocked;
    if (isLocked) return lockMeterTween->Play();
    unlockMeterTween->Play();
    unlockFXTemplate.Instantiate(handle->GetObject());
}

// An empty side equals neither of the two, so both glows go out.
void PinMeterView::ShowDomination(std::optional<PlayerType> pinnedSide) {
    for (const PlayerType side : {PlayerType::User, PlayerType::Opponent})
        dominationGlows[static_cast<size_t>(side)]->SetActive(side == pinnedSide);
}

void PinMeterView::SetWarningLight(PlayerType side, bool isOn) {
    pinnedLights[static_cast<size_t>(side)]->SetActive(isOn);
}

Transform& PinMeterView::GetHandle() const {
    return handle->GetTransform();
}

void PinMeterView::OnClickMeter() {
    ToolTip::Show(handle->GetObject(), isLocked ? "!!FIGHT_PIN_METER_LOCKED" : "!!FIGHT_PIN_METER_TIP", 380);
}
