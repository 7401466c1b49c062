#include "battle/board/view/pieces/BlockView.h"

#include "battle/board/rules/level/BoardTemplate.h"
#include "battle/board/view/BoardGeometry.h"
#include "battle/board/view/marks/PZGameGemModifierIcon.h"
#include "core/json/FieldReaders.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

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
    FIELDS(f, halo, modifierTemplate);
}

void BlockView::Begin(const BoardChange& change, SpritePtr itemPicture) {
    serial = change.piece;
    motion.Rest(change.to);
    isHeld = false;
    restingScale = shownScale = 1;
    shownTime = change.time;
    SetLook(change.look);
    image->SetFit(itemPicture ? ImageFit::KeepAspect : ImageFit::Stretch);
    image->SetOverrideSprite(std::move(itemPicture));
    Play({});
    SetPreview(nullptr, change.time);
    ShowSign(change.time);
    SetShining(false);
}

void BlockView::SetLook(const BoardLook& value) {
    LookView::SetLook(value);
    if (PZGameGemModifierIcon::IsShownOn(value)) {
        if (!modifierIcon) modifierIcon = modifierTemplate.Instantiate(GetObject());
        modifierIcon->Show(value);
    } else if (modifierIcon) {
        Destroy(modifierIcon->GetObject());
    }
}

void BlockView::SetPreview(const BoardTemplate* powerGem, double time) {
    previewedGem = powerGem;
    previewTime = time;
}

std::string BlockView::GetPicture() const {
    const std::string picture = LookView::GetPicture();
    return signedGem ? picture + "#" + QZUtils::LoadString(signedGem->keys, "sign", "") : picture;
}

void BlockView::SetShining(bool isShining) {
    halo->GetObject().SetActive(isShining);
}

bool BlockView::Animate(const BoardGeometry& geometry, double time, float lowestRow) {
    place = motion.GetPlace(time);
    const bool hasLanded = motion.IsFalling() && time >= motion.GetEndTime();
    if (hasLanded) {
        if (!IsGesturing(time) && !IsLeaving()) Play(Gesture::Kind::Land, motion.GetEndTime());
        motion.Rest(motion.GetCell());
    }
    if (motion.IsFalling()) place.y = std::min(place.y, lowestRow);

    const float step = swellPerSecond * static_cast<float>(time - std::exchange(shownTime, time));
    shownScale += std::clamp(restingScale * (isHeld ? heldScale : 1) - shownScale, -step, step);
    Pose(geometry, place, shownScale * GetBreath(time), time);

    const float alpha =
        motion.IsFalling() ? glm::smoothstep(unseenCoverage, seenCoverage, geometry.GetCoverage(place)) : 1;
    image->SetAlpha(alpha);
    if (modifierIcon) modifierIcon->SetAlpha(alpha);
    ShowSign(time);
    AnimateHalo(time, alpha);
    return hasLanded;
}

float BlockView::GetBreath(double time) const {
    if (!IsPowerGem(GetLook().gemType)) return 1;
    return 1 + breathDepth * static_cast<float>(std::sin(time * breathRadiansPerSecond + serial));
}

void BlockView::ShowSign(double time) {
    if (signedGem == previewedGem || time < previewTime) return;
    signedGem = previewedGem;
    ShowPicture();
    if (signedGem && !IsGesturing(time) && !IsLeaving()) Play(Gesture::Kind::Bump, time);
}

void BlockView::AnimateHalo(double time, float alpha) {
    if (!halo->IsActiveAndEnabled()) return;
    halo->SetAlpha(alpha);
    halo->GetTransform().SetLocalEulerAngles({0, 0, std::fmod(time * haloDegreesPerSecond, 360)});
}
