#include <sys/stat.h>

#include <future>
#include <thread>

#include "core/tables/ContentFolder.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/files/FileLock.h"
#include "net/protocol/ServerFolder.h"
#include "server/GameServer.h"
#include "server/frame/StateFile.h"
#include "server/testing/TestControls.h"

namespace fs = std::filesystem;

namespace {

constexpr int exitForWrongUse = 2;
constexpr std::chrono::seconds longestCopy{5};
constexpr std::string_view usage = R"(slambuckle-server FOLDER [OPTION...]

The local game server. It keeps its configuration and its state in FOLDER.
  --while-games-run    end when the last game of this folder has gone
  --developer          let the client move the clock, give things and spoil replies
  --test-controls      the same, but the clock and all that happens by itself wait for a request
)";

struct Options {
    fs::path folder;
    bool endsWithGames = false;
    bool hasTestControls = false;
    bool actsByItself = true;
};

std::optional<Options> ReadOptions(std::span<char*> arguments) {
    if (arguments.empty() || arguments[0][0] == '-') return std::nullopt;
    Options options{.folder = arguments[0]};
    for (const std::string_view option : arguments.subspan(1)) {
        if (option == "--while-games-run") {
            options.endsWithGames = true;
        } else if (option == "--developer") {
            options.hasTestControls = true;
        } else if (option == "--test-controls") {
            options.hasTestControls = true;
            options.actsByItself = false;
        } else {
            return std::nullopt;
        }
    }
    return options;
}

// This has a thread of its own, so it also ends a server whose handler hangs. Every request is one transaction, so
// nothing is lost then. A game that starts meanwhile waits for the games' lock, and then finds no server.
void EndAfterLastGame(fs::path folder, Hold serverLock, HttpServer* http, std::future<void> hasCopiedState) {
    Hold gamesLock;
    Guarded(nullptr, "Waiting for the last game",
            [&] { gamesLock = LockFile(folder / ServerFolder::gamesLock, LockMode::Exclusive); });
    http->Stop();
    hasCopiedState.wait_for(longestCopy);
    serverLock.Release();
    std::_Exit(EXIT_SUCCESS);
}

std::string GetTrouble(StateFile::Condition condition) {
    if (condition == StateFile::Condition::Sound) return "";
    return condition == StateFile::Condition::Restored ? "!!SERVER_STATE_RESTORED" : "!!SERVER_STATE_LOST";
}

void Serve(const Options& options) {
    // The state holds device ids and session tokens, and the folder may be one that others can look into.
    umask(S_IRWXG | S_IRWXO);
    fs::create_directories(options.folder);
    Hold serverLock = TryLockFile(options.folder / ServerFolder::serverLock);
    if (!serverLock) Throw("Another server is running in {}", options.folder.string());

    ServerConfig config = ServerConfig::Load(options.folder, ContentFolder::Demo().GetRoot());
    config.hasTestControls = options.hasTestControls;
    const Hold clock = options.hasTestControls ? TestControls::HoldClock(!options.actsByItself) : Hold();
    HttpServer http(config.port);
    config.port = http.GetPort();
    const StateFile state(options.folder);
    const StateFile::Condition condition = state.Mend();
    GameServer server(config);
    server.db.Run("PRAGMA wal_checkpoint(TRUNCATE)");
    config.Publish(GetTrouble(condition));
    if (options.actsByItself) Log::Info("Listening at {}", config.GetUrl());

    std::promise<void> copied;
    std::thread end;
    if (options.endsWithGames)
        end = std::thread(EndAfterLastGame, options.folder, std::move(serverLock), &http, copied.get_future());
    if (options.actsByItself) {
        // What has become due while the server was down comes before the first request. A feud that is over, for
        // example, no longer locks the looks of its wrestlers.
        server.Tick();
        http.CallEachSecond([&] { server.Tick(); });
    }
    http.Run([&](const IncomingRequest& request) { return server.Handle(request); }, GameServer::GetLargestBody);
    Guarded(nullptr, "Copying the state", [&] { state.Copy(server.db); });
    copied.set_value();
    if (end.joinable()) end.join();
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
