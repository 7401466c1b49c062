#pragma once

#include "engine/base/Callback.h"
#include "superstars/rules/IWrestlerOwner.h"

/// What the player does in the weapon cache: looks through it, picks weapons to consume, or picks a carrier.
enum class WeaponMenuMode { MAIN, IMPROVE, EQUIP };

/// The ways into the weapon cache, and the steps that it shares with the hub's weapon tab.
namespace WeaponCache {

/// Without a weapon of the player's to start on, it opens on the first one and in the mode `MAIN`.
void OpenWeaponCachePopup(WeaponPtr weapon = {}, WeaponMenuMode mode = WeaponMenuMode::MAIN);

/// Checks the wrestler's level, asks before another wrestler loses the weapon, and sends the request. It calls back
/// only once the wrestler carries the weapon.
void Equip(const WrestlerPtr& wrestler, const WeaponPtr& weapon, Callback<> equipped);

/// The text key of the reason why the weapon cannot be improved now; empty if it can.
std::string_view GetImproveObstacle(const WeaponItem& weapon);

/// What improving a weapon does to its level, as a text.
std::string DescribeLevelStep(int level, int newLevel, bool isMax);

/// Takes the weapon's "new" mark away for good.
void MarkSeen(const WeaponItem& weapon);

}  // namespace WeaponCache
