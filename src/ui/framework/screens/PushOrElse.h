#pragma once

#include <string_view>

#include "ui/framework/screens/ScreenInfo.h"

/// Opens a screen through which alone the player can go on, such as a fight's result. If it does not open, `otherwise`
/// runs, unless the scene has changed by then.
void PushOrElse(std::string_view shortName, const ScreenInfo& info, void (*otherwise)());
