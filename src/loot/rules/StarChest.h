#pragma once

// The home screen's star chest is opened with the stars that wins bring. They are also the XP of the player's rank,
// which a chest must not lower. So a hidden currency counts the stars that the chests have taken.
namespace StarChest {

inline constexpr char spentStars[] = "SpentStars";

int GetPrice();

}  // namespace StarChest
