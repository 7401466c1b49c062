#pragma once

#include <cstdint>

enum class StaminaType { PVE, PVP };

// The two pools of stamina in the player's account. A pool is not counted: it is full at a stored time, and spending
// moves that time ahead. Points beyond a full pool are kept apart and spent first. A negative amount changes nothing.
namespace StaminaManager {

uint32_t SecondsUntilFull(StaminaType type);
void ConsumeStamina(StaminaType type, int stamina);
/// Brings the full pool nearer, or adds to the extra points if it is full already.
void RestoreFixedStamina(StaminaType type, int stamina);
void AddExtraStamina(StaminaType type, int stamina);
/// Fills both pools.
void RefillStamina();

}  // namespace StaminaManager
