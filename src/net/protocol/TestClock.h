#pragma once

#include "core/time/DateTime.h"

// The clock of a server with the test controls follows the games that are in lockstep.

/// Events, leagues and missions follow the calendar, so every test and play begins at the same time: on a Saturday,
/// when most of them are open.
inline constexpr DateTime firstMorning = std::chrono::sys_days(std::chrono::year(2026) / 1 / 3) + std::chrono::hours(9);

/// With this header, such a game says what it takes for the server's clock, in Unix milliseconds. The server's is never
/// behind that.
inline constexpr char gameTimeHeader[] = "x-game-time";
