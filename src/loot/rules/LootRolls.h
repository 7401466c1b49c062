#pragma once

#include <vector>

#include "loot/rules/RewardEntry.h"

class GachaEventData;
class GachaWeightTable;
class GrabBagData;

// The dice behind gacha pulls, level awards and bags. The server throws them, with `QelRandom`; what they give is not
// granted yet. Every reward that comes out has an item.
namespace LootRolls {

/// One line by weight, and if that names a pool, one of the pool's items by weight. None for an empty table.
std::optional<RewardEntry> Roll(const GachaWeightTable& table);
std::vector<RewardEntry> RollTable(const GachaWeightTable& table, int count);
/// Nothing for an unknown table.
std::vector<RewardEntry> RollTable(std::string_view tableId, int count);

/// A pack of pulls. Its last `guaranteedPulls` come from the event's guaranteed table, if it has one.
std::vector<RewardEntry> RollGacha(const GachaEventData& event, int pulls, int guaranteedPulls);
/// The contents of one bag. The first item comes from its first pool, the second from its second, and so on; the last
/// pool gives the rest.
std::vector<RewardEntry> RollBag(const GrabBagData& bag);

}  // namespace LootRolls
