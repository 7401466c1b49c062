#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "resources/bundles/ODBPackageInfo.h"

class SkinVisualData;

/// Downloads and lets go of the packages of a wrestler's look: the character (`CHARACTER`), the textures of a skin
/// (`SKIN_VARIANT`), the poster's animations (`DW_ANIM`) and the group's other clips (`ALLINONE`). The bundle manager
/// knows which are loaded, so asking twice downloads nothing twice.
namespace SkinBundles {

/// The name is empty where the look has no package of that kind.
std::string GetBundleName(const SkinVisualData& look, ODBPackageType type);
/// A package that the look does not have counts as loaded.
bool IsLoaded(const SkinVisualData& look, ODBPackageType type);

/// Loads the package's textures and then the package, and reports one that fails. Where packages are not in use, it
/// ends at once.
Routine Load(const SkinVisualData* look, ODBPackageType type);
/// Loads all that the look's figure needs.
Routine LoadCharacter(const SkinVisualData* look);

/// The package's textures go with it.
void Unload(const SkinVisualData& look, ODBPackageType type);
void UnloadAll(ODBPackageType type);

}  // namespace SkinBundles
