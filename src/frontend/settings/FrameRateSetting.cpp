/*
 * Turns a stored number into a target of 30 or 60 frames a second.
 */
#include "frontend/settings/FrameRateSetting.h"

#include "engine/app/Application.h"
#include "engine/storage/Preferences.h"

namespace {

constexpr std::string_view lowFrameRateKey = "forceLowFPS";

}  // namespace

bool FrameRateSetting::IsLow() {
    return Preferences::GetInt(lowFrameRateKey) == 1;
}

void FrameRateSetting::SetLow(bool isLow) {
    Preferences::SetInt(lowFrameRateKey, isLow);
    // Apply reads the choice back from the preferences, so it must be stored first.
    Apply();
}

void FrameRateSetting::Apply() {
    Application::SetTargetFrameRate(IsLow() ? 30 : 60);
}
