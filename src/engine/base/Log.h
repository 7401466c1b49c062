#pragma once

#include <fmt/core.h>

#include <functional>
#include <stdexcept>
#include <string_view>

/// The program's log, usable from any thread. An error is something that a developer must mend:
/// tests and scripted plays fail on it.
class Log {
public:
    enum class Level { Info, Warning, Error };
    using Sink = std::function<void(Level, std::string_view)>;

    template <class... Args>
    static void Info(fmt::format_string<Args...> format, Args&&... args) {
        Write(Level::Info, fmt::vformat(format, fmt::make_format_args(args...)));
    }
    template <class... Args>
    static void Warning(fmt::format_string<Args...> format, Args&&... args) {
        Write(Level::Warning, fmt::vformat(format, fmt::make_format_args(args...)));
    }
    template <class... Args>
    static void Error(fmt::format_string<Args...> format, Args&&... args) {
        Write(Level::Error, fmt::vformat(format, fmt::make_format_args(args...)));
    }
    static void Write(Level level, std::string_view text);

    /// Sends all lines to `sink`, or without one to the terminal, and returns the sink that had them before.
    static Sink Redirect(Sink sink);
    /// Of the errors that reached the terminal.
    static int GetErrorCount();
};

/// Reports a broken promise. The nearest hook, listener or routine step logs it, and the frame goes on.
template <class... Args>
[[noreturn]] void Throw(fmt::format_string<Args...> format, Args&&... args) {
    throw std::runtime_error(fmt::vformat(format, fmt::make_format_args(args...)));
}
