#pragma once

#include "inventory/rules/ConsumableUsefulness.h"

/// Keeps the consumables that the player takes into a fight, the profile's `SelectedConsumableIDs`, in order. Screens
/// clean the selection, then equip, then fill it; before a fight they only clean it.
class ConsumableSelectionManager {
public:
    static constexpr size_t CONSUMABLE_BATTLE_SLOTS = 3;

    /// Removes empty and unknown entries, those that the player has none of, and those that have no slot.
    static void CleanSelectedConsumables();
    /// Fills the free slots with what the player holds: useful consumables first, and of those the most plentiful.
    static void AutoEquipConsumables();
    /// Adds an empty entry for each free slot.
    static void FillSelectionsToMax();

    /// Empty for a free slot.
    static std::string GetSelectedId(size_t index);
    /// How many the player would take into the coming fight: what he holds, up to the limit of that kind of fight.
    static int GetBattleAmount(const ConsumableData& consumable);
    static bool HasAnyUselessSelections();

    /// Judges by the line-ups of the coming fight, and by its board and meters once it runs.
    static Usefulness IsUseful(const ConsumableData& consumable);
};
