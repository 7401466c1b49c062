#pragma once

#include <string>
#include <vector>

#include "engine/base/Log.h"

/// Collects warnings and errors while it lives. Without one, a logged error fails the test.
class LogCapture {
public:
    LogCapture();
    LogCapture(const LogCapture&) = delete;
    ~LogCapture();

    std::vector<std::string> warnings;
    std::vector<std::string> errors;

private:
    Log::Sink previous;
};
