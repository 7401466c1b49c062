/*
 * Fills an info panel for one combatant from what the display holds of him and what the fight's
 * rules say now. `Populate` does the work and keeps the player and a copy of the effects, because
 * the later taps bring no data of their own. The panel's lower part is either the lines about
 * weapon and moves or the list of effects, and the list's active state is the one record of which
 * is open.
 */
#include "battle/fight/hud/info/BattleHudCharacterInfoController.h"

#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "battle/fight/hud/sides/StatusEffectTiles.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/FightRules.h"
#include "battle/fight/rules/buffs/BattleStateBuffs.h"
#include "battle/fight/rules/combat/PlayerState.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "inventory/rules/BuffSources.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/cards/HealthBarScript.h"
#include "roster/tiles/info/BattleCharInfoPopupController.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"

COMPONENT(BattleHudCharacterInfoController);

namespace {

/// A longer list would not fit over the board. The newest effects are shown.
constexpr size_t mostListedEffects = 4;

}  // namespace

void BattleHudCharacterInfoController::Entry::Describe(Fields& f) {
    FIELDS(f, root, picture, title, state, description);
}

void BattleHudCharacterInfoController::Entry::Show(const AbilityState& move, const CombatantBuffs& buffs,
                                                   std::string_view stateText) const {
    picture->SetOverrideSprite(Sprite::Find(move.Item.Form->MoveCardIconTexture));
    title->SetText(move.Item.Form->Name);
    state->SetText(stateText);
    description->SetText(move.Item.GetParsedDescription(&buffs));
}

void BattleHudCharacterInfoController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, charPortraite, classPiece, charName, charTagline, rarityStars, healthBar, gemDamages);
    FIELDS(f, weapon, ability, passive, infoGroup_Layout_Root, statusList_Grid, statusButton_Root, moreButton);
    FIELDS(f, statusIcons_Grid, val_Status, statusListTile_Template);
    ACTIONS(f, OnTapStatusEffectsButton, OnClickMore);
}

// Health and elimination are taken from `combatant`, while buffs and damage are worked out from
// the player's state and the fight. `combatant.player` must not be null.
CombatantInfo BattleHudCharacterInfoController::GatherInfo(const ShownCombatant& combatant,
                                                           const FightDirector& fight) {
    const PlayerState& player = *combatant.player;
    // The shared tiles take a wrestler that they could change, but these two only read him.
    CombatantInfo info{.wrestler = std::const_pointer_cast<WrestlerItem>(player.Wrestler),
                       .side = player.Type,
                       .hp = combatant.hp,
                       .maxHP = combatant.maxHP,
                       .isEliminated = combatant.isEliminated,
                       .buffs = fight.GetBuffs().GetCurrentBuffsInBattle(player.Type, *player.Wrestler),
                       .moveBuffs = player.GetBuffs(),
                       .allPlayersIndex = player.allPlayersIndex};
    // These come on top of the buffs gathered above, and depend on the pin and on the health that
    // `combatant` gives, not on the player's own.
    std::ranges::copy(GetSpecialBattleStateBuffs({player.pinned, combatant.hp, combatant.maxHP,
                                                  static_cast<float>(player.increasedDamageWhilePinned)},
                                                 combatant.effects),
                      std::back_inserter(info.buffs));
    // `gemDamage` has the order of `statColors`, and `ShowWrestler` reads it back by the same
    // index.
    for (size_t stat = 0; stat < statColors.size(); ++stat)
        info.gemDamage[stat] = FightRules::GetGemDamage(player, statColors[stat]);
    return info;
}

void BattleHudCharacterInfoController::Populate(const ShownCombatant& combatant, const FightDirector& fight,
                                                bool offersMore) {
    // The exchange stores the new player and returns the one before, so one line both updates and
    // compares. On the first call the old value is null, which counts as new. The pointer does not
    // own the player, who must live as long as the panel may still use him.
    const bool isNew = std::exchange(mPlayer, combatant.player) != combatant.player;
    effects = combatant.effects;
    ShowPortrait(charPortraite, mPlayer->GetPortraitTexturePath(combatant.GetCondition()));
    ShowWrestler(GatherInfo(combatant, fight));
    ShowWeapon(*mPlayer->Wrestler);
    ShowMoves(combatant, mPlayer->GetBuffs());
    // A combatant who has just come up opens with his effects, if he has some. When the same one
    // is refreshed, the view that was open stays open, so an update does not undo a tap. Once his
    // last effect has gone, the panel falls back to weapon and moves. The list's state must be
    // read here, before the call changes it.
    PopulateStatusEffects(!effects.empty() && (isNew || statusList_Grid->IsActiveSelf()));
    moreButton->SetActive(offersMore);
}

void BattleHudCharacterInfoController::ShowWrestler(const CombatantInfo& info) {
    const WrestlerItem& wrestler = *info.wrestler;
    charPortraite->SetEffect(info.isEliminated ? PictureEffect::Grey : PictureEffect::None);
    classPiece->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(wrestler.GetMainGemType()));
    charName->SetText(wrestler.Form->Name());
    charTagline->SetText(wrestler.Form->SSGroup->Title);
    SetEarnedStars(*rarityStars, wrestler.Form->Rarity);
    healthBar->SetHealth(info.hp, info.maxHP, info.hp < 1 ? QelLocalization::Get("!!CHARACTER_UI_KO") : "");
    // The template must list at least as many labels as there are `statColors`, in the same order,
    // or `at` throws.
    for (size_t stat = 0; stat < statColors.size(); ++stat)
        gemDamages.at(stat)->SetText(QelLocalization::GetFormattedNumber(info.gemDamage[stat]));
}

void BattleHudCharacterInfoController::ShowWeapon(const WrestlerItem& wrestler) {
    const WeaponPtr carried = wrestler.GetEquippedWeapon(true);
    weapon.root->SetActive(carried != nullptr);
    // Without a weapon the line is hidden and its old texts stay in place, unseen until a later
    // call fills them again.
    if (!carried) return;
    ShowPortrait(weapon.picture, carried->Weapon->IconPath);
    weapon.title->SetTemplateText(carried->Weapon->Name);
    std::string stars, description;
    // One sprite tag is added per step of rarity, so a rarity of 3 gives three stars in a row.
    for (int star = 0; star < carried->Weapon->Rarity; ++star) stars += "<sprite=\"shapes/star\">";
    for (int index = 0; index < std::ssize(carried->EffectItems()); ++index) {
        // Effects that are not active for this wrestler are left out. The space goes in front of
        // each description but the first one that is kept, so skipped effects leave no gaps.
        if (!carried->IsEffectActive(index, wrestler)) continue;
        description += (description.empty() ? "" : " ") + carried->GetEffectDescription(index);
    }
    weapon.state->SetText(stars);
    weapon.description->SetText(description);
}

void BattleHudCharacterInfoController::ShowMoves(const ShownCombatant& combatant, const CombatantBuffs& buffs) {
    // Only the first move has a line here. Its meter reads `after` of `size`: with 3 and 8, the
    // text is given 3 as filled and 8 as total.
    ability.root->SetActive(!combatant.moves.empty());
    if (!combatant.moves.empty()) {
        const MeterRecord::Meter& meter = combatant.moves.front();
        ability.Show(*meter.move, buffs,
                     FillText("!!BATTLE_ABILITY_CHARGING", {{"filled", meter.after}, {"total", meter.size}}));
    }

    const std::vector<AbilityState>& passives = combatant.player->PassiveAbilitySet;
    passive.root->SetActive(!passives.empty());
    if (passives.empty()) return;
    // The search compares addresses, not contents. A meter is found only if its `move` points at
    // this very element of the player's `PassiveAbilitySet`; an equal copy would not match. This
    // is why `passives` is a reference.
    const auto timed = std::ranges::find(combatant.timedPassives, &passives.front(), &MeterRecord::Meter::move);
    const bool isTimed = timed != combatant.timedPassives.end();
    // `timed` may be the end of the list, so it is read only when `isTimed` holds. A passive
    // without a meter gets an empty state text.
    passive.Show(passives.front(), buffs,
                 isTimed ? FillText("!!CHARACTER_UI_PASSIVE_TURN", {{"value", timed->cooldown}}) : "");
}

// Switches between the two views and redraws the effects in both, from the stored copy. The
// button's text names the view that a tap would lead to.
void BattleHudCharacterInfoController::PopulateStatusEffects(bool showList) {
    infoGroup_Layout_Root->SetActive(!showList);
    statusList_Grid->SetActive(showList);
    statusButton_Root->SetActive(!effects.empty());
    val_Status->SetTemplateText(effects.empty() ? "!!FIGHT_INFO_NO_STATUS" : "!!FIGHT_INFO_STATUS");
    statusButton_Root->GetComponentInChildren<Label>()->SetTemplateText(showList ? "!!FIGHT_INFO_SEE_ABILITIES"
                                                                                 : "!!FIGHT_INFO_SEE_MORE");
    // The row of icons gets the whole list, unlike the tiles below, which stop at
    // `mostListedEffects`.
    statusIcons_Grid->PopulateStatusEffects(effects, false);

    // Old tiles go before the early return, so closing the list empties it and reopening does not
    // add to what was there.
    statusList_Grid->DestroyChildren();
    if (!showList) return;
    bool isOdd = false;
    // `last` must not ask for more than the span holds, hence the minimum: 2 effects give both,
    // and 7 give those at index 3 to 6. The flag flips with each tile, starting from false, so
    // neighbours differ.
    for (const StatusLine& effect : std::span(effects).last(std::min(effects.size(), mostListedEffects)))
        statusListTile_Template.Instantiate(statusList_Grid)->Populate(effect, std::exchange(isOdd, !isOdd));
}

void BattleHudCharacterInfoController::OnTapStatusEffectsButton() {
    PopulateStatusEffects(!statusList_Grid->IsActiveSelf());
}

// Needs a `BattleHudController` among the panel's parents, and a `Populate` before it, since
// `mPlayer` is null until then.
void BattleHudCharacterInfoController::OnClickMore() {
    GetComponentInParents<BattleHudController>()->ShowSSInfo(*mPlayer);
}
