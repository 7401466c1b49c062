#include "engine/files/Assets.h"

#include <algorithm>
#include <set>

#include "engine/base/Log.h"
#include "engine/files/ReadFile.h"

namespace fs = std::filesystem;

namespace {

fs::path FindProjectFolder() {
    const fs::path program = fs::read_symlink("/proc/self/exe");
    for (fs::path folder = program.parent_path(); folder.has_relative_path(); folder = folder.parent_path()) {
        if (fs::is_directory(folder / "assets")) return folder;
    }
    Throw("There is no assets folder above {}", program.string());
}

std::vector<fs::path>& GetRoots() {
    static std::vector<fs::path> roots = {Assets::GetProjectFolder() / "assets"};
    return roots;
}

std::function<bool(std::string_view)>& GetWatcher() {
    static std::function<bool(std::string_view)> watcher;
    return watcher;
}

}  // namespace

const fs::path& Assets::GetProjectFolder() {
    static const fs::path folder = FindProjectFolder();
    return folder;
}

Hold Assets::AddRoot(fs::path folder) {
    GetRoots().insert(GetRoots().begin(), folder);
    return Hold([folder] { GetRoots().erase(std::ranges::find(GetRoots(), folder)); });
}

Hold Assets::Watch(std::function<bool(std::string_view path)> isHidden) {
    GetWatcher() = std::move(isHidden);
    return Hold([] { GetWatcher() = nullptr; });
}

bool Assets::StaysInsideRoot(std::string_view path) {
    const fs::path steps(path);
    return steps.is_relative() && path.find('\0') == path.npos &&
           std::ranges::find(steps, fs::path("..")) == steps.end();
}

std::optional<fs::path> Assets::Find(std::string_view path) {
    if (!StaysInsideRoot(path) || (GetWatcher() && GetWatcher()(path))) return std::nullopt;
    for (const fs::path& root : GetRoots()) {
        std::error_code ignored;
        if (fs::is_regular_file(root / path, ignored)) return root / path;
    }
    return std::nullopt;
}

std::string Assets::ReadText(std::string_view path) {
    std::optional<std::string> text = ReadWholeFile(Find(path).value_or(""));
    if (!text) Throw("There is no asset \"{}\"", path);
    return std::move(*text);
}

JsonDocument Assets::ReadJson(std::string_view path) {
    return JsonDocument::Parse(ReadText(path), path);
}

std::vector<std::string> Assets::List(std::string_view folder, std::string_view extension) {
    if (!StaysInsideRoot(folder)) return {};
    std::vector<std::string> paths;
    std::set<std::string> known;
    for (const fs::path& root : GetRoots()) {
        std::set<std::string> own;
        std::error_code absent;
        for (const fs::path& file : fs::recursive_directory_iterator(root / folder, absent)) {
            const std::string path = file.lexically_relative(root);
            if (path.ends_with(extension) && known.insert(path).second) own.insert(path);
        }
        paths.insert(paths.begin(), own.begin(), own.end());
    }
    return paths;
}
