#pragma once

#include <string_view>

/// Answers every question about the strength of the device. All answers are cheap enough for each frame.
class QelLODManager {
public:
    static constexpr std::string_view lowPrefix = "low_";
    static constexpr float targetFrameRate = 60;

    /// Whether the game runs in low quality, by the device's weakness or by the player's wish.
    static bool IsLowEndDevice();
    static bool IsLowFPS() { return IsLowEndDevice(); }
    static bool IsLowCPUAny() { return IsLowEndDevice(); }
    /// Whether the expensive shaders may run.
    static bool IsHighCPU();
    /// "_hirez" or "_lowrez".
    static std::string_view GetHiLowResFolderName();

    /// Whether the device is too weak to leave low quality.
    static bool IsDeviceLowEnd();
    /// The player's saved option. Drawing follows it at once, assets as they are loaded.
    static bool IsLowEndForced();
    static void SetLowEndForced(bool forced);
};
