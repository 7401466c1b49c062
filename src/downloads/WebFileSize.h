#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/routines/Routine.h"

/// Asks a server how large a file is, without fetching it. `answer` hears none when the server does not say.
Routine GetWebFileSize(std::string url, std::function<void(std::optional<int64_t>)> answer);
