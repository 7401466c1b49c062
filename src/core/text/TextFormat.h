#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Color.h"

// Amounts, durations and colours as text.
namespace EngineUtils {

/// 1,234,567
std::string GroupDigits(int64_t number, char separator = ',');

/// What stands before the decimals: a point in English, a comma in German.
char GetDecimalMark();
/// At most three digits, cut and never rounded up: 999, 1.05K, 12.3K, 2.14B.
std::string FormatTruncateLargeNum(int64_t amount);
/// "×1.25", with at most three digits.
std::string FormatMultiplier(float multiplier);
/// 12,345 or 12,345.00 or 2.50 M; "Nil" or "$0" for nothing.
std::string FormatAmountToStringWithCommas(float amount, bool showDecimal, bool isCurrency);
/// 999999 or 1.00 M or 1.23 B; "Nil" for nothing.
std::string FormatResourceAmountToString(double amount);
/// "cost / owned" with tags for a label. A cost that the player cannot pay is dimmed.
std::string FormatPriceFraction(int cost, int owned);

/// What stands between the units of a duration: a blank, but nothing in Japanese.
const char* GetUnitGap();
/// Every unit that is not 0: "1d 1h 5s". Empty below a second.
std::string FormatSecondsToHMS(int64_t seconds);

/// Binds a word shorter than `minLengthValidWord` to the word before it, and several in a row to each other.
std::string PreventSmallWordLineBreaks(std::string_view text, int minLengthValidWord);

/// "FF8000" or "FF800080"; channels that are left out are full. Throws for anything but pairs of hexadecimal digits.
Color ColorFromHex(std::string_view text);
/// "[255,128,0]" or "[255,128,0,64]"; an empty text is black. Throws for anything else.
Color ColorFromQelString(std::string_view text);
/// "FF7F00"
std::string ToHexString(const Color& color);

}  // namespace EngineUtils

namespace QZUtils {
/// The two largest units: "59s", "1m 1s", "23h 59m", "1d".
std::string DurationToString(int64_t seconds);
}  // namespace QZUtils
