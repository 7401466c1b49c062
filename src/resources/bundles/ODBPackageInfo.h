#pragma once

#include <string>

#include "core/util/PlayerType.h"
#include "engine/base/Callback.h"
#include "engine/base/Ref.h"

class AnimationPackage;
class SceneObject;

enum class ODBPackageType {
    NONE,
    MAP,
    CHARACTER,
    SKIN_VARIANT,
    LEAFNODE,
    GENERIC_ANIM,
    FONT_ASSET,
    ALLINONE,
    ALLINONE_TEX_VARIANT,
    BATTLEBG,
    TEX_VARIANT,
    WEAPON,
    WEAPON_TEX_VARIANT,
    WEAPON_MODEL,
    WEAPON_MODEL_TEX_VARIANT,
    DW_ANIM,
    DW_ANIM_TEX_VARIANT,
    CHARACTER_ANIM,
    PROP,
    PROP_TEX,
    CITY
};
ENUM_NAMES(ODBPackageType, NONE, MAP, CHARACTER, SKIN_VARIANT, LEAFNODE, GENERIC_ANIM, FONT_ASSET, ALLINONE,
           ALLINONE_TEX_VARIANT, BATTLEBG, TEX_VARIANT, WEAPON, WEAPON_TEX_VARIANT, WEAPON_MODEL,
           WEAPON_MODEL_TEX_VARIANT, DW_ANIM, DW_ANIM_TEX_VARIANT, CHARACTER_ANIM, PROP, PROP_TEX, CITY);

/// Asks the `ODBManager` for a character's package of animations.
struct ODBPackageInfo {
    ODBPackageType pkgType = ODBPackageType::NONE;
    /// Decides which of the camera's clips are replaced.
    PlayerType playerType = PlayerType::Opponent;
    /// The character, who carries the packages of the kinds `LEAFNODE` and `GENERIC_ANIM` himself.
    Ref<SceneObject> wrestlerObj = {};
    /// For all other kinds: the template "AnimPackage/<name>/<name>", and the bundle that brings it.
    std::string animPackageName = {};
    std::string bundleName = {};
    /// Lets the character take more from the package, such as effects, before it goes.
    Callback<AnimationPackage&> applied = {};
};
