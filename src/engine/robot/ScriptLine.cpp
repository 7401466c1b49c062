/*
 * Splits a script line into words up front, then hands them out in order through a cursor. The
 * constructor keeps a copy of the line and notes where each word begins in it. The Take methods
 * move `next` forward, while HasNumberNext and ExpectEnd only look.
 */
#include "engine/robot/ScriptLine.h"

#include <optional>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"

namespace {

constexpr std::string_view blanks = " \t\r";

/// Takes a quoted text from the front of `rest`.
std::string TakeQuoted(std::string_view& rest) {
    std::string text;
    for (size_t i = 1; i < rest.size(); ++i) {
        if (rest[i] == '"') {
            rest.remove_prefix(i + 1);
            return text;
        }
        // A backslash keeps the next character from closing the quote; an n after it becomes a
        // line break, other characters stand for themselves.
        const bool escaped = rest[i] == '\\' && i + 1 < rest.size();
        if (escaped) ++i;
        text += escaped && rest[i] == 'n' ? '\n' : rest[i];
    }
    Throw("a quote is left open");
}

}  // namespace

ScriptLine::ScriptLine(std::string_view text) : source(text) {
    while (true) {
        text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
        if (text.empty() || text.front() == '#') return;
        // `text` is a suffix of `source` throughout, so the lengths give the offset: with 10
        // characters in all and 4 left, the word starts at 6.
        const size_t start = source.size() - text.size();
        if (text.front() == '"') {
            words.push_back({TakeQuoted(text), start, true});
            continue;
        }
        words.push_back({std::string(text.substr(0, text.find_first_of(blanks))), start});
        text.remove_prefix(words.back().text.size());
    }
}

std::string ScriptLine::TakeWord(std::string_view what) {
    if (IsAtEnd()) Throw("{} is missing", what);
    return words[next++].text;
}

std::string ScriptLine::TakeRest() {
    if (IsAtEnd()) return "";
    // Cut from `source`, not put together from the words, so quotes, backslashes and the blanks
    // between words stay as written.
    return source.substr(words[std::exchange(next, words.size())].start);
}

float ScriptLine::TakeNumber(std::string_view what) {
    const std::string word = TakeWord(what);
    const std::optional<float> number = ParseNumber<float>(word);
    if (!number) Throw("{} must be a number, not \"{}\"", what, word);
    return *number;
}

Vec2 ScriptLine::TakeVec2(std::string_view what) {
    const float x = TakeNumber(what);
    return {x, TakeNumber(what)};
}

bool ScriptLine::TakeIf(std::string_view keyword) {
    if (IsAtEnd() || words[next].quoted || words[next].text != keyword) return false;
    ++next;
    return true;
}

bool ScriptLine::HasNumberNext() const {
    // A quoted number reads as text here, though TakeNumber would accept it.
    return !IsAtEnd() && !words[next].quoted && ParseNumber<float>(words[next].text);
}

void ScriptLine::ExpectEnd() const {
    if (!IsAtEnd()) Throw("\"{}\" is not understood here", words[next].text);
}
