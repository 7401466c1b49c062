/*
 * Checks the rules for texts that players write. Messages are repaired: spaces are merged,
 * invisible characters and emoji removed, bad words masked and the length cut. Names are only
 * accepted or refused, and a separate comparison decides whether two of them count as the same.
 * The fixture loads one bad word into the shared filter first, since both paths consult it.
 */
#include <gmock/gmock.h>

#include "core/text/PlayerText.h"
#include "core/text/ProfanityFilterData.h"
#include "support/TextTables.h"

namespace {

class PlayerTextTest : public testing::Test {
protected:
    PlayerTextTest() { ProfanityFilterDataManager::Instance().LoadText(R"([{"BadWord": "darn"}])"); }

    TextTables tables;
};

TEST_F(PlayerTextTest, MessagesBecomeOneCleanLineOfTheirLength) {
    const struct {
        const char* text;
        const char* fit;
    } cases[] = {{"  Good\n\tfight,   you!\u3000", "Good fight, you!"},
                 {"\u202Eevil\u202C \u200Ftext\x07\u00AD", "evil text"},
                 {"\U0001F600 \uFEFF\u3164", ""},
                 {"Ｄáｒｎ you", "**** you"},
                 {"ein schöner Abend im Ring", "ein schöner Abend im"}};
    // The limit counts characters, not bytes: the last result has 20 characters but 21 bytes. The
    // cut falls between words, so no part of "Ring" remains.
    for (const auto& [text, fit] : cases) EXPECT_EQ(PlayerText::MakeFit(text, 20), fit) << text;
}

TEST_F(PlayerTextTest, NamesAreTakenAsTheyAreOrNotAtAll) {
    const struct {
        const char* name;
        bool isFit;
    } cases[] = {
        {"Ann", true},        {"Zoé Ü", true},   {"チビ子", true},   {"An", false},     {"Ann ", false},
        {"Ann\u200B", false}, {"Bo  Bo", false}, {"Darnell", false}, {"Ann-Ma", true},  {"Ann-Marie", false},
        {"Go!!", true},       {"<b>Bo", false},  {"!!OK", false},    {"B !!OK", false}, {"\u3164\u3164\u3164", false}};
    // Lengths from 3 to 6 pass, again in characters. A trailing space or hidden character refuses
    // the name, where a message would just lose it.
    for (const auto& [name, isFit] : cases) EXPECT_EQ(PlayerText::IsFitName(name, 3, 6), isFit) << name;
}

TEST_F(PlayerTextTest, NamesThatReadAlikeAreTheSame) {
    // Case, width and ß against SS make no difference. Accents do, and so does the choice between
    // katakana and hiragana.
    const struct {
        const char* first;
        const char* second;
        bool areSame;
    } cases[] = {{"Ann", "ａＮＮ", true},
                 {"ZOÉ GROSS", "Zoé Groß", true},
                 {"チビ", "ﾁﾋﾞ", true},
                 {"チビ", "ちび", false},
                 {"Zoé", "Zoe", false}};
    for (const auto& [first, second, areSame] : cases)
        EXPECT_EQ(PlayerText::AreSameName(first, second), areSame) << first;
}

}  // namespace
