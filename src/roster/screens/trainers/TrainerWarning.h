#pragma once

#include <string>

#include "engine/base/Callback.h"

enum class DisableWarningType;

/// Shows a warning that the player can switch off for good, and goes on if he agrees or has switched it off.
void WarnOfTrainer(DisableWarningType type, std::string title, std::string body, Callback<> goOn);
