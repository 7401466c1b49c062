#include <sys/stat.h>

#include <thread>

#include "core/tables/ContentFolder.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/files/FileLock.h"
#include "net/protocol/ServerFolder.h"
#include "server/frame/GameServer.h"

namespace fs = std::filesystem;

namespace {

constexpr int exitForWrongUse = 2;
constexpr std::string_view usage = R"(slambuckle-server FOLDER [OPTION...]

The local game server. It keeps its configuration and its state in FOLDER.
  --while-games-run    end when the last game of this folder has gone
  --test-controls      let tests move the clock, give things and spoil replies
)";

struct Options {
    fs::path folder;
    bool endsWithGames = false;
    bool hasTestControls = false;
};

std::optional<Options> ReadOptions(std::span<char*> arguments) {
    if (arguments.empty() || arguments[0][0] == '-') return std::nullopt;
    Options options{.folder = arguments[0]};
    for (const std::string_view option : arguments.subspan(1)) {
        if (option == "--while-games-run") {
            options.endsWithGames = true;
        } else if (option == "--test-controls") {
            options.hasTestControls = true;
        } else {
            return std::nullopt;
        }
    }
    return options;
}

// This has a thread of its own, so it also ends a server whose handler hangs. Every request is one transaction, so
// nothing is left to tidy up. A game that starts meanwhile waits for the games' lock, and then finds no server.
void EndAfterLastGame(fs::path folder, Hold serverLock) {
    Hold gamesLock;
    Guarded(nullptr, "Waiting for the last game",
            [&] { gamesLock = LockFile(folder / ServerFolder::gamesLock, LockMode::Exclusive); });
    serverLock.Release();
    std::_Exit(EXIT_SUCCESS);
}

void Serve(const Options& options) {
    // The state holds device ids and session tokens, and the folder may be one that others can look into.
    umask(S_IRWXG | S_IRWXO);
    fs::create_directories(options.folder);
    Hold serverLock = TryLockFile(options.folder / ServerFolder::serverLock);
    if (!serverLock) Throw("Another server is running in {}", options.folder.string());
    if (options.endsWithGames) std::thread(EndAfterLastGame, options.folder, std::move(serverLock)).detach();

    ServerConfig config = ServerConfig::Load(options.folder, ContentFolder::Demo().GetRoot());
    config.hasTestControls = options.hasTestControls;
    HttpServer http(config.port);
    config.port = http.GetPort();
    GameServer server(config);
    config.Publish();
    if (!options.hasTestControls) Log::Info("Listening at {}", config.GetUrl());
    http.Run([&](const IncomingRequest& request) { return server.Handle(request); });
}

}  // namespace

int main(int argc, char** argv) {
    const std::optional<Options> options = ReadOptions(std::span(argv, argc).subspan(1));
    if (!options) {
        fmt::print(stderr, usage);
        return exitForWrongUse;
    }
    try {
        Serve(*options);
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        return EXIT_FAILURE;
    }
}
