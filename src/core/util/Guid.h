#pragma once

#include <string>
#include <string_view>

/// A random id of 36 characters: lower-case hexadecimal digits and four hyphens. It does not draw on the game's dice.
std::string NewGuid();
/// Whether `NewGuid` could have made it.
bool IsGuid(std::string_view text);
