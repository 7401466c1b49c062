#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// What the game knows about its own build and about the machine it runs on.
class Platform {
public:
    static constexpr std::string_view versionName = "1.0.0";
    /// It grows with every release.
    static constexpr int versionCode = 1;

    /// The tester mode, in which purchases are not reported as revenue.
    static inline bool iapIgnoreMode = false;

    /// The version code, a dot and the version name.
    static std::string GetClientReleaseVersion();
    /// A random id of our own, made at the first start and kept with the preferences. It says nothing about the
    /// machine.
    static std::string GetDeviceToken();
    /// The bytes of this process that are in main memory.
    static int64_t GetMemoryInUse();
};
