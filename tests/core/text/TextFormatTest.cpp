/*
 * Checks how amounts, durations and colours are turned into text, how colour texts are read, and
 * how short words are kept from standing alone at a line break. Number marks and units come from
 * the language loaded last, which is shared state, so tests that switch it load English again at
 * the end. Expected values sit close to the points where a format changes.
 */
#include "core/text/TextFormat.h"

#include <gmock/gmock.h>

#include "core/text/CurrentTexts.h"
#include "core/text/LocalizationData.h"

using namespace EngineUtils;

namespace {

// clang-format off
TEST(TextFormat, ShortAmountsAreCutNotRounded) {
    // Three digits are kept and the rest is cut, so 1999 is 1.99K and never shows more than there
    // is. Billions are the largest unit, so beyond them the number itself grows, as in 1,234B.
    CurrentTexts::Load(LanguageCode::EN);
    const std::pair<int64_t, const char*> cases[] = {
        {0, "0"}, {999, "999"}, {1'001, "1K"}, {1'050, "1.05K"}, {1'999, "1.99K"}, {10'100, "10.1K"},
        {100'100, "100K"}, {1'500'000, "1.5M"}, {999'999'999, "999M"}, {2'147'483'647, "2.14B"},
        {-999, "-999"}, {-12'345, "-12.3K"}, {1'234'000'000'000, "1,234B"}};
    for (const auto& [amount, text] : cases) EXPECT_EQ(FormatTruncateLargeNum(amount), text);

    // The first amount stays written out, while the second is shortened.
    EXPECT_EQ(FormatPriceFraction(5000, 1500), "<alpha=#C0>5000</color><alpha=#80><size=80%> / 1.5K</size></color>");
    EXPECT_EQ(FormatPriceFraction(5, 5), "5<alpha=#80><size=80%> / 5</size></color>");
}

TEST(TextFormat, DecimalsHaveTheMarkOfTheLanguage) {
    CurrentTexts::Load(LanguageCode::DE);
    EXPECT_EQ(FormatTruncateLargeNum(1'050), "1,05K");
    EXPECT_EQ(FormatTruncateLargeNum(1'500'000), "1,5\u00A0Mio.");
    EXPECT_EQ(FormatMultiplier(1.25f), "×1,25");
    CurrentTexts::Load(LanguageCode::EN);
    EXPECT_EQ(FormatMultiplier(1.25f), "×1.25");
}

TEST(TextFormat, Durations) {
    // The short form looks only at the largest unit and the one right below it: 3605 seconds have
    // no full minutes, so the 5 seconds are dropped. The long form passes over zero units, and
    // gives an empty text for zero or less.
    const struct { int seconds; const char* twoUnits; const char* allUnits; } cases[] = {
        {-5, "-5s", ""}, {0, "0s", ""}, {59, "59s", "59s"}, {61, "1m 1s", "1m 1s"}, {3605, "1h", "1h 5s"},
        {86399, "23h 59m", "23h 59m 59s"}, {86460, "1d", "1d 1m"}, {90061, "1d 1h", "1d 1h 1m 1s"}};
    for (const auto& [seconds, twoUnits, allUnits] : cases) {
        EXPECT_EQ(QZUtils::DurationToString(seconds), twoUnits);
        EXPECT_EQ(FormatSecondsToHMS(seconds), allUnits);
    }
}
// clang-format on

TEST(TextFormat, DurationsHaveTheUnitsOfTheLanguage) {
    // Only the sign for days is replaced, so hours keep the built-in "h".
    LocalizationDataManager::Instance().LoadText(
        R"([{"ID": "EN_Main", "XMLString": "<entries><entry name=\"!!DAY_ABBREV\">T</entry></entries>"}])");
    CurrentTexts::Load(LanguageCode::EN);
    EXPECT_EQ(QZUtils::DurationToString(90061), "1T 1h");
    // The replaced sign must go before the next language is loaded, and must not reach later
    // tests.
    LocalizationDataManager::Instance().Unload();
    CurrentTexts::Load(LanguageCode::JA);
    EXPECT_EQ(QZUtils::DurationToString(90061), "1d1h");
    CurrentTexts::Load(LanguageCode::EN);
}

TEST(TextFormat, LongAmounts) {
    EXPECT_EQ(FormatAmountToStringWithCommas(0, true, true), "$0");
    EXPECT_EQ(FormatAmountToStringWithCommas(-5, true, false), "Nil");
    // The half rounds up, where rounding to the even neighbour would give 12,344.
    EXPECT_EQ(FormatAmountToStringWithCommas(12'344.5f, false, true), "$12,345");
    // Just below a million the amount is still written out; from a million on it gets two decimals
    // and a unit.
    EXPECT_EQ(FormatAmountToStringWithCommas(999'999.5f, true, false), "999,999.50");
    EXPECT_EQ(FormatAmountToStringWithCommas(2'500'000, false, true), "$2.50 M");
    EXPECT_EQ(FormatResourceAmountToString(999'999), "999999");
    EXPECT_EQ(FormatResourceAmountToString(1'000'000), "1.00 M");
    EXPECT_EQ(FormatResourceAmountToString(1'234'567'890), "1.23 B");
}

TEST(TextFormat, ShortWordsAreBound) {
    // Words of fewer than 3 letters are tied to the word before them, and a run of them forms one
    // group. A short word at the start has nothing before it, so "a long one" stays as it is. Tags
    // do not count, and "öl" is two letters despite its three bytes.
    const std::pair<const char*, const char*> cases[] = {{"big long a word", "big <nobr>long a</nobr> word"},
                                                         {"x big of a word", "x big <nobr>of a</nobr> word"},
                                                         {"I am a cat", "<nobr>I am a</nobr> cat"},
                                                         {"a long one", "a long one"},
                                                         {"win <b>öl</b> now", "<nobr>win <b>öl</b></nobr> now"},
                                                         {"", ""}};
    for (const auto& [text, bound] : cases) EXPECT_EQ(PreventSmallWordLineBreaks(text, 3), bound);
}

TEST(TextFormat, Colours) {
    EXPECT_EQ(ColorFromHex("00ff00"), (Color{0, 1, 0, 1}));
    // The fourth pair is the opacity, and anything after it is ignored.
    EXPECT_EQ(ColorFromHex("FF000000x"), (Color{1, 0, 0, 0}));
    EXPECT_EQ(ColorFromHex(""), Color::White());
    EXPECT_EQ(ColorFromQelString("[0, 0,255,0]"), (Color{0, 0, 1, 0}));
    // 0.5 * 255 is 127.5, which is cut to 127, or 7F.
    EXPECT_EQ(ToHexString({1, 0.5f, 0}), "FF7F00");
    for (const char* text : {"F00", "#FF000", "GG"}) EXPECT_ANY_THROW(ColorFromHex(text)) << text;
    for (const char* text : {"[1,2]", "[1,2,x]"}) EXPECT_ANY_THROW(ColorFromQelString(text)) << text;
}

}  // namespace
