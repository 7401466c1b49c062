#include "battle/fight/hud/moves/AbilityFillTileScript.h"

#include "battle/fight/rules/combat/AbilityState.h"
#include "core/motion/Numerics.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/framework/tweens/UITweener.h"

COMPONENT(AbilityFillTileScript);

namespace {

/// The light line on top of the fill, as a fraction of the window.
constexpr float endCapHeight = 0.06f;
constexpr float endCapWhiteness = 0.45f;
/// Until it is full the fill stays below this, so that one missing gem can be seen.
constexpr float highestUnfinished = 0.92f;

}  // namespace

MoveMeter MoveMeter::Of(const AbilityState& move) {
    return {move.CostFilled, move.MaxFillAmount, move.CurrentCooldown};
}

void AbilityFillTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, group, frame, FillBar, FillBarEndCap, AbilityIconImage, GemIconImage, ownFrame, rivalFrame, plainIcon);
    FIELDS(f, AbilityReadyGroup, selectedMark, shade, padlock, cooldownGroup, cooldownText, MoveLevelObj,
           MoveLevelText);
    FIELDS(f, introTween, arrivalTween, refusalTween, AbilityReadyShowTween, AbilityUseTween);
    FIELDS(f, fillColors, readySound, AbilityUseSound, FillBarTickSpeed, introSecondsPerSlot);
}

void AbilityFillTileScript::Init(const AbilityState& move, PlayerType side, MoveMeter newMeter) {
    const AbilityData& form = *move.Item.Form;
    const SharedSpritesHolderDW& gems = *SharedSpritesHolderDW::Instance();
    slot = move.Index;
    color = form.CostType;
    meter = newMeter;
    shownFraction = meter.GetFraction();
    holdSeconds = 0;
    isBlocked = false;

    frame->SetSprite(side == PlayerType::User ? ownFrame : rivalFrame);
    const SpritePtr icon = form.MoveCardIconTexture.empty() ? nullptr : Sprite::Load(form.MoveCardIconTexture);
    AbilityIconImage->SetSprite(icon ? icon : plainIcon);
    GemIconImage->SetSprite(gems.GetGemSprite(color));
    FillBar->SetColor(IsColoredGem(color) ? fillColors[GetGemSlot(color)] : gems.GetGemColor(color));
    FillBarEndCap->SetColor(Mix(FillBar->GetColor(), Color::White(), endCapWhiteness));
    MoveLevelText->SetText(std::to_string(move.Item.AbilityLevel()));
    Select(false);
    ShowFill();
    ShowReadiness();
}

void AbilityFillTileScript::SetBlocked(bool blocked) {
    isBlocked = blocked;
    ShowReadiness();
}

void AbilityFillTileScript::OnFrame() {
    holdSeconds -= World::GetClock().GetFrameTime();
    if (holdSeconds > 0) return;
    if (shownFraction != meter.GetFraction()) {
        shownFraction =
            EngineUtils::TickTowards(shownFraction, meter.GetFraction(), FillBarTickSpeed, 3 * FillBarTickSpeed);
        ShowFill();
    }
    if (CanBeUsed() == AbilityReadyGroup->IsActiveSelf() && shownCooldown == meter.cooldown) return;
    if (CanBeUsed()) {
        AbilityReadyShowTween->Play();
        PlaySoundEffect(readySound);
    }
    ShowReadiness();
}

void AbilityFillTileScript::ShowFill() {
    const float height = shownFraction < 1 ? shownFraction * highestUnfinished : 1;
    FillBarEndCap->SetFillAmount(height);
    FillBar->SetFillAmount(std::max(height - endCapHeight, 0.f));
}

void AbilityFillTileScript::ShowReadiness() {
    shownCooldown = meter.cooldown;
    AbilityReadyGroup->SetActive(CanBeUsed());
    shade->SetActive(isBlocked || shownCooldown > 0);
    padlock->SetActive(isBlocked && shownCooldown < 1);
    cooldownGroup->SetActive(shownCooldown > 0);
    if (shownCooldown > 0) cooldownText->SetText(std::to_string(shownCooldown));
}

void AbilityFillTileScript::Select(bool isSelected) {
    selectedMark->SetActive(isSelected);
}

void AbilityFillTileScript::ToggleButton(bool isOn) {
    group->SetBlocksRaycasts(isOn);
}

void AbilityFillTileScript::PlayIntro() {
    for (const Ref<UITweener> tween : introTween->GetTweens()) {
        tween->delay = static_cast<float>(slot) * introSecondsPerSlot;
    }
    introTween->Play();
}

void AbilityFillTileScript::PlayArrival() {
    if (!AbilityReadyShowTween->IsPlaying()) arrivalTween->Play();
}

void AbilityFillTileScript::PlayRefusal() {
    refusalTween->Play();
}

void AbilityFillTileScript::PlayUseAnimation() {
    HoldFill(0);
    AbilityUseTween->Play();
    PlaySoundEffect(AbilityUseSound);
    Effect::Spawn("move-fired", GetObject(), GetTransform().GetPosition())->SetColor(FillBarEndCap->GetColor());
}
