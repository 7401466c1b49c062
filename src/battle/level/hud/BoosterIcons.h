#pragma once

#include <string_view>

#include "engine/canvas/Sprite.h"

struct Booster;

namespace BoosterIcons {

/// The id of the booster's consumable, or of its power-up if it is no consumable.
std::string_view GetId(const Booster& booster);

/// The picture of a consumable or of a power-up, by its id. It is empty for an id that has none.
SpritePtr Get(std::string_view boosterId);
SpritePtr Get(const Booster& booster);

}  // namespace BoosterIcons
