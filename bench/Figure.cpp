/*
 * Runs each registered measurement in a forked child and turns the goals into an exit status. The
 * `FIGURES` macro fills a list before `main` begins; `main` filters that list by name and hands
 * each match to `MeasureAlone`. In the child, `Figure::Print` lowers a flag once a goal is missed,
 * and that flag becomes the child's exit code, from which the parent learns the outcome.
 */
#include "Figure.h"

#include <fmt/core.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <new>
#include <regex>
#include <vector>

namespace {

// One count for each thread, so what other threads allocate does not show up in
// `CountAllocations`.
thread_local size_t allocationCount = 0;
bool allGoalsAreMet = true;

struct Measurement {
    const char* name;
    void (*measure)();
};

// The list is made at its first use, so static initialisers in other source files can register in
// whatever order they run.
std::vector<Measurement>& GetMeasurements() {
    static std::vector<Measurement> measurements;
    return measurements;
}

/// Keeps the fastest round: whatever else the machine does only ever adds time.
struct BestRound : benchmark::BenchmarkReporter {
    double seconds = std::numeric_limits<double>::infinity();

    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            // With repetitions, the library also reports aggregates such as the mean, which are no
            // rounds.
            if (run.run_type != Run::RT_Iteration) continue;
            // The time is the sum over all iterations: 0.1 s for 50 iterations is 0.002 s a call.
            seconds = std::min(seconds, run.cpu_accumulated_time / static_cast<double>(run.iterations));
        }
    }
};

/// Each measurement gets a process of its own, because shaders are made once in a process and a second window would
/// draw nothing with them. Tells whether it has met its goals.
bool MeasureAlone(const Measurement& measurement) {
    const pid_t child = fork();
    if (child == 0) {
        measurement.measure();
        // Leaving here flushes the printed figures and keeps the child from going on with the
        // parent's loop in `main`.
        std::exit(allGoalsAreMet ? EXIT_SUCCESS : EXIT_FAILURE);
    }
    int status = 0;
    // A failed fork gives -1, and a crash ends the child by a signal. Both count as a missed goal.
    const bool hasEnded = child > 0 && waitpid(child, &status, 0) == child && WIFEXITED(status);
    if (!hasEnded) fmt::print(stderr, "{} did not run to its end\n", measurement.name);
    return hasEnded && WEXITSTATUS(status) == EXIT_SUCCESS;
}

}  // namespace

// The default `operator new[]` calls this one, so arrays are counted too.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocationCount;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}

[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}

[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

void Figure::Print() const {
    allGoalsAreMet &= goalIsMet;
    fmt::print("{:<52} {:>10.6g} {:<10} baseline {:>10.6g} ({})  ratio {:.3g}  {}: {}\n", name, value, unit, baseline,
               baselineName, value / baseline, goalIsMet ? "met" : "MISSED", goal);
}

double MeasureSeconds(const std::function<void()>& work) {
    const auto repeat = [&](benchmark::State& state) {
        for ([[maybe_unused]] auto call : state) work();
    };
    benchmark::RegisterBenchmark("work", repeat)->MinTime(0.1)->Repetitions(5);
    BestRound best;
    // The pattern is given here, because `--benchmark_filter` holds names of figures and would not
    // match "work".
    benchmark::RunSpecifiedBenchmarks(&best, "work");
    // Otherwise the next call would run this work again beside its own.
    benchmark::ClearRegisteredBenchmarks();
    return best.seconds;
}

size_t CountAllocations(const std::function<void()>& work) {
    const size_t before = allocationCount;
    work();
    return allocationCount - before;
}

bool RegisterFigures(const char* name, void (*measure)()) {
    GetMeasurements().push_back({name, measure});
    // The result only lets `FIGURES` register by initialising a static constant.
    return true;
}

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    const std::regex filter(benchmark::GetBenchmarkFilter());
    bool allHavePassed = true;
    for (const Measurement& measurement : GetMeasurements()) {
        // The search matches anywhere in the name: "Board" picks both BoardMoves and
        // BoardInMotion. `&=` does not short-circuit, so a miss does not stop the later
        // measurements.
        if (std::regex_search(measurement.name, filter)) allHavePassed &= MeasureAlone(measurement);
    }
    return allHavePassed ? EXIT_SUCCESS : EXIT_FAILURE;
}
