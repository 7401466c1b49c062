#pragma once

#include <string_view>

#include "ui/framework/screens/ScreenInfo.h"

// Opens a screen by its short name, or tells the player at his finger why something does not open.
namespace Screens {

/// Returns whether this build of the game has a screen of that name.
bool Exists(std::string_view shortName);
/// Pushes the screen. If this build lacks it, the player is told that it is still to come, and the result is false.
bool Open(std::string_view shortName, ScreenInfo info = {});

/// Shows a few words just above the player's finger, with the error sound. The text may be a key.
void Refuse(std::string_view text, float yOffset = 50, float seconds = 0.9f);
void SayComingSoon();

}  // namespace Screens
