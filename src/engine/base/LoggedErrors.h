#pragma once

#include <functional>
#include <string_view>

#include "engine/base/Hold.h"

/// While held, `watcher` hears every error that is logged, on the thread that logs it and under the log's lock.
/// There is one watcher at a time.
Hold WatchLoggedErrors(std::function<void(std::string_view text)> watcher);
