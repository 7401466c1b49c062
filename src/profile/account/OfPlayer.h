#pragma once

#include <string>
#include <string_view>

/// Returns the key of a preference that belongs to the player: several accounts may play on one device.
std::string OfPlayer(std::string_view key);
