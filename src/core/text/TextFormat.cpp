/*
 * Writes amounts, durations and colours as text for labels, and reads colours from text. Durations
 * pass through WriteDuration with all or two of the time units; large amounts are divided by a
 * step and given a suffix. Abbreviated numbers, multipliers and durations follow the current
 * language, while the formats with "Nil" or "$0" keep commas, points and fixed letters.
 */
#include "core/text/TextFormat.h"

#include <cmath>

#include "core/json/TextValues.h"
#include "core/text/CurrentTexts.h"
#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"

namespace {

constexpr int64_t thousand = 1'000;
constexpr int64_t million = 1'000'000;
constexpr int64_t billion = 1'000'000'000;

struct TimeUnit {
    int64_t seconds;
    std::string_view nameKey;
    /// It is written while no language is loaded.
    std::string_view letter;

    std::string Write(int64_t count) const { return fmt::format("{}{}", count, QelLocalization::Get(nameKey, letter)); }
};
// The order from large to small must stay: WriteDuration hands each remainder on to the next unit,
// and DurationToString picks neighbours by index.
constexpr std::array<TimeUnit, 4> timeUnits = {
    {{86400, "!!DAY_ABBREV", "d"}, {3600, "!!HR_ABBREV", "h"}, {60, "!!MIN_ABBREV", "m"}, {1, "!!SEC_ABBREV", "s"}}};

/// Leaves out the units whose count is 0.
std::string WriteDuration(int64_t seconds, std::span<const TimeUnit> units) {
    std::string text;
    for (const TimeUnit& unit : units) {
        // 3605 seconds leave 5 after the hour, so the minutes are skipped: "1h 5s". A negative
        // duration skips every unit and gives an empty text.
        if (seconds < unit.seconds) continue;
        text += (text.empty() ? "" : EngineUtils::GetUnitGap()) + unit.Write(seconds / unit.seconds);
        seconds %= unit.seconds;
    }
    return text;
}

std::string GroupWithTwoDecimals(double amount) {
    // Rounding before the split lets the carry reach the whole part: 1.999 becomes 200 hundredths
    // and then "2.00".
    const int64_t hundredths = std::llround(amount * 100);
    return fmt::format("{}.{:02}", EngineUtils::GroupDigits(hundredths / 100), hundredths % 100);
}

/// The characters that a reader sees: all but complete tags and escaped pairs.
int CountVisible(std::string_view word) {
    int visible = 0;
    std::optional<int> visibleBeforeTag;
    bool isEscaped = false;
    for (const char byte : word) {
        const bool continuesCharacter = (byte & 0xC0) == 0x80;
        // Continuation bytes of UTF-8 are passed over first, so an accented letter counts once.
        // The character after a backslash uses up the flag and is not counted.
        if (continuesCharacter || std::exchange(isEscaped, false)) continue;
        isEscaped = byte == '\\';
        if (isEscaped) continue;
        if (byte == '<') visibleBeforeTag = visible;
        ++visible;
        // A complete tag takes the count back to where it began. In "a<b>c" the count is 1 before
        // the tag, reaches 4 at its end, returns to 1 and ends at 2. A "<" that is never closed
        // stays counted.
        if (byte == '>' && visibleBeforeTag) visible = *std::exchange(visibleBeforeTag, std::nullopt);
    }
    return visible;
}

}  // namespace

namespace EngineUtils {

std::string GroupDigits(int64_t number, char separator) {
    std::string text = std::to_string(number);
    const int firstDigit = number < 0 ? 1 : 0;
    // Working from the right keeps the remaining positions valid. Stopping at the first digit
    // keeps a separator from following the sign: -123456 becomes "-123,456".
    for (int at = static_cast<int>(text.size()) - 3; at > firstDigit; at -= 3) text.insert(at, 1, separator);
    return text;
}

char GetDecimalMark() {
    // A sample number shows how the language groups, so this stays in step with the separators.
    // French groups with a blank and therefore gets a comma.
    const bool groupsWithCommas = QelLocalization::GetFormattedNumber(1000) == "1,000";
    return groupsWithCommas ? '.' : ',';
}

std::string FormatTruncateLargeNum(int64_t amount) {
    constexpr std::pair<int64_t, std::string_view> steps[] = {
        {billion, "!!NUM_ABBREV_BILLION"}, {million, "!!NUM_ABBREV_MILLION"}, {thousand, "!!NUM_ABBREV_THOUSAND"}};
    for (const auto& [step, suffixKey] : steps) {
        // Division cuts towards zero, so an amount smaller than the step gives 0 for either sign,
        // and the next step is tried.
        const int64_t whole = amount / step;
        if (whole == 0) continue;

        const size_t decimalCount = std::abs(whole) < 10 ? 2 : std::abs(whole) < 100 ? 1 : 0;
        // The remainder is brought to thousandths and padded to three digits before the cut: 1050
        // leaves 50, then "050", then "05", which makes 1.05. Without the padding it would read
        // 1.5.
        std::string decimals =
            fmt::format("{:03}", std::abs(amount % step) / (step / thousand)).substr(0, decimalCount);
        while (decimals.ends_with('0')) decimals.pop_back();
        if (!decimals.empty()) decimals.insert(0, 1, GetDecimalMark());
        return QelLocalization::GetFormattedNumber(whole) + decimals + QelLocalization::Get(suffixKey);
    }
    return std::to_string(amount);
}

std::string FormatMultiplier(float multiplier) {
    std::string text = fmt::format("×{:.3g}", multiplier);
    std::ranges::replace(text, '.', GetDecimalMark());
    return text;
}

std::string FormatAmountToStringWithCommas(float amount, bool showDecimal, bool isCurrency) {
    // The negated comparison also catches NaN, which "amount <= 0" would let through.
    if (!(amount > 0)) return isCurrency ? "$0" : "Nil";
    const std::string prefix = isCurrency ? "$" : "";
    if (amount >= million) return prefix + GroupWithTwoDecimals(static_cast<double>(amount) / million) + " M";
    return prefix + (showDecimal ? GroupWithTwoDecimals(amount) : GroupDigits(std::llround(amount)));
}

std::string FormatResourceAmountToString(double amount) {
    if (!(amount > 0)) return "Nil";
    // Fifteen digits hide the noise of binary fractions: 0.1 + 0.2 is written as 0.3.
    if (amount < million) return fmt::format("{:.15g}", amount);
    if (amount < billion) return GroupWithTwoDecimals(amount / million) + " M";
    return GroupWithTwoDecimals(amount / billion) + " B";
}

std::string FormatPriceFraction(int cost, int owned) {
    const std::string costText = owned < cost ? fmt::format("<alpha=#C0>{}</color>", cost) : std::to_string(cost);
    return fmt::format("{}<alpha=#80><size=80%> / {}</size></color>", costText, FormatTruncateLargeNum(owned));
}

const char* GetUnitGap() {
    return CurrentTexts::GetLanguage() == LanguageCode::JA ? "" : " ";
}

std::string FormatSecondsToHMS(int64_t seconds) {
    return WriteDuration(seconds, timeUnits);
}

std::string PreventSmallWordLineBreaks(std::string_view text, int minLengthValidWord) {
    std::vector<std::string> words = Split(text, ' ');
    size_t shortWordsInRun = 0;
    // Going backwards, the last word of a short run is met first and gets the closing tag. The
    // opening tag is set when a long word ends the run.
    for (size_t i = words.size() - 1; i > 0; --i) {
        const int length = CountVisible(words[i]);
        // Empty pieces between doubled blanks, and words made of tags alone, neither lengthen a
        // run nor end it.
        if (length == 0) continue;
        if (length < minLengthValidWord) {
            if (shortWordsInRun++ == 0) words[i] += "</nobr>";
        } else if (shortWordsInRun > 0) {
            // With a minimum of 3, "the dog ran to" binds "ran to", but "the dog ran to me" binds
            // only "to me".
            words[shortWordsInRun == 1 ? i : i + 1].insert(0, "<nobr>");
            shortWordsInRun = 0;
        }
    }

    // The loop never reaches the first word, so a run that is still open begins there, whatever
    // that word's length.
    std::string result = (shortWordsInRun > 0 ? "<nobr>" : "") + words[0];
    for (size_t i = 1; i < words.size(); ++i) result += ' ' + words[i];
    return result;
}

Color ColorFromHex(std::string_view text) {
    constexpr size_t digitCount = 8;
    std::string digits(text.substr(0, digitCount));
    // This is taken before the padding, which would hide an odd count: "FF8" is refused, while
    // "FF80" becomes "FF80FFFF".
    const bool hasWholePairs = digits.size() % 2 == 0;
    digits.resize(digitCount, 'F');
    const std::optional<Color> color = Color::FromHex('#' + digits);
    if (!color || !hasWholePairs) throw FieldError(FieldError::Kind::BadText, {}, text);
    return *color;
}

Color ColorFromQelString(std::string_view text) {
    if (text.empty()) return Color::Black();
    const std::vector<std::string> items = Split(ReplaceAll(ReplaceAll(std::string(text), "[", ""), "]", ""), ',');
    if (items.size() < 3) throw FieldError(FieldError::Kind::BadText, {}, text);

    // Channels are written from 0 to 255 and kept from 0 to 1.
    const auto channel = [&](size_t i) { return QZUtils::ParseInvariant<float>(items[i]) / 255; };
    return {channel(0), channel(1), channel(2), items.size() > 3 ? channel(3) : 1};
}

std::string ToHexString(const Color& color) {
    // The clamp keeps each channel to two digits. The fraction is cut, so 0.5 gives 127, which is
    // "7F". Alpha is not written.
    const auto byte = [](float channel) { return static_cast<int>(std::clamp(channel, 0.0f, 1.0f) * 255); };
    return fmt::format("{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b));
}

}  // namespace EngineUtils

std::string QZUtils::DurationToString(int64_t seconds) {
    // The last unit has no smaller neighbour and is handled below, where 0 gives "0s". For 3605
    // seconds the pair is hours and minutes, so the result is "1h" and the 5 seconds are dropped.
    for (size_t i = 0; i + 1 < timeUnits.size(); ++i) {
        if (seconds >= timeUnits[i].seconds) return WriteDuration(seconds, std::span(timeUnits).subspan(i, 2));
    }
    return timeUnits.back().Write(seconds);
}
