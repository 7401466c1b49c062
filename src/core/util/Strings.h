#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// `text` without the white space at its ends.
std::string_view Trim(std::string_view text);

/// The pieces between the separators, empty ones too: an empty text gives one empty piece.
std::vector<std::string> Split(std::string_view text, char separator);
/// Like `Split`, with every piece trimmed.
std::vector<std::string> SplitTrimmed(std::string_view text, char separator);

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);

// These three know the letters A to Z only: they are for ids, codes and keywords.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

bool IsASCII(std::string_view text);
/// Whether every character is a letter or a digit, of any script.
bool IsLetterOrDigit(std::string_view text);

/// Takes the first word off `text`, with the delimiters on both sides of it. Empty when there is none.
std::string_view TakeFirstWord(std::string_view& text, std::string_view delimiters);

/// Lets a map with `std::string` keys be searched with any kind of text, without a copy.
struct StringHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

template <class Value>
using StringMap = std::unordered_map<std::string, Value, StringHash, std::equal_to<>>;
