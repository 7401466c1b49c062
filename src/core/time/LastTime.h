#pragma once

#include <cstdlib>

#include "core/time/ServerClock.h"

namespace QZUtils {

/// How long ago something last happened, from its stored time in Unix seconds. Use it for every wait that is counted
/// from such a time: one that was stored while a clock was ahead lies in the future, and would lock its reward until
/// then. Seen this way, it locks it for no more than twice the wait.
inline int64_t GetSecondsSince(int64_t storedTime) {
    return std::abs(EpochTime() - storedTime);
}

}  // namespace QZUtils
