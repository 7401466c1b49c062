#pragma once

#include "core/json/Json.h"

class GRPlayerData;

// The "PlayerData" section of the save.
namespace PlayerDataSection {

/// It first drops the boosts that have run out.
JsonObject Write(GRPlayerData& account);
/// A key that is absent or cannot be read gets its default, so that one odd value does not cost the whole profile.
void Read(GRPlayerData& account, const JsonObject& section);

}  // namespace PlayerDataSection
