#include "support/ProjectFiles.h"

#include <fstream>

#include "core/util/Strings.h"
#include "engine/files/Assets.h"

std::vector<ProjectFile> ReadProjectFiles(std::string_view folder) {
    const std::filesystem::path project = Assets::GetProjectFolder();
    std::vector<ProjectFile> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(project / folder)) {
        const std::string extension = entry.path().extension();
        if (extension != ".cpp" && extension != ".h" && extension != ".inc" && extension != ".json") continue;
        ProjectFile& file = files.emplace_back(entry.path().lexically_relative(project));
        std::ifstream stream(entry.path());
        for (std::string line; std::getline(stream, line);)
            file.lines.push_back(Trim(line).starts_with("//") ? "" : line);
    }
    return files;
}
