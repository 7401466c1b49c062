#pragma once

#include <vector>

#include "core/json/Json.h"

/// Level files write a list as one object whose keys end in the number of their entry: "spawnWeight0", "spawnWeight1".
/// Here each entry has its own keys, without the number.
namespace NumberedEntries {

/// Null gives none.
std::vector<JsonObject> Read(const JsonObject* list);
JsonObject Write(const std::vector<JsonObject>& entries);

}  // namespace NumberedEntries
