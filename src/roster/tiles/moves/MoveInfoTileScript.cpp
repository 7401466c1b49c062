/*
 * Fills move rows, tooltip lines and a power panel with names, colours, descriptions and marks. A
 * row keeps a copy of its cell, lets its card draw itself and then overrides the card's marks
 * according to whether the move is unlocked; a tap later hands that same cell to the listener. A
 * tooltip line passes its move on to the card unless it is passive, while the power panel can
 * refresh itself at any time from its stored wrestler or the current one.
 */
#include "roster/tiles/moves/MoveInfoTileScript.h"

#include "battle/level/rules/tables/PowerData.h"
#include "core/events/GlobalEvent.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/MoveSlots.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/TileButton.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The moves of lower rarities than this have a text of their own for being locked.
constexpr int firstHighRarity = 4;

std::string GetNameWithLevel(const AbilityItem& move) {
    return fmt::format("{} {} {}", move.Form->Name, QelLocalization::Get("!!LV"), move.AbilityLevel());
}

void FillRowSample(MoveInfoTileScript& row) {
    const WrestlerPtr wrestler = SampleRoster::GetWrestler("SS_oma");
    row.Populate({.wrestler = wrestler, .ability = wrestler->moves.InnateCards[2], .showMaxLevel = true});
}

void FillLineSample(MovesTooltipItemScript& line) {
    line.Populate(SampleRoster::GetWrestler("SS_oma")->moves.InnateCards[2], false);
}

void FillPowerSample(AbilityDescription& panel) {
    SampleRoster::Ensure();
    panel.Refresh();
}

}  // namespace

SCREEN("frontEnd_tile_move", MoveInfoTileScript, FillRowSample);
SCREEN("frontEnd_moves_tooltip_item", MovesTooltipItemScript, FillLineSample);
SCREEN("frontEnd_power_description", AbilityDescription, FillPowerSample);

void MoveInfoTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, EquipOverride, MoveTile, MoveName, MoveDescription, UpgradeProgress, equippedMark, GreyedOutColor);
    ACTIONS(f, OnButtonClick);
}

// The card gets its wrestler and type before its own Populate, which reads both to choose the
// marks. That call also clears all marks, so the ones set here have to come after it. The cell's
// ability must not be null, but its wrestler may be.
void MoveInfoTileScript::Populate(const MoveTileCell& newCell, bool showUpgradeReady, bool iconOnly) {
    cell = newCell;
    MoveTile->Wrestler = cell.wrestler;
    MoveTile->CardType = MoveCardType::Manage;
    MoveTile->Populate(cell.ability);
    MoveTile->SetLockedGroup(!cell.unlocked);
    MoveTile->ShowLevelMax(cell.unlocked && cell.ability->IsAtMaxLevel());
    // This replaces the arrow that the card has just chosen for itself, so `showUpgradeReady` can
    // suppress it.
    MoveTile->ShowUpgradeReady(showUpgradeReady && cell.unlocked && cell.wrestler &&
                               cell.wrestler->IsMoveUpgradeAvailable(*cell.ability));
    // SetLockedGroup brings level and cost back on an unlocked card, so hiding them only works
    // after it.
    if (iconOnly) MoveTile->SetIconOnly();

    const bool isEquipped = cell.wrestler && MoveSlots::IsCardEquiped(cell.wrestler->moves, cell.ability);
    equippedMark->SetActive(cell.unlocked && !iconOnly && (isEquipped || EquipOverride));
    UpgradeProgress->GetObject().SetActive(cell.unlocked && !iconOnly && cell.ability->AbilityLevel() > 1);
    cell.unlocked ? ShowUnlocked() : ShowLocked();
    SetTappable(*this, static_cast<bool>(cell.onClick));
}

void MoveInfoTileScript::ShowUnlocked() {
    const AbilityItem& move = *cell.ability;
    std::string name = GetNameWithLevel(move);
    if (cell.showMaxLevel) name += FillText("!!MOVE_MAX_LEVEL", {{"max_level", AbilityItem::levelCap}});
    MoveName->SetText(name);
    MoveName->SetColor(GetGemColorForText(move.Form->CostType));
    MoveDescription->SetText(move.GetParsedDescription());
    const int steps = move.Form->MaxLevel - 1;
    // The bar counts steps above level 1: level 3 of 5 gives 2 / 4, half a bar. A move with a
    // single level has no steps and counts as full, which also avoids a division by zero.
    UpgradeProgress->SetFillAmount(steps < 1 ? 1 : static_cast<float>(move.AbilityLevel() - 1) / steps);
}

void MoveInfoTileScript::ShowLocked() {
    const int rarity = cell.ability_unlock_level;
    // Rarity 3 still takes the first text, 4 the second. The result is then filled into the title
    // text below.
    const std::string reason =
        FillText(rarity < firstHighRarity ? "!!MOVE_LOCKED_OLD" : "!!MOVE_LOCKED", {{"rarity", rarity}});
    MoveName->SetText(cell.ability->Form->Name);
    MoveName->SetColor(GreyedOutColor);
    MoveDescription->SetText(FillText("!!MOVE_LOCKED_TITLE", {reason}));
}

void MoveInfoTileScript::OnButtonClick() {
    // The listener may fill this row anew.
    const MoveTileCell tapped = cell;
    // Both the callback and its argument come from the copy, so they outlive a Populate that
    // overwrites `cell` during the call.
    tapped.onClick(tapped);
}

void MovesTooltipItemScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, card, PassiveIcon, title, val_Desc);
}

void MovesTooltipItemScript::Populate(AbilityPtr move, bool isPassive, const CombatantBuffs* inBattle) {
    const std::string& picture = move->Form->MoveCardIconTexture;
    card->GetObject().SetActive(!isPassive);
    PassiveIcon->GetObject().SetActive(isPassive);
    if (isPassive) PassiveIcon->SetSprite(Sprite::Load(picture.empty() ? "icons/move-passive" : picture));
    title->SetText(GetNameWithLevel(*move));
    title->SetColor(GetGemColorForText(move->Form->CostType));
    val_Desc->SetText(move->GetParsedDescription(inBattle));
    // The move is given away last, because the lines above still read it.
    if (!isPassive) card->Populate(std::move(move));
}

void AbilityDescription::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, nameText, descText, powerIcon);
}

void AbilityDescription::OnCreate() {
    GlobalEvent::AddListener("CHAR_SELECT", this, [this](const EventInfo&) { Refresh(); });
}

void AbilityDescription::Populate(const ScreenInfo& info) {
    wrestler = info.Get<WrestlerPtr>("wrestler");
    Refresh();
}

void AbilityDescription::Refresh() {
    // A wrestler from Populate takes precedence, so a tip keeps showing him when "CHAR_SELECT"
    // refreshes it. With neither him nor a current one, the panel shows the text for no power and
    // hides the icon.
    const WrestlerPtr shown = wrestler ? wrestler : GRResourceData::Current().GetCurrentWrestler();
    const PowerData* power = shown ? shown->Form->MossbedPower : nullptr;
    nameText->SetTemplateText(power ? power->Name : "");
    descText->SetTemplateText(power ? power->Description : "!!POWER_NONE");
    powerIcon->GetObject().SetActive(power != nullptr);
    if (power) ShowPicture(power->Icon, powerIcon);
}
