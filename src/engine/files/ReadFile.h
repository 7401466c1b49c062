#pragma once

#include <filesystem>
#include <optional>
#include <string>

/// All bytes of a file; none when it cannot be read. May run on any thread.
std::optional<std::string> ReadWholeFile(const std::filesystem::path& file);
