/*
 * Turns a written line into a speaker and the words to show, and makes the key under which their
 * translation is found. GetLocalizedText cleans the text, picks the one piece in quotes or angle
 * brackets and looks it up by GetLocIDForText. The key depends on each step of the cleaning and on
 * the hash, so a change to either gives existing texts other keys and their translations are no
 * longer found.
 */
#include "story/narrative/rules/NarrativeUtil.h"

#include <unicode/unistr.h>

#include <charconv>

#include "core/codecs/Md5.h"
#include "core/text/CurrentTexts.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"

namespace {

constexpr size_t readableKeyLength = 32;
constexpr size_t keyDigitCount = 8;

/// Some tools write what they find difficult as the number of its UTF-16 unit, such as "\u0022" for a quote.
std::string DecodeUnits(std::string_view text) {
    auto wide = icu::UnicodeString::fromUTF8(text);
    // After a replacement the search goes on behind the new character, so a backslash that was
    // itself decoded does not begin another number.
    for (int at = 0; (at = wide.indexOf(u'\\', at)) >= 0; ++at) {
        std::string digits;
        wide.tempSubString(at + 2, 4).toUTF8String(digits);
        uint16_t unit = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
        const bool isUnit = digits.size() == 4 && end == digits.data() + 4 && (wide[at + 1] | 0x20) == u'u';
        if (isUnit) wide.replace(at, 6, static_cast<char16_t>(unit));
    }
    std::string decoded;
    return wide.toUTF8String(decoded);
}

/// Each UTF-16 unit beyond ASCII becomes a question mark.
std::string ToQuestionMarks(std::string_view text) {
    std::string ascii;
    for (const char character : text) {
        const auto byte = static_cast<unsigned char>(character);
        if (byte < 0x80) ascii += character;
        // A UTF-8 character that begins with 0xF0 or more takes two UTF-16 units, the other ones
        // beyond ASCII take one. The bytes from 0x80 to 0xBF only continue a character and add
        // nothing.
        if (byte >= 0xC0) ascii += byte >= 0xF0 ? "??" : "?";
    }
    return ascii;
}

bool IsKeyCharacter(char character) {
    return character == ' ' || character == '_' || IsLetterOrDigit({&character, 1});
}

/// The pieces between two such characters, with them.
std::vector<std::string> FindPieces(std::string_view text, char open, char close) {
    std::vector<std::string> pieces;
    size_t start = text.find(open);
    while (start != std::string_view::npos) {
        // The search begins behind the opening character, since for quotes both are the same. In
        // "a" or "b", each in its quotes, it finds these two and not the "or" between them.
        const size_t end = text.find(close, start + 1);
        if (end == std::string_view::npos) break;
        pieces.emplace_back(text.substr(start, end - start + 1));
        start = text.find(open, end + 1);
    }
    return pieces;
}

std::string Translate(std::string_view speaker, const std::string& piece) {
    const std::string* translated = CurrentTexts::Find(NarrativeUtil::GetLocIDForText(speaker, piece));
    return translated ? *translated : piece;
}

}  // namespace

NarrativeUtil::Speech NarrativeUtil::SplitLine(std::string_view line) {
    const size_t colon = line.find(':');
    if (colon == std::string_view::npos) return {"", std::string(line)};
    return {std::string(line.substr(0, colon)), std::string(line.substr(colon + 1))};
}

std::string NarrativeUtil::GetCleanText(std::string_view text, bool removeQuotes) {
    // Decoding comes first, so that quotes and line breaks written as numbers are treated below
    // like typed ones.
    std::string clean = DecodeUnits(text);
    for (const char* curly : {"\u201C", "\u201D"}) clean = ReplaceAll(clean, curly, "\"");
    clean = ReplaceAll(clean, "\u2019", "'");
    std::erase_if(clean, [&](char character) {
        return character == '\n' || character == '\r' || character == '\t' || (removeQuotes && character == '"');
    });
    return std::string(Trim(clean));
}

std::string NarrativeUtil::GetLocalizedText(std::string_view speaker, std::string_view text) {
    std::string shown = GetCleanText(text, false);
    std::vector<std::string> pieces = FindPieces(shown, '"', '"');
    if (pieces.empty()) pieces = FindPieces(shown, '<', '>');
    if (pieces.size() > 1) Log::Error("A story's line has more than one piece of dialogue: {}", shown);
    // The piece replaces the whole line, so what stands outside the quotes, such as a remark on
    // how it is said, is not shown.
    if (pieces.size() == 1) shown = Translate(speaker, pieces.front());
    std::erase_if(shown, [](char character) { return character == '"' || character == '<' || character == '>'; });
    return shown;
}

std::string NarrativeUtil::GetLocIDForText(std::string_view speaker, std::string_view text) {
    // The hash covers all the words, and so tells apart lines whose first 32 characters are the
    // same.
    const std::string words = ToQuestionMarks(GetCleanText(text, true));
    const std::string head = ReplaceAll(words.substr(0, readableKeyLength), " ", "_");
    std::string key = "NAR_";
    for (const char character : fmt::format("{}_{}_{}", speaker, head, Md5Sum(words).substr(0, keyDigitCount))) {
        // Drops punctuation and repeated underscores: "Ann_Hi_there,_friend!_" becomes
        // "Ann_Hi_there_friend_". An empty speaker leaves no gap after "NAR_", but a space in a
        // speaker's name stays in the key.
        if (IsKeyCharacter(character) && (character != '_' || key.back() != '_')) key += character;
    }
    return "!!" + ToUpper(key);
}
