/*
 * Passes each line to one replaceable sink, the terminal by default, and each error also to a
 * watcher if one is set. One lock guards both and is held while they run, so lines from several
 * threads do not mix.
 */
#include "engine/base/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <utility>

#include "engine/base/LoggedErrors.h"

namespace {

// Atomic because it is read without the lock.
std::atomic<int> errorCount = 0;

void WriteToTerminal(Log::Level level, std::string_view text) {
    if (level == Log::Level::Error) ++errorCount;
    // Indexed by level, so the order must match `Level`.
    constexpr const char* prefixes[] = {"", "warning: ", "error: "};
    const std::string line = fmt::format("{}{}\n", prefixes[static_cast<int>(level)], text);
    // A line that cannot be written is lost; `fmt::print` would throw.
    std::fwrite(line.data(), 1, line.size(), stderr);
}

struct Output {
    // Recursive, so that a sink or watcher can log on its own thread without a deadlock.
    std::recursive_mutex mutex;
    Log::Sink sink = WriteToTerminal;
    std::function<void(std::string_view)> errorWatcher;
};

Output& GetOutput() {
    static Output& output = *new Output;  // never destroyed, so that destructors of statics can still log
    return output;
}

}  // namespace

void Log::Write(Level level, std::string_view text) {
    const std::lock_guard lock(GetOutput().mutex);
    GetOutput().sink(level, text);
    if (level == Level::Error && GetOutput().errorWatcher) GetOutput().errorWatcher(text);
}

Hold WatchLoggedErrors(std::function<void(std::string_view)> watcher) {
    const std::lock_guard lock(GetOutput().mutex);
    GetOutput().errorWatcher = std::move(watcher);
    return Hold([] {
        const std::lock_guard lock(GetOutput().mutex);
        GetOutput().errorWatcher = nullptr;
    });
}

Log::Sink Log::Redirect(Sink sink) {
    const std::lock_guard lock(GetOutput().mutex);
    // An empty sink would throw when called, so the terminal takes its place.
    return std::exchange(GetOutput().sink, sink ? std::move(sink) : WriteToTerminal);
}

int Log::GetErrorCount() {
    return errorCount;
}
