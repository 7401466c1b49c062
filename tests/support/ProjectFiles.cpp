#include "support/ProjectFiles.h"

#include <filesystem>
#include <fstream>
#include <set>

#include "core/util/Strings.h"
#include "engine/files/Assets.h"

namespace {

ProjectFile ReadLines(const std::filesystem::path& path) {
    ProjectFile file{path.lexically_relative(Assets::GetProjectFolder()), {}};
    std::ifstream stream(path);
    for (std::string line; std::getline(stream, line);) file.lines.push_back(line);
    return file;
}

std::vector<ProjectFile> ReadFolder(std::string_view folder, const std::set<std::string>& extensions) {
    std::vector<ProjectFile> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Assets::GetProjectFolder() / folder)) {
        if (extensions.contains(entry.path().extension())) files.push_back(ReadLines(entry.path()));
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
    guides.push_back(ReadLines(Assets::GetProjectFolder() / "README.md"));
    return guides;
}
