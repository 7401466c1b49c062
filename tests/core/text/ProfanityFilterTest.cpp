/*
 * Loads word lists into a filter local to each test and checks which entry is found and what is
 * masked. Lookup returns the word as the list spells it, while masking covers the whole word
 * around the match with one star for each character. Further cases cover blank entries and the
 * time taken by a very long word.
 */
#include <gmock/gmock.h>

#include "core/text/ProfanityFilterData.h"
#include "support/LogCapture.h"

namespace {

TEST(ProfanityFilter, FindsAndMasksWholeWords) {
    ProfanityFilterDataManager filter;
    filter.LoadText(R"([{"Index": "1", "BadWord": "darn"}, {"Index": "2", "BadWord": "bad word"},
                        {"Index": "3", "BadWord": "a$$"}, {"Index": "4", "BadWord": "блин"}, {"BadWord": ":("},
                        {"BadWord": "cañas"}, {"BadWord": "바보"}, {"BadWord": "バカ"}])");
    // An entry made of signs masks only itself, as in "sad**day". Hidden characters inside a word
    // do not prevent a match, but they get a star too, so "darn" with one becomes five. Accents in
    // the text are ignored where the entry has none, yet "canas" does not match "cañas".
    const struct {
        const char* text;
        const char* word;
        const char* masked;
    } cases[] = {{" Darn darn DARN", "darn", " **** **** ****"},
                 {"oh, darnation!", "darn", "oh, *********!"},
                 {"goshdarnit", "darn", "**********"},
                 {"da rn", "", "da rn"},
                 {"a BAD  word, badword", "bad word", "a *********, *******"},
                 {"you a$$", "a$$", "you ***"},
                 {"БЛИНЫ да", "блин", "***** да"},
                 {"sad:(day", ":(", "sad**day"},
                 {"ｄａｒｎ it, Därñ", "darn", "**** it, ****"},
                 {"d\u200Barn da\u0301rn!", "darn", "***** *****!"},
                 {"canas, CAN\u0303AS", "cañas", "canas, ******"},
                 {"바본 바보야", "바보", "바본 ***"},
                 {"ハカ ﾊﾞｶ", "バカ", "ハカ ***"}};
    for (const auto& [text, word, masked] : cases) {
        EXPECT_EQ(filter.GetProfanityWord(text), word) << text;
        EXPECT_EQ(filter.ReplaceProfanity(text), masked);
    }
}

TEST(ProfanityFilter, BlankWordDoesNotRefuseEveryName) {
    const LogCapture log;
    ProfanityFilterDataManager filter;
    // A blank entry would match nearly anything, so both rows are refused and reported.
    filter.LoadText(R"([{"Index": "1", "BadWord": " "}, {"Index": "2"}])");
    EXPECT_FALSE(filter.ContainsProfanity("Ann"));
    EXPECT_EQ(log.errors.size(), 2u);
}

TEST(ProfanityFilter, OneVeryLongWordDoesNotStallTheSearch) {
    ProfanityFilterDataManager filter;
    filter.LoadText(R"([{"BadWord": "darn"}])");
    // Every letter could begin "darn", so a search that rescans the word from each start would
    // take quadratic time. The limit is one second of processor time.
    const std::string word(30'000, 'd');
    const std::clock_t start = std::clock();
    EXPECT_EQ(filter.ReplaceProfanity(word + " darn"), word + " ****");
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC);
}

}  // namespace
