/*
 * Decides which folder the program writes to and keeps a second running program out of it. `Open`
 * creates and locks a folder and records it in `opened`; until its hold ends, `GetPath` and
 * `Locate` refer to that folder, and otherwise to the world's temporary one.
 */
#include "engine/storage/UserFolder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

#include "engine/base/Log.h"
#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/scene/World.h"

namespace fs = std::filesystem;

namespace {

struct StandIn {
    TemporaryFolder folder;
};

std::optional<fs::path> opened;

/// The system lets go of the lock when the program ends, however that happens.
int Lock(const fs::path& folder) {
    const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) Throw("The folder {} cannot be opened", folder.string());
    // Only EWOULDBLOCK means that someone else holds the lock. After any other failure, as on a
    // file system without locks, the program goes on unlocked.
    if (flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return descriptor;
    close(descriptor);
    Throw("The game is already running with the profile \"{}\". Use --profile NAME for a second player.",
          folder.filename().string());
}

fs::path GetDataHome() {
    const char* data = std::getenv("XDG_DATA_HOME");
    // A relative path is ignored like an unset variable.
    if (data && fs::path(data).is_absolute()) return data;
    const char* home = std::getenv("HOME");
    if (!home) Throw("Neither XDG_DATA_HOME nor HOME is set");
    return fs::path(home) / ".local/share";
}

}  // namespace

fs::path UserFolder::GetPathOfProfile(std::string_view profile) {
    // Refusing a leading dot also rules out "." and "..", so a profile is always a direct child of
    // the game's folder.
    if (profile.empty() || profile.starts_with('.') || profile.find('/') != profile.npos) {
        Throw("\"{}\" cannot be the name of a profile", profile);
    }
    return GetDataHome() / "slambuckle" / profile;
}

Hold UserFolder::Open(const fs::path& folder) {
    if (opened) Throw("The user folder {} is still open", opened->string());
    fs::create_directories(folder);
    const int lock = Lock(folder);
    // Only after locking, as the drafts might otherwise belong to a program that is still writing
    // them.
    RemoveDrafts(folder);
    opened = folder;
    return Hold([lock] {
        opened.reset();
        close(lock);
    });
}

const fs::path& UserFolder::GetPath() {
    return opened ? *opened : WorldService<StandIn>().folder.GetPath();
}

fs::path UserFolder::Locate(std::string_view path) {
    if (!Assets::StaysInsideRoot(path)) Throw("\"{}\" leads out of the user's folder", path);
    return GetPath() / path;
}
