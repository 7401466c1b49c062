#include "engine/storage/UserFolder.h"

#include <cstdlib>

#include "engine/base/Log.h"
#include "engine/files/Assets.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/scene/World.h"

namespace fs = std::filesystem;

namespace {

struct OpenFolder {
    fs::path path;
    Hold assetRoot = Assets::AddRoot(path);
};

struct StandIn {
    TemporaryFolder folder;
    Hold assetRoot = Assets::AddRoot(folder.GetPath());
};

std::optional<OpenFolder> opened;

fs::path GetDataHome() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && fs::path(data).is_absolute()) return data;
    const char* home = std::getenv("HOME");
    if (!home) Throw("Neither XDG_DATA_HOME nor HOME is set");
    return fs::path(home) / ".local/share";
}

}  // namespace

fs::path UserFolder::GetPathOfProfile(std::string_view profile) {
    if (profile.empty() || profile.starts_with('.') || profile.find('/') != profile.npos) {
        Throw("\"{}\" cannot be the name of a profile", profile);
    }
    return GetDataHome() / "slambuckle" / profile;
}

Hold UserFolder::Open(const fs::path& folder) {
    if (opened) Throw("The user folder {} is still open", opened->path.string());
    fs::create_directories(folder);
    opened = OpenFolder{folder};
    return Hold([] { opened.reset(); });
}

const fs::path& UserFolder::GetPath() {
    return opened ? opened->path : WorldService<StandIn>().folder.GetPath();
}

fs::path UserFolder::Locate(std::string_view path) {
    if (!Assets::StaysInsideRoot(path)) Throw("\"{}\" leads out of the user's folder", path);
    return GetPath() / path;
}
