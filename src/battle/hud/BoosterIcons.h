#pragma once

#include <string_view>

#include "engine/canvas/Sprite.h"

struct Booster;

namespace BoosterIcons {

/// The picture of a consumable or of a power-up, by its id. It is empty for an id that has none.
SpritePtr Get(std::string_view boosterId);
SpritePtr Get(const Booster& booster);

}  // namespace BoosterIcons
