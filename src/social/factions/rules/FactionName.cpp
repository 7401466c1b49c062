#include "social/factions/rules/FactionName.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include "core/text/PlayerText.h"

bool FactionName::IsPlain(std::string_view name) {
    const icu::UnicodeString characters = icu::UnicodeString::fromUTF8(name);
    for (int32_t at = 0; at < characters.length(); at = characters.moveIndex32(at, 1)) {
        const UChar32 character = characters.char32At(at);
        const bool isMark = (U_MASK(u_charType(character)) & U_GC_M_MASK) != 0;
        if (!u_isalpha(character) && !u_isdigit(character) && !u_isspace(character) && !isMark) return false;
    }
    return true;
}

bool FactionName::IsFit(std::string_view name) {
    return IsPlain(name) && PlayerText::IsFitName(name, shortest, longest);
}
