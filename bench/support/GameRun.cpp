/*
 * Runs the game as a child process, waits for its end, and returns its wall time and peak memory.
 */
#include "support/GameRun.h"

#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Log.h"

GameRun RunGame(std::vector<std::string> options) {
    // The link leads to the running program itself, so the working directory does not matter.
    const auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("slambuckle");
    options.insert(options.begin(), {program, "--headless"});
    std::vector<char*> arguments;
    // These pointers lead into the strings of options, which must not change until the spawn.
    for (std::string& option : options) arguments.push_back(option.data());
    arguments.push_back(nullptr);

    const auto start = std::chrono::steady_clock::now();
    pid_t game = 0;
    int status = 0;
    rusage usage{};
    // A failed start, a failed wait, a nonzero exit code and death by a signal all end in the
    // throw.
    if (posix_spawn(&game, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0 ||
        wait4(game, &status, 0, &usage) < 0 || status != 0) {
        Throw("{} has not run to its end; build it first", program.string());
    }
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    // Linux counts ru_maxrss in kilobytes: 204,800 become 200.
    return {.seconds = time.count(), .peakMegabytes = static_cast<double>(usage.ru_maxrss) / 1024};
}
