#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Math.h"

/// The corners of a closed SVG path, with its curves cut into short lines. It knows the commands M, L, H, V, C and Z
/// and throws for others.
std::vector<Vec2> ReadOutline(std::string_view path);
