/*
 * Finds, fills and empties the places of AbilitySet, where a null pointer marks an empty slot. The
 * other lookups go through GetEquipedSlotForCard, so its -1 also stands for "not equipped" and "no
 * free slot".
 */
#include "profile/rules/MoveSlots.h"

namespace MoveSlots {

int GetEquipedSlotForCard(const WrestlerMoves& moves, const AbilityPtr& move) {
    const auto slot = std::ranges::find(moves.AbilitySet, move);
    return slot == moves.AbilitySet.end() ? -1 : static_cast<int>(slot - moves.AbilitySet.begin());
}

bool IsCardEquiped(const WrestlerMoves& moves, const AbilityPtr& move) {
    // A null move would match an empty slot and count as equipped without the first test.
    return move && GetEquipedSlotForCard(moves, move) >= 0;
}

int GetAvailableSlot(const WrestlerMoves& moves) {
    return GetEquipedSlotForCard(moves, nullptr);
}

void EquipCard(WrestlerMoves& moves, const AbilityPtr& move, int slot) {
    if (!IsCardEquiped(moves, move)) moves.AbilitySet.at(slot) = move;
}

void UnequipCard(WrestlerMoves& moves, const AbilityPtr& move) {
    UnequipCardOnSlot(moves, GetEquipedSlotForCard(moves, move));
}

void UnequipCardOnSlot(WrestlerMoves& moves, int slot) {
    // The range check also absorbs the -1 that UnequipCard passes on for a move that is not
    // equipped.
    if (slot >= 0 && slot < std::ssize(moves.AbilitySet)) moves.AbilitySet[slot] = nullptr;
}

}  // namespace MoveSlots
