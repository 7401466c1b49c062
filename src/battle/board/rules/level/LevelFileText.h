#pragma once

#include "core/json/Json.h"

/// Writes a level file as people read it and compare it: the level's own keys first, then one line for each goal, each
/// cell and each spawner, in the order of their numbers. A changed cell so changes one line.
std::string WriteLevelFile(const JsonObject& keys);
