#pragma once

#include <string_view>

// Tells the player at his finger why something does not open.
namespace Screens {

/// Shows a few words just above the player's finger, with the error sound. The text may be a key.
void Refuse(std::string_view text, float yOffset = 50, float seconds = 0.9f);
void SayComingSoon();

}  // namespace Screens
