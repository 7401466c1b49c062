#pragma once

#include <string>

/// A random id of 36 characters: lower-case hexadecimal digits and four hyphens. It does not draw on the game's dice.
std::string NewGuid();
