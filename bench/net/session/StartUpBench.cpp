#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Figure.h"
#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/storage/UserFolder.h"
#include "net/transport/LocalServer.h"

namespace {

constexpr int rounds = 5;

/// The time on the wall from starting the game, headless and with these options, to its end.
double RunGame(std::vector<std::string> words) {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("slambuckle");
    words.insert(words.begin(), {program, "--headless", "--profile", "bench"});
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    const auto start = std::chrono::steady_clock::now();
    pid_t game = 0;
    int status = 0;
    if (posix_spawn(&game, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0 ||
        waitpid(game, &status, 0) < 0 || status != 0) {
        Throw("{} has not run; build it first", program.string());
    }
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The first run fills the caches, and so is never the best.
double MeasureBest(const std::vector<std::string>& words) {
    double best = RunGame(words);
    for (int round = 0; round < rounds; ++round) best = std::min(best, RunGame(words));
    return best;
}

}  // namespace

FIGURES(SecondStart) {
    const TemporaryFolder dataHome;
    setenv("XDG_DATA_HOME", dataHome.GetPath().c_str(), 1);
    LocalServer server(UserFolder::GetPathOfProfile("bench").replace_filename(".server"), false);
    server.Start();
    const auto script = dataHome / "until-tables.play";
    if (!WriteFileAtomically(script, "wait value SessionManager state LOADING")) return;

    // With --screen, the game loads the same tables from the folder of content and asks no server.
    const double offline = MeasureBest({"--screen", "frontEnd_switchLanguage", "--frames", "1"});
    const double online = MeasureBest({"--script", script});
    Figure{.name = "second start, from process to tables loaded",
           .value = online * 1000,
           .unit = "ms",
           .baselineName = "a start without a server",
           .baseline = offline * 1000,
           .goal = "at most twice",
           .goalIsMet = online <= 2 * offline}
        .Print();
}
