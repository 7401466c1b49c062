#pragma once

#include <vector>

#include "net/transport/QZServerOp.h"
#include "superstars/rules/IWrestlerOwner.h"

/// Builds the requests of the weapon cache. None has run yet. A reply changes the profile, whether or not the screen
/// that asked is still there.
namespace WeaponRequests {

ServerOp EquipWeapon(const WrestlerItem& wrestler, const WeaponPtr& weapon);
ServerOp DropWeapon(const WeaponPtr& weapon);
ServerOp UpgradeWeapon(const WeaponPtr& weapon, const std::vector<WeaponPtr>& consumed);
ServerOp IncreaseCap();

}  // namespace WeaponRequests
