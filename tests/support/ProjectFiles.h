#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

/// One of the project's own text files, for tests that check what is written there.
struct ProjectFile {
    /// The path starts at the project's folder.
    std::string path;
    std::vector<std::string> lines;
};

/// Reads the sources and JSON files below a folder of the project. Lines that are only a comment are blanked.
std::vector<ProjectFile> ReadProjectFiles(std::string_view folder);
/// Reads the README and all guides.
std::vector<ProjectFile> ReadGuides();
std::vector<std::string> ReadLines(const std::filesystem::path& file);
/// The words of `text` that begin with a capital, as classes and operations do.
std::vector<std::string_view> ListNames(std::string_view text);
