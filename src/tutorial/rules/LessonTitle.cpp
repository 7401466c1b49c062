#include "tutorial/rules/LessonTitle.h"

#include "core/util/Strings.h"

namespace {

constexpr size_t longestLine = 16;

size_t CountLetters(std::string_view text) {
    return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
}

/// `letters` are those of the words before.
int FindLineOfWord(size_t letters) {
    return (letters >= 9) + (letters >= 17);
}

}  // namespace

std::string BreakLessonTitle(std::string_view title) {
    if (CountLetters(title) <= longestLine) return std::string(title);
    std::string broken;
    size_t letters = 0;
    int line = 0;
    for (const std::string& word : Split(title, ' ')) {
        const int previous = std::exchange(line, FindLineOfWord(letters));
        if (letters > 0) broken += line == previous ? ' ' : '\n';
        broken += word;
        letters += CountLetters(word);
    }
    return broken;
}
