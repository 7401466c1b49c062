#pragma once

#include <exception>
#include <string_view>

/// Logs `error` as a warning that `what` is left out.
void LogLeftOut(std::string_view what, std::exception_ptr error = std::current_exception());

/// Runs `work`, which reads one of several things from outside, such as a record of the server or of the save. One that
/// cannot be read costs only itself, and a warning.
template <class Work>
void Tolerating(std::string_view what, Work&& work) {
    try {
        work();
    } catch (...) {
        LogLeftOut(what);
    }
}
