#include "core/text/ProfanityFilterData.h"

#include <unicode/regex.h>
#include <unicode/uchar.h>

#include "engine/base/Log.h"

TABLE(ProfanityFilterDataManager);

namespace {

icu::UnicodeString BuildPattern(const icu::UnicodeString& word) {
    icu::UnicodeString pattern;
    bool hasWordCharacter = false;
    for (int32_t at = 0; at < word.length(); at = word.moveIndex32(at, 1)) {
        const UChar32 character = word.char32At(at);
        hasWordCharacter |= u_isalnum(character) || character == '_';
        pattern += character == ' ' ? "\\s*" : fmt::format("\\x{{{:x}}}", character).c_str();
    }
    // The letters before it are tried from a word's start only; from every letter, a long word would take seconds.
    return hasWordCharacter ? "(?:(?<!\\w)\\w+)?" + pattern + "\\w*" : pattern;
}

/// The matcher keeps a reference to `text`.
std::unique_ptr<icu::RegexMatcher> Match(const icu::RegexPattern& pattern, const icu::UnicodeString& text) {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::RegexMatcher> matcher(pattern.matcher(text, status));
    if (U_FAILURE(status)) Throw("Cannot search for a bad word: {}", u_errorName(status));
    return matcher;
}

}  // namespace

void ProfanityFilterData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "Index", "");
    badWord = QZUtils::LoadString(row, "BadWord", "");
    if (Trim(badWord).empty()) Throw("key \"BadWord\": blank, which would be found in every text");

    UErrorCode status = U_ZERO_ERROR;
    const icu::UnicodeString source = BuildPattern(icu::UnicodeString::fromUTF8(badWord));
    pattern.reset(icu::RegexPattern::compile(source, UREGEX_CASE_INSENSITIVE, status));
    if (U_FAILURE(status)) Throw("key \"BadWord\": {}", u_errorName(status));
}

bool ProfanityFilterData::IsFoundIn(std::string_view text) const {
    const auto wide = icu::UnicodeString::fromUTF8(text);
    return Match(*pattern, wide)->find();
}

std::string ProfanityFilterData::Mask(std::string_view text) const {
    const auto wide = icu::UnicodeString::fromUTF8(text);
    const std::unique_ptr<icu::RegexMatcher> matcher = Match(*pattern, wide);
    UErrorCode status = U_ZERO_ERROR;
    icu::UnicodeString masked;
    while (matcher->find()) {
        const std::string asterisks(matcher->group(status).countChar32(), '*');
        matcher->appendReplacement(masked, asterisks.c_str(), status);
    }
    std::string result;
    return matcher->appendTail(masked).toUTF8String(result);
}

std::string ProfanityFilterDataManager::GetProfanityWord(std::string_view text) const {
    const ProfanityFilterData* row = Find([text](const auto& candidate) { return candidate.IsFoundIn(text); });
    return row ? row->badWord : std::string();
}

std::string ProfanityFilterDataManager::ReplaceProfanity(std::string text) const {
    for (const ProfanityFilterData* row : GetDatabase()) text = row->Mask(text);
    return text;
}
