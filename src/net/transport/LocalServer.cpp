/*
 * Starts and finds the server process of one folder, which several games may share. They agree
 * through files in that folder: a shared lock shows that a game is there, an exclusive one lets a
 * single game start the server at a time, and a third tells whether a server runs. The address
 * comes from a file that AwaitAddress polls. The process id is set only for a server that this
 * object started, so Kill leaves those of other games alone.
 */
#include "net/transport/LocalServer.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <thread>

#include "engine/base/Log.h"
#include "engine/files/FileLock.h"
#include "engine/files/ReadFile.h"
#include "net/protocol/ServerFolder.h"

namespace fs = std::filesystem;

namespace {

constexpr std::chrono::seconds longestStart{60};
constexpr char logName[] = "server.log";
/// A server that has died is replaced within seconds, and its log says why it died.
constexpr char previousLogName[] = "server.previous.log";

}  // namespace

LocalServer::LocalServer(fs::path serverFolder, Use use) : folder(std::move(serverFolder)), use(use) {
    // Only a folder that is new gets these permissions; one that was there keeps its own.
    if (fs::create_directories(folder)) fs::permissions(folder, fs::perms::owner_all);
    presence = LockFile(folder / ServerFolder::gamesLock, LockMode::Shared);
}

ServerAddress LocalServer::Start() {
    // Held until the address is known. A second game waits here and then finds the server running,
    // instead of starting another.
    const Hold starting = LockFile(folder / ServerFolder::startLock, LockMode::Exclusive);
    if (!IsRunning()) {
        Kill();  // This only collects the exit status of a server that has ended.
        // Otherwise AwaitAddress would at once return the address of the server that has ended.
        fs::remove(folder / ServerAddress::fileName);
        Spawn();
        if (const std::optional<ServerAddress> address = AwaitAddress()) return *address;
        Spawn();  // What killed it in its first moments may be over.
    }
    if (const std::optional<ServerAddress> address = AwaitAddress()) return *address;
    Throw("The local server did not start. {}", ReadWholeFile(folder / logName).value_or(""));
}

void LocalServer::Kill() {
    // Zero stands for no child. As a target of kill it would mean the game's own process group.
    if (processId == 0) return;
    kill(processId, SIGKILL);
    // The id is cleared along with the wait, since the system may give the number to another
    // process afterwards.
    waitpid(std::exchange(processId, 0), nullptr, 0);
}

std::optional<ServerAddress> LocalServer::ReadAddress(const fs::path& folder) {
    const std::optional<JsonValue> json = ParseJson(ReadWholeFile(folder / ServerAddress::fileName).value_or(""));
    return json ? std::optional(FromWire<ServerAddress>(*json)) : std::nullopt;
}

bool LocalServer::IsRunning() const {
    // If the lock can be taken, no server holds it, and it is released again at once.
    return !TryLockFile(folder / ServerFolder::serverLock);
}

// The server gets a session of its own, so that Ctrl-C in one game's terminal does not take it from the others.
void LocalServer::Spawn() {
    // On the first start there is no log to rename. The error code keeps that from throwing.
    std::error_code isFirstStart;
    fs::rename(folder / logName, folder / previousLogName, isFirstStart);
    const fs::path program = fs::read_symlink("/proc/self/exe").replace_filename("slambuckle-server");
    const fs::path log = folder / logName;
    // The order must match that of Use. For a game the entry is null and ends the argument list
    // early.
    constexpr std::array<const char*, 3> optionsOfUse{nullptr, "--developer", "--test-controls"};
    const char* arguments[] = {program.c_str(), folder.c_str(), "--while-games-run",
                               optionsOfUse[static_cast<size_t>(use)], nullptr};

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
    if (use != Use::Test) {
        posix_spawn_file_actions_addopen(&files, STDERR_FILENO, log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    }
    // Descriptors from 3 up are closed, so the server inherits none of the game's open files.
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

    const int error =
        posix_spawn(&processId, program.c_str(), &files, &attributes, const_cast<char**>(arguments), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (error != 0) Throw("{} cannot be started: {}", program.string(), std::strerror(error));
}

std::optional<ServerAddress> LocalServer::AwaitAddress() {
    const auto deadline = std::chrono::steady_clock::now() + longestStart;
    while (std::chrono::steady_clock::now() < deadline) {
        if (const std::optional<ServerAddress> address = ReadAddress(folder)) return *address;
        // Zero means that the child still runs. Otherwise it has been collected, so the id is
        // cleared and Kill below does nothing. For another game's server only the deadline ends
        // the loop.
        if (processId != 0 && waitpid(processId, nullptr, WNOHANG) != 0) {
            processId = 0;
            break;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    Kill();
    return std::nullopt;
}
