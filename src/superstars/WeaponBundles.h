#pragma once

#include "engine/routines/Routine.h"

class WeaponData;

/// Downloads and lets go of the package that holds a weapon's model, and of its textures. The bundle manager knows
/// which are loaded, so asking twice downloads nothing twice.
namespace WeaponBundles {

/// Ends when both have come or failed; a missing model is reported. Where packages are not in use, it ends at once.
Routine Load(const WeaponData* weapon);
void Unload(const WeaponData& weapon);
void UnloadAll();

}  // namespace WeaponBundles
