/*
 * Fills the card of one move from the rules' state and a meter that the caller hands over.
 * Populate asks the director whether the move is refused, and that one answer decides whether the
 * use button or the tab with a reason appears. ExplainWaiting then picks the words of the tab.
 */
#include "battle/fight/hud/moves/HUDAbilityFlyoutScript.h"

#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/PlayerState.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"

COMPONENT(HUDAbilityFlyoutScript);

namespace {

// The first reason that holds wins, so the order of the checks is their priority: a move with a
// cooldown of 2 and a charge of 3 out of 10 speaks of the cooldown.
std::string ExplainWaiting(const PlayerState& owner, const AbilityState& move, MoveMeter meter, FightRefusal refusal) {
    if (owner.Eliminated()) return QelLocalization::Get("!!BATTLE_ELIMINATED");
    if (!owner.IsAbilityEligible(move)) {
        return QelLocalization::Get(owner.IsHeld() ? "!!CANT_USE_ABILITY_WHEN_PINNED_OR_SUBMITTED"
                                                   : "!!MOVE_ONLY_WHEN_HELD");
    }
    if (meter.cooldown > 0) return FillText("!!MOVE_COOLING_DOWN", {meter.cooldown});
    if (meter.filled < meter.size) {
        return FillText("!!BATTLE_ABILITY_CHARGING", {{"filled", meter.filled}, {"total", meter.size}});
    }
    if (refusal == FightRefusal::Stunned) return QelLocalization::Get("!!MOVE_STUNNED");
    if (refusal == FightRefusal::NoEffect) return QelLocalization::Get("!!MOVE_NO_EFFECT");
    // Other refusals end up here too, so a full, eligible move of a wrestler outside the ring
    // still reads as ready.
    return QelLocalization::Get("!!MOVE_IS_READY");
}

}  // namespace

void HUDAbilityFlyoutScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, abilityNameText, abilityDescText, MoveCost, tabText, chargeBar, GemIcon);
    FIELDS(f, chargeGroup, UseButton, finisherMark);
}

void HUDAbilityFlyoutScript::Populate(const FightDirector& fight, const PlayerState& owner, int slot, MoveMeter meter) {
    // Both `at` and `value` throw, so a slot that is out of range or empty stops here.
    const AbilityState& move = owner.AbilitySet.at(slot).value();
    const AbilityItem& item = move.Item;
    const CombatantBuffs buffs = owner.GetBuffs();
    abilityNameText->SetText(FillText("!!MOVE_NAME_AND_LEVEL", {item.Form->Name, item.AbilityLevel()}));
    abilityDescText->SetText(item.GetParsedDescription(&buffs));
    finisherMark->SetActive(move.IsFinisher());

    chargeGroup->SetActive(meter.size > 0);
    chargeBar->SetFillAmount(meter.GetFraction());
    MoveCost->SetText(fmt::format("{}/{}", meter.filled, meter.size));
    GemIcon->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(item.Form->CostType));

    // The comparison is by address, so `owner` must be the fight's own object; a copy would count
    // as outside the ring.
    const bool isInRing = &owner == &fight.GetActive(PlayerType::User);
    const FightRefusal refusal = isInRing ? fight.CanUseMove(slot) : FightRefusal::NotNow;
    UseButton->SetActive(refusal == FightRefusal::None);
    tabText->GetObject().SetActive(refusal != FightRefusal::None);
    tabText->SetText(ExplainWaiting(owner, move, meter, refusal));
}
