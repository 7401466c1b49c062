#pragma once

#include "engine/scene/Component.h"

class ConsumableData;
class Image;
class Label;
class UITweenController;

/// Where a consumable's tile stands, which decides the amount that it shows.
enum class ConsumableTileMode {
    /// These two show what is left in a slot of the running fight. Only the second can be selected.
    BattleHud,
    Battle,
    /// These two show what the player would take into the coming fight. Only the first can be selected.
    EquipSlot,
    PrepDisplay,
    /// It shows all that he holds, and a tick if the consumable is in a slot.
    PrepInventory,
};

/// One consumable, or an empty slot for one: `{"use": "screens/frontEnd_consumable_tile"}`, 104 x 104. Its owner keeps
/// the selection, and hears of a tap through `"on": "OnClickConsumable($self)"`.
class ConsumableTileScript : public Component {
public:
    /// It is null for an empty slot.
    const ConsumableData* Consumable = nullptr;
    ConsumableTileMode TileMode = ConsumableTileMode::PrepDisplay;
    int SlotNum = -1;
    /// The amount that is shown.
    int EquipAmount = 0;

    void Describe(Fields& f) override;

    /// `leftInFight` counts in the first two modes only. The tile starts unselected.
    void Populate(const ConsumableData* data, ConsumableTileMode mode, int slotNum = -1, int leftInFight = 0);
    void SetSelected(bool isSelected);
    bool IsEquipped() const;
    void PlayPulse();

private:
    Ref<Image> mainIcon;
    Ref<Label> amountText;
    Ref<SceneObject> filledPlate, emptyPlate, StackObject, PlusIcon, EquipedObject, WarningIcon, selectedMark;
    Ref<UITweenController> QuickPulseTween;
};

/// The name, the amount and the effect of the selected consumable, for paper: inventory/consumable-description.
class ConsumableDescription : public Component {
public:
    void Describe(Fields& f) override;

    /// `warning` says why it would not help; it may be empty.
    void Show(const ConsumableTileScript& tile, std::string warning);

private:
    Ref<Label> Name, Quantity, Description, warningText;
    Ref<SceneObject> warningGroup;
    /// These are text keys.
    std::string emptyTitle, emptyDescription;
};
