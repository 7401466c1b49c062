#pragma once

#include "superstars/rules/WrestlerMoves.h"

// Rearranges a superstar's equipped moves, as the move screen does before it tells the server. Moves are compared
// as objects, and a slot that does not exist is -1.
namespace MoveSlots {

int GetEquipedSlotForCard(const WrestlerMoves& moves, const AbilityPtr& move);
bool IsCardEquiped(const WrestlerMoves& moves, const AbilityPtr& move);
/// The first empty slot.
int GetAvailableSlot(const WrestlerMoves& moves);

/// A move that is equipped already stays where it is.
void EquipCard(WrestlerMoves& moves, const AbilityPtr& move, int slot);
void UnequipCard(WrestlerMoves& moves, const AbilityPtr& move);
void UnequipCardOnSlot(WrestlerMoves& moves, int slot);

}  // namespace MoveSlots
