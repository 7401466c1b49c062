#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "battle/level/rules/Booster.h"
#include "engine/base/Completion.h"

class LevelData;
class RewardEntry;

/// What the rules of a level need to know of the player's belongings. Boosters are consumables that the server counts,
/// or while their gate is off, the power-ups of `TempPlayer`.
namespace BoosterSupply {

/// By the id of a consumable or a power-up, whichever are in use. None for an unknown one.
std::optional<Booster> FindBooster(std::string_view id);
/// The boosters that the player has chosen for this level. Power-ups are spent here; consumables were spent by the
/// server when it accepted the start.
std::vector<Booster> TakePreGameBoosters();
/// Spends one during a level. `paid` fails when the player has none, or the server refuses.
void Pay(const Booster& booster, Completion paid);

/// Whether it is a shard of a superstar whom the player has already, or holds the poster of.
bool IsNeedlessDrop(const RewardEntry& reward);
/// Whether the booster finds something to do in that level. One that adds shards needs a drop of shards which the
/// player has a use for.
bool IsUsefulIn(const LevelData& level, std::string_view boosterId);

}  // namespace BoosterSupply
