#include "Figure.h"
#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/storage/UserFolder.h"
#include "net/transport/LocalServer.h"
#include "support/GameRun.h"

namespace {

constexpr int rounds = 5;

// The first run fills the caches, and so is never the best.
double MeasureBest(std::vector<std::string> options) {
    options.insert(options.end(), {"--profile", "bench"});
    double best = RunGame(options).seconds;
    for (int round = 0; round < rounds; ++round) best = std::min(best, RunGame(options).seconds);
    return best;
}

}  // namespace

FIGURES(SecondStart) {
    const TemporaryFolder folder;
    setenv("XDG_DATA_HOME", folder.GetPath().c_str(), 1);
    LocalServer server(UserFolder::GetPathOfProfile("bench").replace_filename(".server"), LocalServer::Use::Game);
    server.Start();
    const auto play = [&](std::string_view name, std::string_view script) {
        const std::string path = folder / name;
        if (!WriteFileAtomically(path, script)) Throw("Cannot write {}", path);
        return std::vector<std::string>{"--script", path};
    };

    // With --screen, the game loads the same tables from the folder of content and asks no server.
    const double offline = MeasureBest({"--screen", "frontEnd_switchLanguage", "--frames", "1"});
    const double online = MeasureBest(play("tables.play", "wait value SessionManager state LOADING"));
    Figure{.name = "second start, from process to tables loaded",
           .value = online * 1000,
           .unit = "ms",
           .baselineName = "a start without a server",
           .baseline = offline * 1000,
           .goal = "at most twice",
           .goalIsMet = online <= 2 * offline}
        .Print();

    // The first time, a new player is led past the first level.
    RunGame({"--profile", "bench", "--script", play("first.play", "go-home").back()});
    const double home = MeasureBest(play("home.play", R"(in-real-time "wait reachable Fight within 60")"));
    Figure{.name = "second start, from process to a home screen that answers",
           .value = home * 1000,
           .unit = "ms",
           .baselineName = "a start without a server",
           .baseline = offline * 1000,
           .goal = "under 1 s",
           .goalIsMet = home < 1}
        .Print();
}
