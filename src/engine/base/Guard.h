#pragma once

#include <exception>
#include <string_view>

class Object;

/// Logs `error` as a failure of `what` on `where`, which may be null.
void LogFailure(const Object* where, std::string_view what, std::exception_ptr error = std::current_exception());

/// Runs `work`; if it throws, that is logged and the caller goes on.
template <class Work>
void Guarded(const Object* where, std::string_view what, Work&& work) {
    try {
        work();
    } catch (...) {
        LogFailure(where, what);
    }
}
