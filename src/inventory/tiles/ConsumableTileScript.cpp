/*
 * Draws the tile of a consumable or an empty slot, and the panel of text that describes such a
 * tile. Populate stores the consumable and the mode, switches the tile's parts on or off and
 * settles EquipAmount. ConsumableDescription::Show reads Consumable and EquipAmount back from the
 * tile, so the tile must be populated first.
 */
#include "inventory/tiles/ConsumableTileScript.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/ConsumableSelectionManager.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "profile/tables/CurrencyData.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

bool IsInFight(ConsumableTileMode mode) {
    return mode == ConsumableTileMode::BattleHud || mode == ConsumableTileMode::Battle;
}

// Serves the modes outside a fight. The inventory shows the full holding of the currency, while
// the slots ask the selection manager what counts for the battle.
int GetAmountBeforeFight(const ConsumableData& consumable, ConsumableTileMode mode) {
    return mode == ConsumableTileMode::PrepInventory
               ? GRResourceData::Current().GetCurrencyAmount(consumable.CurrencyID)
               : ConsumableSelectionManager::GetBattleAmount(consumable);
}

void FillSample(ConsumableTileScript& tile) {
    MakeSamplePlayer();
    // The tile below shows this same consumable, so IsEquipped holds and the sample includes the
    // equipped mark.
    GRPlayerData::Current().SelectedConsumableIDs = {"Consumable_Heal"};
    tile.Populate(ConsumableDataManager::Instance().GetData("Consumable_Heal"), ConsumableTileMode::PrepInventory);
}

}  // namespace

SCREEN("frontEnd_consumable_tile", ConsumableTileScript, FillSample);
COMPONENT(ConsumableDescription);

void ConsumableTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, mainIcon, amountText, filledPlate, emptyPlate, StackObject, PlusIcon, EquipedObject, WarningIcon);
    FIELDS(f, selectedMark, QuickPulseTween);
}

void ConsumableTileScript::Populate(const ConsumableData* data, ConsumableTileMode mode, int slotNum, int leftInFight) {
    Consumable = data;
    TileMode = mode;
    SlotNum = slotNum;
    const bool isFilled = Consumable != nullptr;
    const bool isSlot = mode == ConsumableTileMode::EquipSlot || mode == ConsumableTileMode::PrepDisplay;
    filledPlate->SetActive(isFilled);
    emptyPlate->SetActive(!isFilled);
    mainIcon->GetObject().SetActive(isFilled);
    // BattleHud hides the stack, but EquipAmount is still worked out below and greys the icon at
    // 0.
    StackObject->SetActive(isFilled && mode != ConsumableTileMode::BattleHud);
    PlusIcon->SetActive(!isFilled && mode != ConsumableTileMode::Battle);
    EquipedObject->SetActive(mode == ConsumableTileMode::PrepInventory && IsEquipped());
    // IsUseful takes a reference, so isFilled has to be tested before the pointer is followed.
    WarningIcon->SetActive(isFilled && isSlot && !ConsumableSelectionManager::IsUseful(*Consumable));
    SetSelected(false);

    // In Battle a leftInFight of 2 gives 2; in EquipSlot the same argument is ignored and the
    // amount is looked up. An empty slot gets 0 in each mode.
    EquipAmount = !isFilled ? 0 : IsInFight(mode) ? leftInFight : GetAmountBeforeFight(*Consumable, mode);
    // Nothing below may run for an empty slot, as it reads through Consumable. The icon keeps its
    // old picture, which the calls above have hidden.
    if (!isFilled) return;
    ShowPortrait(mainIcon, Consumable->ConsumableCurrency->IconTexture);
    mainIcon->SetEffect(EquipAmount > 0 ? PictureEffect::None : PictureEffect::Grey);
    amountText->SetText(QelLocalization::GetFormattedNumber(EquipAmount));
}

void ConsumableTileScript::SetSelected(bool isSelected) {
    selectedMark->SetActive(isSelected);
}

// The selection holds row IDs, not currency ids. An empty slot is never equipped.
bool ConsumableTileScript::IsEquipped() const {
    return Consumable && std::ranges::count(GRPlayerData::Current().SelectedConsumableIDs, Consumable->ID) > 0;
}

void ConsumableTileScript::PlayPulse() {
    QuickPulseTween->Play();
}

void ConsumableDescription::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, Name, Quantity, Description, warningText, warningGroup, emptyTitle, emptyDescription);
}

void ConsumableDescription::Show(const ConsumableTileScript& tile, std::string warning) {
    // This must come before the move below, which may leave the warning empty.
    warningGroup->SetActive(!warning.empty());
    warningText->SetText(std::move(warning));
    const ConsumableData* consumable = tile.Consumable;
    Quantity->GetObject().SetActive(consumable != nullptr);
    // The empty slot's texts are keys from the template. Quantity keeps its old text, but its
    // object is already switched off.
    if (!consumable) {
        Name->SetTemplateText(emptyTitle);
        Description->SetTemplateText(emptyDescription);
        return;
    }
    Name->SetText(consumable->ConsumableCurrency->CurrencyName());
    Quantity->SetText(FillText("!!NAMED_VALUE", {QelLocalization::Get("!!QTY"), tile.EquipAmount}));
    Description->SetText(AbilityItem(consumable->ConsumableAbility, false, true).GetParsedDescription());
}
