#pragma once

#include <span>
#include <vector>

#include "loot/rules/GrabBag.h"

// How a granted reward travels in a reply. The server writes these records, and the client reads them.
namespace RewardRecords {

/// Describes what `StoredPlayer::Grant` has returned. It names no bag.
GrabBagOpenData Describe(const RewardEntry& granted, ObtainMethodType method);

JsonObject Write(const RewardEntry& granted, ObtainMethodType method = ObtainMethodType::Unknown);
JsonArray WriteAll(std::span<const RewardEntry> granted);

/// Takes a record, or a text that begins with an item's id and stands for one unit. It gives none for what cannot be
/// read, or for an item that the tables lack.
std::optional<RewardEntry> Read(const JsonValue& record);
/// Leaves out what `Read` does not give.
std::vector<RewardEntry> ReadAll(std::span<const JsonValue> records);

}  // namespace RewardRecords
