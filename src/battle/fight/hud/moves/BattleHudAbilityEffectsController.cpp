#include "battle/fight/hud/moves/BattleHudAbilityEffectsController.h"

#include "battle/board/tables/GemModifierData.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/effects/Flight.h"
#include "battle/fight/hud/moves/BattleHudVFXController.h"
#include "battle/fight/rules/combat/PlayerState.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(BattleHudAbilityEffectsController);

namespace {

constexpr float flyingSize = 76;

/// The mark or the colour that the targets get, or else the move's own picture. It may be none.
SpritePtr FindSign(const MoveStamps& stamps) {
    const GemModifierData* mark = GemModifierDataManager::GetDataByModifier(stamps.modifier);
    const auto markPath = mark ? mark->GetTexturePath(static_cast<int>(stamps.owner->Type), 1) : std::nullopt;
    if (markPath) return Sprite::Load(*markPath);
    if (stamps.color != GemType::None) return SharedSpritesHolderDW::Instance()->GetGemSprite(stamps.color);
    const bool hasPicture = stamps.move && !stamps.move->Form->MoveCardIconTexture.empty();
    return hasPicture ? Sprite::Load(stamps.move->Form->MoveCardIconTexture) : nullptr;
}

std::string FormatAmount(const MoveStamps& stamps) {
    if (stamps.amount == 0 || stamps.target == StampTarget::Cells || stamps.target == StampTarget::Shuffle) return "";
    const std::string amount = fmt::format("{:+}", stamps.amount);
    return stamps.target == StampTarget::PinCount ? FillText("!!PERCENT", {amount}) : amount;
}

}  // namespace

void BattleHudAbilityEffectsController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, pinMeterHandle, pinCount, DisableStampEffect, stampLayer, startEffect, GemIcon, amountText, plainSign);
    FIELDS(f, StampEffectFlyTemplate, StampEffectStampTemplate, BurstSound, stampSound, TargetScale);
    FIELDS(f, startSeconds, MinimumFlyTime, FlyInterval, longestVolley, DestroyDelayAfterStamp);
}

void BattleHudAbilityEffectsController::ShowStamps(const MoveStamps& stamps, Completion done) {
    Skip();
    if (DisableStampEffect) return done.Done();
    pendingDone = std::move(done);
    const SpritePtr sign = FindSign(stamps);
    amountText->SetText(FormatAmount(stamps));
    sequence = StartRoutine(StampEffectSequenceCo(sign ? sign : plainSign, FindTargets(stamps)));
}

void BattleHudAbilityEffectsController::Skip() {
    sequence.Stop();
    startEffect->SetActive(false);
    stampLayer->DestroyChildren();
    std::exchange(pendingDone, {}).Done();
}

std::vector<Vec2> BattleHudAbilityEffectsController::FindTargets(const MoveStamps& stamps) const {
    const BattleHudVFXController& effects = *GetComponent<BattleHudVFXController>();
    const BoardView& view = *effects.view;
    std::vector<Vec2> targets;
    const auto add = [&targets](Ref<Transform> place) {
        if (place) targets.emplace_back(place->GetPosition());
    };
    switch (stamps.target) {
    case StampTarget::Cells:
        // Stamps would give the opponent's traps away.
        if (!GemModifierDataManager::IsGemModifierVisible(stamps.modifier, static_cast<int>(stamps.owner->Type))) break;
        for (const CellIndex cell : stamps.cells) targets.push_back(view.GetWorldPoint(BoardGeometry::GetPlace(cell)));
        break;
    case StampTarget::Shuffle:
        if (!stamps.cells.IsEmpty()) targets.push_back(view.GetWorldPoint(BoardGeometry::GetMiddle(stamps.cells)));
        break;
    case StampTarget::Ability:
        for (const MeterPlace meter : stamps.meters) add(effects.FindMeter(meter));
        break;
    case StampTarget::PinMeter: add(pinMeterHandle); break;
    case StampTarget::PinCount: add(pinCount); break;
    }
    return targets;
}

Routine BattleHudAbilityEffectsController::StampEffectSequenceCo(SpritePtr sign, std::vector<Vec2> targets) {
    const BoardView& view = *GetComponent<BattleHudVFXController>()->view;
    startEffect->GetTransform().SetPosition(view.GetTransform().GetPosition());
    GemIcon->SetSprite(sign);
    startEffect->SetActive(true);
    co_await Seconds(startSeconds);

    PlaySoundEffect(BurstSound);
    const float interval = std::min(FlyInterval, longestVolley / static_cast<float>(targets.size() + 1));
    for (size_t i = 0; i < targets.size(); ++i) LaunchStamp(sign, targets[i], interval * static_cast<float>(i));
    startEffect->SetActive(false);
    const float rest = interval * static_cast<float>(targets.size()) + MinimumFlyTime + DestroyDelayAfterStamp;
    co_await Seconds(rest);
    Skip();
}

void BattleHudAbilityEffectsController::LaunchStamp(const SpritePtr& sign, Vec2 target, float delay) {
    if (!StampEffectFlyTemplate.FindPrototype() || !StampEffectStampTemplate.FindPrototype()) return;
    const auto land = [this, sign, target] {
        const Ref<SceneObject> stamp = StampEffectStampTemplate.Instantiate(stampLayer);
        stamp->GetTransform().SetPosition(Vec3(target, 0));
        stamp->GetComponentInChildren<Image>()->SetSprite(sign);
        PlaySoundEffect(stampSound);
    };
    const Vec2 from = startEffect->GetTransform().GetPosition();
    const Flight::Course course{.from = from,
                                .to = target,
                                .bend = {(from.x - target.x) * 0.35f, 60},
                                .delay = delay,
                                .seconds = MinimumFlyTime,
                                .size = Vec2(flyingSize),
                                .scales = {1, TargetScale}};
    StampEffectFlyTemplate.Instantiate(stampLayer)->Launch(sign, course, {this, land});
}
