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

/// How long something still lasts, from its stored end in Unix seconds. It is over, too, if the end lies further off
/// than its whole `length`: that was stored while a clock was ahead, and by more than the usual corrections.
inline int64_t GetSecondsLeft(int64_t storedEnd, int64_t length) {
    constexpr int64_t usualCorrection = 60;
    const int64_t left = storedEnd - EpochTime();
    return 0 < left && left <= length + usualCorrection ? left : 0;
}

}  // namespace QZUtils
