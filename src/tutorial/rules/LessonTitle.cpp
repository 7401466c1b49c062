/*
 * Breaks a long title by the number of letters in the words before each word, not counting spaces.
 */
#include "tutorial/rules/LessonTitle.h"

#include "core/text/PlayerText.h"
#include "core/util/Strings.h"

namespace {

constexpr int longestLine = 16;

/// `letters` are those of the words before.
int FindLineOfWord(int letters) {
    return (letters >= 9) + (letters >= 17);
}

}  // namespace

std::string BreakLessonTitle(std::string_view title) {
    if (PlayerText::GetLength(title) <= longestLine) return std::string(title);
    std::string broken;
    int letters = 0;
    int line = 0;
    for (const std::string& word : Split(title, ' ')) {
        const int previous = std::exchange(line, FindLineOfWord(letters));
        // Words of 5, 5 and 8 letters have 0, 5 and 10 before them, so only the third starts a new
        // line.
        if (letters > 0) broken += line == previous ? ' ' : '\n';
        broken += word;
        letters += PlayerText::GetLength(word);
    }
    return broken;
}
