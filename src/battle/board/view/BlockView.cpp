/*
 * Shows one piece on the board and moves it frame by frame. `Begin` resets everything a previous
 * piece may have left behind, and the setters then change the look, the previewed power gem and
 * the halo. `Animate` takes the place from the motion, settles a piece that has landed, and
 * derives scale and alpha from the result; the sign and halo share that alpha, so they fade with
 * the piece.
 */
#include "battle/board/view/BlockView.h"

#include "battle/board/level/BoardTemplate.h"
#include "battle/board/view/BoardGeometry.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(BlockView);

namespace {

constexpr float heldScale = 1.12f;
constexpr float swellPerSecond = 3;
/// A piece fades while it is above the board or falls through a gap.
constexpr float unseenCoverage = 0.25f;
constexpr float seenCoverage = 0.75f;
constexpr float breathDepth = 0.05f;
constexpr double breathRadiansPerSecond = 4.5;
constexpr double haloDegreesPerSecond = 70;

}  // namespace

void BlockView::Describe(Fields& f) {
    LookView::Describe(f);
    FIELDS(f, sign, preview, halo, counterBadge);
}

void BlockView::Begin(const BoardChange& change) {
    serial = change.piece;
    motion.Rest(change.to);
    isHeld = false;
    restingScale = shownScale = 1;
    shownTime = change.time;
    SetLook(change.look);
    Play({});
    SetPreview(nullptr, change.time);
    SetCombining(false);
}

void BlockView::SetLook(const BoardLook& value) {
    LookView::SetLook(value);
    // A counter of 1 or less shows no badge.
    const bool showsCounter = value.modifier != GemModifier::None && value.counter > 1;
    counterBadge->SetActive(showsCounter);
    if (showsCounter) counterBadge->GetComponentInChildren<Label>()->SetText(std::to_string(value.counter));
}

void BlockView::SetPreview(const BoardTemplate* powerGem, double time) {
    // Setting the same gem again returns here, so its appear gesture is not restarted.
    if (std::exchange(previewedGem, powerGem) == powerGem) return;
    sign->GetObject().SetActive(powerGem != nullptr);
    if (!powerGem) return;
    preview->SetSprite(Sprite::Load(powerGem->GetPicture({})));
    previewGesture = Gesture::Start(Gesture::Kind::Appear, time);
}

void BlockView::SetCombining(bool isCombining) {
    halo->GetObject().SetActive(isCombining);
}

bool BlockView::Animate(const BoardGeometry& geometry, double time, float lowestRow) {
    place = motion.GetPlace(time);
    const bool hasLanded = motion.IsFalling() && time >= motion.GetEndTime();
    if (hasLanded) {
        // The gesture starts when the fall ended, not at this frame, so a late frame does not
        // delay it. It is skipped if another gesture is running or the piece is leaving.
        if (!IsGesturing(time) && !IsLeaving()) Play(Gesture::Kind::Land, motion.GetEndTime());
        motion.Rest(motion.GetCell());
    }
    // Rows count downwards, so the minimum keeps a falling piece from sinking below `lowestRow`.
    if (motion.IsFalling()) place.y = std::min(place.y, lowestRow);

    // The scale moves at most 3 per second: a frame of 0.02 s allows 0.06, so 1 to 1.12 takes two
    // frames. Time must not run backwards, or the clamp's bounds would swap.
    const float step = swellPerSecond * static_cast<float>(time - std::exchange(shownTime, time));
    shownScale += std::clamp(restingScale * (isHeld ? heldScale : 1) - shownScale, -step, step);
    Pose(geometry, place, shownScale * GetBreath(time), time);

    const float alpha =
        motion.IsFalling() ? glm::smoothstep(unseenCoverage, seenCoverage, geometry.GetCoverage(place)) : 1;
    image->SetAlpha(alpha);
    AnimateSigns(time, alpha);
    return hasLanded;
}

float BlockView::GetBreath(double time) const {
    if (!IsPowerGem(GetLook().gemType)) return 1;
    // The scale swings between 0.95 and 1.05. The serial shifts the phase, so that power gems do
    // not all breathe in step.
    return 1 + breathDepth * static_cast<float>(std::sin(time * breathRadiansPerSecond + serial));
}

void BlockView::AnimateSigns(double time, float alpha) {
    if (previewedGem) {
        sign->SetAlpha(alpha);
        sign->GetTransform().SetLocalScale(Vec3(previewGesture.GetPose(time).scale, 1));
    }
    if (halo->IsActiveAndEnabled()) {
        halo->SetAlpha(alpha);
        // Wrapped to less than a full turn: after 6 s, 420 degrees become 60.
        halo->GetTransform().SetLocalEulerAngles({0, 0, std::fmod(time * haloDegreesPerSecond, 360)});
    }
}
