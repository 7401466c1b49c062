#pragma once

#include <exception>
#include <functional>
#include <string>

#include "engine/base/Hold.h"

/// Reports what went wrong outside the program: a failed reply, purchase or download. No developer can mend that,
/// so it is a warning in the log; whoever subscribes also gets it with a stack trace. Usable from any thread.
class QelDebug {
public:
    enum class CriticalLogType { CriticalLog, CriticalWarning, CriticalError, CriticalException };
    using CriticalLogCallback =
        std::function<void(const std::string& condition, const std::string& stackTrace, CriticalLogType type)>;

    static void LogCritical(const std::string& message) { Report(message, CriticalLogType::CriticalLog); }
    static void LogCriticalWarning(const std::string& message) { Report(message, CriticalLogType::CriticalWarning); }
    static void LogCriticalError(const std::string& message) { Report(message, CriticalLogType::CriticalError); }
    static void LogCriticalException(const std::exception& error);

    /// While held, `handler` is called on the thread that reports.
    static Hold Subscribe(CriticalLogCallback handler);

private:
    static void Report(const std::string& condition, CriticalLogType type);
};
