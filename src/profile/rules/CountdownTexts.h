#pragma once

#include <string>

#include "core/time/DateTime.h"

// The texts of the game's timer labels, from a number of seconds, in the current language.
namespace CountdownTexts {

/// The two largest units: "1d 01h", "2h 5m", "1m 01s", "59s".
std::string BuildSeasonDaysString(int seconds);
/// The same inside a sentence.
std::string BuildTimerString(int seconds);
/// At 0 it invites the player to collect.
std::string BuildTimerStringForDailyGacha(int seconds);
/// "25:01:05"
std::string BuildTimerString2(int seconds);
/// "1:05" for minutes and seconds or for hours and minutes, and "2d:03".
std::string BuildTimerStringForHealthPack(int seconds);
/// "2h 05m", and at most "99h 59m+".
std::string BuildBoostTimeLeftString(int seconds);
/// The largest unit: "2h", "5m", "07s", and at most "99h+".
std::string BuildBoostNarrowTimeLeftString(int seconds);
/// How long ago that was by the server's clock: "just now", "5 min ago", "yesterday".
std::string BuildTimeAgoString(DateTime time);

}  // namespace CountdownTexts
