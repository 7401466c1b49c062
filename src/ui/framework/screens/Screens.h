#pragma once

#include <string_view>

class ScreenInfo;

// What buttons do that open a screen, or do not.
namespace Screens {

/// Opens a screen that the player may have come from already. If it lies below others, it comes to the top with its new
/// parameters, so it must not be in the middle of anything.
void OpenAgain(std::string_view shortName, const ScreenInfo& info);

/// Shows a few words just above the player's finger, with the error sound. The text may be a key.
void Refuse(std::string_view text, float yOffset = 50, float seconds = 0.9f);
void SayComingSoon();

}  // namespace Screens
