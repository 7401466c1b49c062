#pragma once

#include <string>
#include <string_view>

/// Small settings of this device, kept in the user's folder. A key holds one text, whole number or fraction; asked
/// for another kind, it gives the fallback. Changes reach the disk within a second, and when the program ends.
class Preferences {
public:
    static std::string GetString(std::string_view key, std::string_view fallback = "");
    static int GetInt(std::string_view key, int fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);
    static bool HasKey(std::string_view key);

    static void SetString(std::string_view key, std::string_view value);
    static void SetInt(std::string_view key, int value);
    /// Throws for an infinite value and for one that is no number.
    static void SetFloat(std::string_view key, float value);
    static void DeleteKey(std::string_view key);
    static void DeleteAll();

    /// Writes now; false if that failed.
    static bool Save();
};
