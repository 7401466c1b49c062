#pragma once

#include <string>
#include <string_view>

/// What a phone would tell of the app and of itself. On a desktop these answers are fixed.
class QelCSUtils {
public:
    static std::string GetShortVersionString() { return {}; }
    static std::string GetBuildVersion() { return {}; }
    static std::string GetBuildDate() { return {}; }
    static std::string GetBundleID() { return {}; }
    static std::string GetLanguageCode() { return "en"; }

    /// The values of the app's manifest.
    static std::string GetManifestKeyString(std::string_view /*key*/) { return {}; }
    static int GetManifestKeyInt(std::string_view /*key*/) { return 0; }
    static float GetManifestKeyFloat(std::string_view /*key*/) { return 0; }
    static bool GetManifestKeyBool(std::string_view /*key*/) { return false; }

    /// Whether another program is playing music.
    static bool IsMusicPlaying() { return false; }
    static bool IsPushNotificationsEnabled() { return false; }
};
