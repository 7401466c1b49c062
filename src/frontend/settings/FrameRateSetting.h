#pragma once

/// The player's choice between the full frame rate and half of it, which this device remembers.
namespace FrameRateSetting {

bool IsLow();
/// Saves the choice and applies it.
void SetLow(bool isLow);
void Apply();

}  // namespace FrameRateSetting
