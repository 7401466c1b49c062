/*
 * Fills the tiles of the pre-match screen from the data they are given and keeps no record of the
 * wrestlers themselves. The screen assigns the callbacks, then calls Populate with each change,
 * and taps travel back through those callbacks. A null wrestler stands for an empty place, for
 * which the parts hide or clear what an earlier wrestler left behind. EnemyListItem::Summarise
 * condenses the waves of a quest into the items that the opponent tiles show.
 */
#include "modes/pve/screens/prematch/PreMatchTiles.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "roster/tiles/cards/HealthInfoGroup.h"
#include "roster/tiles/moves/MoveInfoTileScript.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/upgrades/WeaponData.h"
#include "ui/framework/tweens/Tweens.h"

COMPONENT(PreMatchCharacterTileScript);
COMPONENT(PreMatchCharacterInfoBar);
COMPONENT(PreMatchCharacterInfoBlock);
COMPONENT(PreMatchOpponentTileScript);

namespace {

constexpr float selectSeconds = 0.12f;
constexpr float selectedScale = 1.04f;

}  // namespace

void PreMatchCharacterTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, card, val_Power, selected_Root, playerButtons);
    ACTIONS(f, OnDropCharacterTile, OnClickImprove);
}

void PreMatchCharacterTileScript::Populate(const WrestlerPtr& character, int slotIndex) {
    card->Populate(character, false, slotIndex);
    // The card receives the callback as it is at this moment, so it has to be assigned before the
    // tile is populated.
    card->onClickBlade = actionOnClickCharacterTile;
    card->onClickRPS = {card.Get(), &CharacterBladeScript::ShowRPSPopup};
    card->healthInfoGroup->SetState(HealthInfoGroup::HealthInfoState::MAX_HEAL);
    val_Power->SetText(character ? FillText("!!PRE_MATCH_TALENT", {character->Talent()}) : "");
    playerButtons->SetActive(character != nullptr);
}

void PreMatchCharacterTileScript::SelectTile(bool isSelected) {
    selected_Root->SetActive(isSelected);
    // The parent of the card is scaled, not the card itself: to 1.04 when selected and back to 1
    // otherwise.
    TweenScale::Begin(*card->GetObject().GetParent(), selectSeconds, Vec3(isSelected ? selectedScale : 1));
}

void PreMatchCharacterTileScript::OnClickImprove() {
    card->OnClickManage();
}

void PreMatchCharacterInfoBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, info_Root, loadoutArrow, val_CharacterName, val_ClassName, val_GearLevel, characterRarityStars,
           button_Loadout);
    ACTIONS(f, OnClickLoadout);
}

void PreMatchCharacterInfoBar::Populate(const WrestlerItem* character) {
    info_Root->SetActive(character != nullptr);
    // Without a wrestler the button is dead as well, since there is no loadout to unfold.
    button_Loadout->SetInteractable(character != nullptr);
    if (!character) return;
    val_CharacterName->SetText(character->Form->Name());
    val_ClassName->SetText(character->Form->SSGroup->Title);
    val_GearLevel->SetText(std::to_string(character->GearLevel));
    SetEarnedStars(*characterRarityStars, character->Form->Rarity);
}

void PreMatchCharacterInfoBar::SetLoadoutButtonExpanded(bool isExpanded) {
    // A negative height mirrors the arrow from top to bottom, so one picture serves both states.
    loadoutArrow->GetTransform().SetLocalScale({1, isExpanded ? -1 : 1, 1});
}

void PreMatchCharacterInfoBlock::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, val_WeaponImage, val_WeaponName, weaponRarityStars, moveList, moveTemplate);
    ACTIONS(f, OnClickWeapon);
}

void PreMatchCharacterInfoBlock::Populate(const WrestlerItem* character) {
    const WeaponPtr weapon = character ? character->GetEquippedWeapon() : nullptr;
    ShowPortrait(val_WeaponImage, weapon ? weapon->Weapon->IconPath : "gems/red");
    val_WeaponName->SetTemplateText(weapon ? weapon->Weapon->Name : "!!WEAPON_NONE");
    weaponRarityStars->GetObject().SetActive(weapon != nullptr);
    if (weapon) SetEarnedStars(*weaponRarityStars, weapon->Weapon->Rarity);

    // The list is emptied before the test for null, or the moves of the wrestler shown before
    // would remain under an empty place.
    moveList->DestroyChildren();
    if (!character) return;
    // Active moves are listed before passives. Empty places in either set are null and get no
    // entry.
    for (const bool isPassive : {false, true}) {
        for (const AbilityPtr& move : isPassive ? character->moves.PassiveAbilitySet : character->moves.AbilitySet) {
            if (move) moveTemplate.Instantiate(moveList)->Populate(move, isPassive);
        }
    }
}

// Counts the enemies of each form over all waves and keeps the span of their talents. The first
// enemy of a form represents it, and no entry in the waves may be null.
std::vector<EnemyListItem> EnemyListItem::Summarise(std::span<const std::vector<WrestlerPtr>> waves) {
    std::vector<EnemyListItem> kinds;
    for (const std::vector<WrestlerPtr>& wave : waves) {
        for (const WrestlerPtr& enemy : wave) {
            const int talent = enemy->Talent();
            auto kind =
                std::ranges::find(kinds, enemy->Form, [](const EnemyListItem& item) { return item.first->Form; });
            // A new form starts with a count of 0 and its own talent at both ends, so the next
            // line can treat first and later enemies alike. Talents of 300, 450 and 280 end as
            // count 3, maximum 450, minimum 280. The insertion returns a fresh iterator, as the
            // old one may no longer be valid.
            if (kind == kinds.end()) kind = kinds.insert(kind, {enemy, 0, talent, talent});
            *kind = {kind->first, kind->Count + 1, std::max(kind->MaxPower, talent), std::min(kind->MinPower, talent)};
        }
    }
    return kinds;
}

void PreMatchOpponentTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, imgPortrait, val_OppPower);
}

void PreMatchOpponentTileScript::Populate(const EnemyListItem& data) {
    ShowPortrait(imgPortrait, *data.first);
    // The higher talent comes first, as in "450 ~ 280". The count decides on the range, so two
    // enemies of equal talent still show both numbers.
    val_OppPower->SetText(FillText(data.Count > 1 ? "{0} ~ {1}" : "{0}", {data.MaxPower, data.MinPower}));
}
