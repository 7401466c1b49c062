#pragma once

#include <filesystem>
#include <string_view>

#include "engine/base/Hold.h"

/// Where the program may write: saves, preferences, downloads. While none is open, as in tests and headless runs,
/// each world has a temporary one. It is no root of `Assets`, so nothing in it can hide a file of the program.
class UserFolder {
public:
    /// The usual place of a player profile, below the user's data folder. Throws for a name that is a path.
    static std::filesystem::path GetPathOfProfile(std::string_view profile);
    /// Makes the folder if need be, and uses it while the hold lasts. Called before the world is made.
    /// Throws while another running program has the folder open.
    static Hold Open(const std::filesystem::path& folder);

    static const std::filesystem::path& GetPath();
    /// The place of a file in the folder. Throws for a path that leads out of it.
    static std::filesystem::path Locate(std::string_view path);
};
