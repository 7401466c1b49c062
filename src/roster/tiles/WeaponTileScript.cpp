/*
 * Shows weapons in three places: a tile in a list, a panel with the details of one weapon, and a
 * tip that opens from the tile. A tap goes to the cell's callback if there is one, and otherwise
 * opens the tip with the weapon passed along as a screen parameter. The panel is filled by Show,
 * after which ShowPreview can overwrite the level and effects with those of a higher level, and
 * PlayGain celebrates a gain. Tile and panel share ShowCarrier for the wrestler who holds the
 * weapon.
 */
#include "roster/tiles/WeaponTileScript.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "icons/SharedSpritesHolderDW.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/Portraits.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/screens/ScreenInfo.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

constexpr char improvedColor[] = "#7CF06E";

/// The portrait's parent is its frame, which is hidden with it.
void ShowCarrier(Ref<Image> portrait, const WrestlerItem* carrier) {
    portrait->GetObject().GetParent()->SetActive(carrier != nullptr);
    // Without a carrier the old portrait stays loaded, out of sight in its hidden frame.
    if (carrier) ShowPortrait(portrait, *carrier);
}

// The level comes in as text, so that the weapon's own level text and the bare number of a preview
// can both use the same line.
std::string DescribeLevel(const WeaponItem& weapon, const std::string& level) {
    return FillText("!!WEAPON_CLASS_AND_LEVEL", {WrestlerClass::GetClassName(weapon.Weapon->Color), level});
}

/// Says from which level of the weapon on the effect works, or else what it asks of the wrestler.
std::string DescribeLockedEffect(const WeaponItem& weapon, int index) {
    // The unlock condition is read without a check, so this may be called only for an effect that
    // has one. Show calls it just for effects that the carrier hasn't active.
    const UnlockCondition& condition = *weapon.Weapon->WeaponEffects[index].Unlock;
    const auto& requirements = condition.GetConditionDict();
    const auto level = std::ranges::find(requirements, "wlevel", &UnlockCondition::Requirement::key);
    // A weapon level takes precedence over any other requirement: if the condition asks for level
    // 10 and something of the wrestler too, only the 10 is named.
    const std::string reason =
        level != requirements.end() ? FillText("!!TILE_LEVEL", {level->minimum}) : condition.GetConditionText();
    return fmt::format("<sprite=\"icons/lock\"> <color=off>{}</color>",
                       FillText("!!NAMED_VALUE", {reason, weapon.GetEffectDescription(index)}));
}

/// The tip about its parameter "weapon".
class RosterWeaponTooltip : public Component, public UIToolTipScreen {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, valName, valEffects);
    }

    void Populate(const ScreenInfo& info) override {
        const auto weapon = info.Get<WeaponPtr>("weapon");
        valName->SetText(QelLocalization::Get(weapon->Weapon->Name));
        WrestlerDisplay::UpdateDescription(*weapon, valEffects);
    }

private:
    Ref<Label> valName;
    std::vector<Ref<Label>> valEffects;
};

void FillTileSample(WeaponTileScript& tile) {
    tile.Populate({.weaponItem = SampleRoster::AddWeapons(), .Selected = true});
}

void FillTipSample(RosterWeaponTooltip& tip) {
    tip.Populate(ScreenInfo().Add("weapon", SampleRoster::AddWeapons()));
}

}  // namespace

COMPONENT(WeaponPanel);
SCREEN("frontEnd_weapon_tile", WeaponTileScript, FillTileSample);
SCREEN("frontEnd_weapon_tooltip", RosterWeaponTooltip, FillTipSample);

void WeaponTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, frame, imgWeapon, classIcon, imgEquippedCharacter, rarityStars, textLevel, goNew, goSelected);
    ACTIONS(f, OnClickTile);
}

void WeaponTileScript::Populate(const WeaponTileCell& newCell) {
    // The copy is kept for OnClickTile, which needs the callback and the weapon long after this
    // call. The cell must hold a weapon, as the next line reads it unchecked.
    cell = newCell;
    const WeaponItem& weapon = *cell.weaponItem;
    frame->SetSprite(SharedSpritesHolder::Instance()->GetRarityFrameSprite(weapon.Weapon->Rarity));
    classIcon->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(weapon.Weapon->Color));
    ShowPicture(weapon.Weapon->IconPath, imgWeapon);
    // The temporary pointer that the lookup returns lives until the end of this statement, so the
    // raw pointer is valid throughout ShowCarrier, which doesn't keep it.
    ShowCarrier(imgEquippedCharacter, GRResourceData::Current().GetWrestlerWithWeapon(&weapon).get());
    rarityStars->SetStars(weapon.Weapon->Rarity);
    textLevel->SetText(weapon.GetLevelText());
    goNew->SetActive(GRPlayerData::Current().Trackers.IsWeaponNew(weapon.UniqueID));
    goSelected->SetActive(cell.Selected);
}

void WeaponTileScript::OnClickTile() {
    if (cell.OnTapCallback) return cell.OnTapCallback(cell.weaponItem);
    ToolTip::ShowTemplate(GetObject(), "frontEnd_weapon_tooltip", ScreenInfo().Add("weapon", cell.weaponItem));
}

void WeaponPanel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, details, emptyNotice, imgWeapon, imgEquippedCharacter, rarityStars, valName, valLevel, valEffects,
           stockWeaponRoot, gainTween);
}

void WeaponPanel::Show(const WeaponItem* weapon, const WrestlerItem* carrier) {
    details->SetActive(weapon != nullptr);
    emptyNotice->SetActive(!weapon);
    // With no weapon only the notice is switched on; the hidden details keep what they showed
    // last.
    if (!weapon) return;

    ShowPicture(weapon->Weapon->IconPath, imgWeapon);
    ShowCarrier(imgEquippedCharacter, carrier);
    rarityStars->SetStars(weapon->Weapon->Rarity);
    valName->SetText(QelLocalization::Get(weapon->Weapon->Name));
    valLevel->SetText(DescribeLevel(*weapon, weapon->GetLevelText()));
    stockWeaponRoot->SetActive(weapon->IsStockWeapon);
    // The loop runs over the labels and not over the weapon's effects, so each label is rewritten
    // and none keeps a line from the weapon before.
    for (int index = 0; index < std::ssize(valEffects); ++index) {
        const std::string text = weapon->GetEffectDescription(index);
        // Effects are marked as locked only against a carrier; without one they all read as plain
        // text. The check for an empty text keeps a label with nothing to say from reaching
        // DescribeLockedEffect, which indexes the effects directly.
        const bool isLocked = carrier && !text.empty() && !weapon->IsEffectActive(index, *carrier);
        valEffects[index]->SetText(isLocked ? DescribeLockedEffect(*weapon, index) : text);
    }
}

// Only the level and the effects change here. Picture, name and stars stay as Show left them, so
// Show has to come first for the same weapon, and calling it again ends the preview. Locked
// effects get no padlock in a preview.
void WeaponPanel::ShowPreview(const WeaponItem& weapon, int newLevel) {
    valLevel->SetText(DescribeLevel(weapon, std::to_string(newLevel)));
    for (int index = 0; index < std::ssize(valEffects); ++index)
        valEffects[index]->SetText(weapon.GetEffectPreviewDescription(index, newLevel, improvedColor));
}

void WeaponPanel::PlayGain() {
    gainTween->Play();
    // The effect appears at the weapon's picture, not at the middle of the panel.
    Effect::Spawn("power-born", GetObject(), imgWeapon->GetTransform().GetPosition());
}
