#include "core/text/ProfanityFilterData.h"

#include <unicode/normalizer2.h>
#include <unicode/regex.h>
#include <unicode/uchar.h>

#include "engine/base/Log.h"

TABLE(ProfanityFilterDataManager);

namespace {

void CheckStatus(UErrorCode status) {
    if (U_FAILURE(status)) Throw("Cannot search for a bad word: {}", u_errorName(status));
}

bool IsAccent(char16_t character) {
    return character >= u'\u0300' && character <= u'\u036F';
}

const icu::Normalizer2& GetFolder() {
    UErrorCode status = U_ZERO_ERROR;
    const icu::Normalizer2* folder = icu::Normalizer2::getNFKCCasefoldInstance(status);
    CheckStatus(status);
    return *folder;
}

/// Makes one letter of its small, large and wide forms, sets its accents behind it, and makes nothing of an invisible
/// character.
icu::UnicodeString FoldLetter(const icu::UnicodeString& letter) {
    UErrorCode status = U_ZERO_ERROR;
    const icu::UnicodeString plain = GetFolder().normalize(letter, status);
    const icu::UnicodeString parts = icu::Normalizer2::getNFDInstance(status)->normalize(plain, status);
    CheckStatus(status);
    // Whatever else a character can be taken apart into, such as a Korean syllable, is not spelt otherwise.
    const std::u16string_view units(parts.getBuffer(), parts.length());
    return std::ranges::any_of(units, IsAccent) ? parts : plain;
}

}  // namespace

/// A text in which disguised words read plainly, and which knows where each of its characters comes from.
class FoldedText {
public:
    icu::UnicodeString folded;

    explicit FoldedText(std::string_view text) : original(icu::UnicodeString::fromUTF8(text)) {
        for (int32_t at = 0; at < original.length();) {
            const int32_t end = FindLetterEnd(at);
            folded += FoldLetter(original.tempSubStringBetween(at, end));
            origins.resize(folded.length(), at);
            at = end;
        }
        origins.push_back(original.length());
        isMasked.resize(original.length());
    }

    /// Takes a part of `folded`.
    void Mask(int32_t start, int32_t end) {
        std::fill(isMasked.begin() + origins[start], isMasked.begin() + origins[end], true);
    }

    std::string GetMasked() const {
        icu::UnicodeString text;
        for (int32_t at = 0; at < original.length(); at = original.moveIndex32(at, 1)) {
            text += isMasked[at] ? '*' : original.char32At(at);
        }
        std::string result;
        return text.toUTF8String(result);
    }

private:
    /// A letter may be written as several characters, such as a Japanese one with its mark behind it.
    int32_t FindLetterEnd(int32_t at) const {
        do at = original.moveIndex32(at, 1);
        while (at < original.length() && !GetFolder().hasBoundaryBefore(original.char32At(at)));
        return at;
    }

    icu::UnicodeString original;
    std::vector<bool> isMasked;
    /// For each code unit of `folded`, and for its end, the place in `original`.
    std::vector<int32_t> origins;
};

namespace {

icu::UnicodeString BuildPattern(const icu::UnicodeString& word) {
    icu::UnicodeString pattern;
    bool hasWordCharacter = false;
    for (int32_t at = 0; at < word.length(); at = word.moveIndex32(at, 1)) {
        const UChar32 character = word.char32At(at);
        hasWordCharacter |= u_isalnum(character) || character == '_';
        // A letter is also found with accents that the word does not have, but not without those that it has.
        pattern += character == ' ' ? "\\s*" : fmt::format("\\x{{{:x}}}[\\u0300-\\u036F]*", character).c_str();
    }
    // The letters before it are tried from a word's start only; from every letter, a long word would take seconds.
    return hasWordCharacter ? "(?:(?<!\\w)\\w+)?" + pattern + "\\w*" : pattern;
}

/// The matcher keeps a reference to `text`.
std::unique_ptr<icu::RegexMatcher> Match(const icu::RegexPattern& pattern, const icu::UnicodeString& text) {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::RegexMatcher> matcher(pattern.matcher(text, status));
    CheckStatus(status);
    return matcher;
}

}  // namespace

void ProfanityFilterData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "Index", "");
    badWord = QZUtils::LoadString(row, "BadWord", "");
    const icu::UnicodeString folded = FoldedText(badWord).folded;
    if (icu::UnicodeString(folded).trim().isEmpty())
        Throw("key \"BadWord\": blank, which would be found in every text");

    UErrorCode status = U_ZERO_ERROR;
    pattern.reset(icu::RegexPattern::compile(BuildPattern(folded), 0, status));
    if (U_FAILURE(status)) Throw("key \"BadWord\": {}", u_errorName(status));
}

bool ProfanityFilterData::IsFoundIn(const FoldedText& text) const {
    return Match(*pattern, text.folded)->find();
}

void ProfanityFilterData::Mask(FoldedText& text) const {
    const std::unique_ptr<icu::RegexMatcher> matcher = Match(*pattern, text.folded);
    UErrorCode status = U_ZERO_ERROR;
    while (matcher->find()) text.Mask(matcher->start(status), matcher->end(status));
}

std::string ProfanityFilterDataManager::GetProfanityWord(std::string_view text) const {
    const FoldedText folded(text);
    const ProfanityFilterData* row = Find([&](const auto& candidate) { return candidate.IsFoundIn(folded); });
    return row ? row->badWord : std::string();
}

std::string ProfanityFilterDataManager::ReplaceProfanity(std::string_view text) const {
    FoldedText folded(text);
    for (const ProfanityFilterData* row : GetDatabase()) row->Mask(folded);
    return folded.GetMasked();
}
