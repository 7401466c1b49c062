/*
 * Brings what players write into one composed, single-line form with ICU. MakeClean does the
 * groundwork: Clean returns its result, MakeFit shortens it, and IsFitName refuses a name that
 * differs from it. The profanity table is asked last, after the cheaper checks or after the cut.
 */
#include "core/text/PlayerText.h"

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>

#include "core/text/ProfanityFilterData.h"

namespace {

bool IsAllowed(char32_t character) {
    // The C group covers control, format, surrogate, private and unassigned characters; the other
    // two are the line and paragraph separators.
    const bool isShown = (U_GET_GC_MASK(character) & (U_GC_C_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK)) == 0;
    // Some invisible characters count as letters or accents, such as the Hangul filler U+3164, so
    // the category alone would let them pass.
    return isShown && U_IS_BMP(character) && !u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

/// Letters and their accents become one character where there is one.
icu::UnicodeString Compose(std::string_view text) {
    UErrorCode status = U_ZERO_ERROR;
    return icu::Normalizer2::getNFCInstance(status)->normalize(icu::UnicodeString::fromUTF8(text), status);
}

icu::UnicodeString MakeClean(std::string_view text) {
    const icu::UnicodeString composed = Compose(text);
    icu::UnicodeString clean;
    bool afterBlank = false;
    for (int32_t at = 0; at < composed.length(); at = composed.moveIndex32(at, 1)) {
        const UChar32 character = composed.char32At(at);
        // This must come before IsAllowed: a line break is a control character and would vanish
        // instead of parting two words.
        if (u_isUWhiteSpace(character)) {
            afterBlank = true;
        } else if (IsAllowed(character)) {
            // A blank is written only when a kept character follows, so " a \n b " becomes "a b".
            if (afterBlank && !clean.isEmpty()) clean += ' ';
            afterBlank = false;
            clean += character;
        }
    }
    return clean;
}

/// Whether a label would find tags or a text key in the name. "Go!!" holds no key, because nothing follows the mark.
bool HasMarkup(std::string_view name) {
    const size_t mark = name.find("!!");
    // Without a mark, the second search starts at npos and finds nothing. In "!!KEY" it stops at
    // the "K".
    return name.find_first_of("<>") != name.npos || name.find_first_not_of('!', mark) != name.npos;
}

icu::UnicodeString Fold(std::string_view name) {
    UErrorCode status = U_ZERO_ERROR;
    // This folding also drops invisible characters, so a name with one inside equals the name
    // without it.
    return icu::Normalizer2::getNFKCCasefoldInstance(status)->normalize(icu::UnicodeString::fromUTF8(name), status);
}

std::string ToText(const icu::UnicodeString& text) {
    std::string result;
    return text.toUTF8String(result);
}

}  // namespace

char32_t PlayerText::KeepAllowed(std::string_view, size_t, char32_t typed) {
    return IsAllowed(typed) ? typed : 0;
}

std::string PlayerText::Clean(std::string_view text) {
    return ToText(MakeClean(text));
}

int PlayerText::GetLength(std::string_view text) {
    return Compose(text).countChar32();
}

bool PlayerText::IsFitName(std::string_view name, int shortest, int longest) {
    const int length = GetLength(name);
    // A letter with a separate accent fails the comparison, because Clean returns the composed
    // form.
    return length >= shortest && length <= longest && Clean(name) == name && !HasMarkup(name) &&
           !ProfanityFilterDataManager::Instance().ContainsProfanity(name);
}

bool PlayerText::AreSameName(std::string_view first, std::string_view second) {
    return Fold(first) == Fold(second);
}

std::string PlayerText::MakeFit(std::string_view text, int longest) {
    icu::UnicodeString fit = MakeClean(text);
    // The index stops at the end of a shorter text. A cut can leave a blank at the end, which the
    // trim below removes.
    fit.truncate(fit.moveIndex32(0, longest));
    return ProfanityFilterDataManager::Instance().ReplaceProfanity(ToText(fit.trim()));
}
