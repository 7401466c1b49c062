#include "engine/files/Assets.h"

#include <algorithm>
#include <memory>
#include <set>

#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/files/TemporaryFolder.h"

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

bool IsAssetHidden(std::string_view path) {
    return GetWatcher() && GetWatcher()(path);
}

struct Faults {
    std::set<std::string> reported;
    int expectations = 0;
};

Faults& GetFaults() {
    static Faults faults;
    return faults;
}

/// A file that hides the program's own while this lives.
struct Replacement {
    Replacement(const std::string& path, std::string_view bytes) {
        if (!WriteFileAtomically(folder / path, bytes)) Throw("{} cannot be replaced", path);
        root = Assets::AddRoot(folder.GetPath());
    }

    TemporaryFolder folder;
    Hold root;
};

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
    if (!StaysInsideRoot(path) || IsAssetHidden(path)) return std::nullopt;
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

std::optional<JsonDocument> Assets::TryReadJson(std::string_view path) {
    try {
        return ReadJson(path);
    } catch (const std::exception& fault) {
        Report("{}", fault.what());
        return std::nullopt;
    }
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
            if (path.ends_with(extension) && !IsAssetHidden(path) && known.insert(path).second) own.insert(path);
        }
        paths.insert(paths.begin(), own.begin(), own.end());
    }
    return paths;
}

void Assets::ReportText(std::string text) {
    const Log::Level level = GetFaults().expectations > 0 ? Log::Level::Warning : Log::Level::Error;
    if (const auto [fault, isNew] = GetFaults().reported.insert(std::move(text)); isNew) Log::Write(level, *fault);
}

Hold Assets::ExpectFaults() {
    ++GetFaults().expectations;
    GetFaults().reported.clear();
    return Hold([] { --GetFaults().expectations; });
}

Hold Assets::Damage(const std::string& path, const std::optional<std::string>& bytes) {
    struct Damaged {
        Hold expectation;
        std::unique_ptr<Replacement> replacement;
        Hold hidden;
    };
    const auto damaged = std::make_shared<Damaged>(ExpectFaults());
    if (bytes) damaged->replacement = std::make_unique<Replacement>(path, *bytes);
    if (!bytes) damaged->hidden = Watch([path](std::string_view asked) { return asked == path; });
    return Hold([damaged] {});
}
