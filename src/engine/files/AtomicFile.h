#pragma once

#include <filesystem>
#include <string_view>

/// Replaces a file so that it holds either all of the old bytes or all of the new ones, even if the program dies
/// meanwhile. Makes missing folders. Only the user may read the file. A failure is logged as a warning.
[[nodiscard]] bool WriteFileAtomically(const std::filesystem::path& file, std::string_view bytes);
/// Removes what writes in and below `folder` left behind when their program was killed. No write may be under way.
void RemoveDrafts(const std::filesystem::path& folder);
