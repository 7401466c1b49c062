#include "support/ProjectFiles.h"

#include <fstream>
#include <set>

#include "core/util/Strings.h"
#include "engine/files/Assets.h"

namespace {

ProjectFile ReadFile(const std::filesystem::path& path) {
    return {path.lexically_relative(Assets::GetProjectFolder()), ReadLines(path)};
}

std::vector<ProjectFile> ReadFolder(std::string_view folder, const std::set<std::string>& extensions) {
    std::vector<ProjectFile> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Assets::GetProjectFolder() / folder)) {
        if (extensions.contains(entry.path().extension())) files.push_back(ReadFile(entry.path()));
    }
    return files;
}

}  // namespace

std::vector<ProjectFile> ReadProjectFiles(std::string_view folder) {
    std::vector<ProjectFile> files = ReadFolder(folder, {".cpp", ".h", ".inc", ".json"});
    for (ProjectFile& file : files) {
        for (std::string& line : file.lines) {
            if (Trim(line).starts_with("//")) line.clear();
        }
    }
    return files;
}

std::vector<ProjectFile> ReadGuides() {
    std::vector<ProjectFile> guides = ReadFolder("docs", {".md"});
    guides.push_back(ReadFile(Assets::GetProjectFolder() / "README.md"));
    return guides;
}

std::vector<std::string> ReadLines(const std::filesystem::path& file) {
    std::vector<std::string> lines;
    std::ifstream stream(file);
    for (std::string line; std::getline(stream, line);) lines.push_back(line);
    return lines;
}

std::vector<std::string_view> ListNames(std::string_view text) {
    const auto isPart = [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; };
    std::vector<std::string_view> names;
    for (auto end = text.begin(); end != text.end();) {
        const auto begin = std::find_if(end, text.end(), isPart);
        end = std::find_if_not(begin, text.end(), isPart);
        if (begin != end && std::isupper(static_cast<unsigned char>(*begin))) names.emplace_back(begin, end);
    }
    return names;
}
