#include "battle/fight/hud/sides/HeroPortraitScript.h"

#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/sides/HealthGauge.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "battle/fight/hud/sides/StatusEffectTiles.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/loading/QelResourceManager.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/OptionalFields.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"

COMPONENT(HeroPortraitScript);
MAY_BE_LEFT_OUT(HeroPortraitScript, HeroName);

namespace {

constexpr float attackValueSeconds = 1;
/// The darker gem colours could not be read on their ink edge.
constexpr float attackValueWhiteness = 0.5f;
constexpr float drainFactor = 3;
constexpr float troughAlpha = 0.3f;

float GetCharge(const MeterRecord::Meter& meter) {
    if (meter.size < 1) return meter.IsReady() ? 1 : 0;
    return std::min(static_cast<float>(meter.after) / static_cast<float>(meter.size), 1.f);
}

}  // namespace

void HeroPortraitScript::Pip::Describe(Fields& f) {
    FIELDS(f, root, trough, fill, readyTween);
}

void HeroPortraitScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, plate, HeroPortrait, classPiece, health, statuses, highlight, eliminatedMark, pips, AttackVal);
    FIELDS(f, RPSAdvantageIndicator, RPSDisadvantageIndicator, HeroName, passiveTimerText, passiveTimerObj);
    FIELDS(f, passiveTickTween, passiveReadyColor, passiveWaitingColor, FillBarTickSpeed);
    FIELDS(f, isMirrored, sideParts);
    ACTIONS(f, OnClickPortrait);
}

void HeroPortraitScript::OnCreate() {
    if (!isMirrored) return;
    for (const Ref<RectTransform> part : sideParts)
        part->SetAnchoredPosition(part->GetAnchoredPosition() * Vec2(-1, 1));
    health->Mirror();
}

void HeroPortraitScript::OnFrame() {
    const GesturePose pose = gesture.GetPose(World::GetClock().GetTime());
    plate->SetLocalScale(Vec3(pose.scale, 1));
    plate->SetLocalEulerAngles({0, 0, pose.degrees});
    HeroPortrait->SetFlash(pose.flash);
    EasePips();
}

void HeroPortraitScript::Populate(const ShownCombatant& combatant) {
    const bool isSame = player == combatant.player;
    if (!isSame) Bind(combatant);
    if (std::exchange(shownHP, combatant.hp) > combatant.hp && isSame) Play(Gesture::Kind::Dent);
    health->SetHealth(combatant.hp, combatant.maxHP, isSame);
    condition = combatant.GetCondition();
    ShowCondition();
    ShowMoves(combatant, isSame);
    ShowPassiveTimer(combatant.isEliminated ? std::nullopt : combatant.GetPassiveTurns(), isSame);
    statuses->PopulateStatusEffects(combatant.effects, isSame);
}

void HeroPortraitScript::Bind(const ShownCombatant& combatant) {
    player = combatant.player;
    shownState = CharacterState::Unknown;
    isAttacking = false;
    OSPClearDamageCountOnPortrait();
    Play(Gesture::Kind::Appear);
    FetchFaces();

    if (HeroName) HeroName->SetText(player->Wrestler->Form->Name());
    classPiece->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(player->Wrestler->GetMainGemType()));
    for (size_t index = 0; index < std::min(pips.size(), combatant.moves.size()); ++index) {
        const Color color = VFXManager::Instance()->GetGemFXColor(combatant.moves[index].move->Item.Form->CostType);
        pips[index].trough->SetColor(color.WithAlpha(troughAlpha));
        pips[index].fill->SetColor(color);
    }
}

void HeroPortraitScript::FetchFaces() {
    fetchedFaces.clear();
    const auto keep = [this](SpritePtr face) { fetchedFaces.push_back(std::move(face)); };
    for (const CharacterState state : {CharacterState::Attack, CharacterState::Critical}) {
        const std::string path = player->GetPortraitTexturePath(state);
        if (!path.empty() && !Sprite::Find(path))
            QelResourceManager::Instance()->LoadOnDemandLooseTextureToImage(path, nullptr, {.loaded = {this, keep}});
    }
}

void HeroPortraitScript::ShowCondition() {
    const CharacterState state = isAttacking && condition != CharacterState::Dead ? CharacterState::Attack : condition;
    if (!player || std::exchange(shownState, state) == state) return;
    ShowPortrait(HeroPortrait, player->GetPortraitTexturePath(state));
    HeroPortrait->SetEffect(state == CharacterState::Dead ? PictureEffect::Grey : PictureEffect::None);
    eliminatedMark->SetActive(state == CharacterState::Dead);
}

void HeroPortraitScript::ShowMoves(const ShownCombatant& combatant, bool animate) {
    for (size_t index = 0; index < pips.size(); ++index) {
        Pip& pip = pips[index];
        const bool isShown = index < combatant.moves.size() && !combatant.isEliminated;
        pip.root->SetActive(isShown);
        pip.target = isShown ? GetCharge(combatant.moves[index]) : 0;
        if (!animate) pip.fill->SetFillAmount(pip.target);
    }
}

void HeroPortraitScript::EasePips() {
    const float step = World::GetClock().GetFrameTime() * FillBarTickSpeed;
    for (const Pip& pip : pips) {
        const float before = pip.fill->GetFillAmount();
        const float after = std::clamp(pip.target, before - drainFactor * step, before + step);
        pip.fill->SetFillAmount(after);
        if (after >= 1 && before < 1) pip.readyTween->Play();
    }
}

void HeroPortraitScript::ShowPassiveTimer(std::optional<int> turns, bool animate) {
    passiveTimerObj->SetActive(turns.has_value());
    if (std::exchange(passiveTurns, turns) == turns || !turns) return;
    passiveTimerText->SetText(std::to_string(*turns));
    passiveTimerText->SetColor(*turns < 2 ? passiveReadyColor : passiveWaitingColor);
    if (animate) passiveTickTween->Play();
}

Transform& HeroPortraitScript::GetPictureTransform() const {
    return *plate;
}

void HeroPortraitScript::ShowHighlight(bool show) {
    highlight->SetActive(show);
}

void HeroPortraitScript::ShowClassMarks(bool hasAdvantage, bool hasDisadvantage) {
    RPSAdvantageIndicator->SetActive(hasAdvantage);
    RPSDisadvantageIndicator->SetActive(hasDisadvantage && !hasAdvantage);
}

Hold HeroPortraitScript::HoldAttackPose() {
    isAttacking = true;
    ShowCondition();
    Play(Gesture::Kind::Bump);
    return Hold([self = Ref(this)] {
        if (!self) return;
        self->isAttacking = false;
        if (self->IsActiveAndEnabled()) self->ShowCondition();
    });
}

void HeroPortraitScript::ShowUsingPassiveAbilityEffect() {
    Play(Gesture::Kind::Wiggle);
}

void HeroPortraitScript::Play(Gesture::Kind kind) {
    gesture = Gesture::Start(kind, World::GetClock().GetTime());
}

void HeroPortraitScript::OSPDamageCountUpOnPortrait(int damage, GemType gemType) {
    OSPClearDamageCountOnPortrait();
    if (damage < 1) return;
    AttackVal->GetObject().SetActive(true);
    AttackVal->GetComponent<Label>()->SetColor(
        Mix(VFXManager::Instance()->GetGemFXColor(gemType), Color::White(), attackValueWhiteness));
    AttackVal->CountTo(damage);
    hidingAttackValue = CallLater(attackValueSeconds, [this] { OSPClearDamageCountOnPortrait(); });
}

void HeroPortraitScript::OSPClearDamageCountOnPortrait() {
    hidingAttackValue.Stop();
    AttackVal->Set(0);
    AttackVal->GetObject().SetActive(false);
}

void HeroPortraitScript::OnClickPortrait() {
    if (player) GetComponentInParents<BattleHudController>()->OnTapPortrait(*player);
}

void HeroPortraitScript::OnPointerHold(PointerEvent&) {
    if (player) GetComponentInParents<BattleHudController>()->ShowCharacterInfo(*player);
}
