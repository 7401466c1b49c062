#include "core/util/Strings.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>

namespace {

char LowerLetter(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

char UpperLetter(char c) {
    return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}

}  // namespace

std::string_view Trim(std::string_view text) {
    constexpr std::string_view whiteSpace = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(whiteSpace);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(whiteSpace) - first + 1);
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    while (true) {
        const size_t end = text.find(separator);
        pieces.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos) return pieces;
        text.remove_prefix(end + 1);
    }
}

std::vector<std::string> SplitTrimmed(std::string_view text, char separator) {
    std::vector<std::string> pieces = Split(text, separator);
    for (std::string& piece : pieces) piece = std::string(Trim(piece));
    return pieces;
}

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to) {
    if (from.empty()) return text;
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size())) {
        text.replace(at, from.size(), to);
    }
    return text;
}

std::string ToLower(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), LowerLetter);
    return result;
}

std::string ToUpper(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), UpperLetter);
    return result;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, {}, LowerLetter, LowerLetter);
}

bool IsASCII(std::string_view text) {
    return std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; });
}

bool IsLetterOrDigit(std::string_view text) {
    const auto wide = icu::UnicodeString::fromUTF8(text);
    for (int32_t at = 0; at < wide.length(); at = wide.moveIndex32(at, 1)) {
        if (!u_isalnum(wide.char32At(at))) return false;
    }
    return true;
}

std::string_view TakeFirstWord(std::string_view& text, std::string_view delimiters) {
    const auto skipDelimiters = [&] { text.remove_prefix(std::min(text.find_first_not_of(delimiters), text.size())); };
    skipDelimiters();
    const std::string_view word = text.substr(0, text.find_first_of(delimiters));
    text.remove_prefix(word.size());
    skipDelimiters();
    return word;
}
