#include "social/factions/rules/FactionName.h"

#include "core/text/PlayerText.h"
#include "core/util/Strings.h"

bool FactionName::IsPlain(std::string_view name) {
    return std::ranges::all_of(Split(name, ' '), IsLetterOrDigit);
}

bool FactionName::IsFit(std::string_view name) {
    return IsPlain(name) && PlayerText::IsFitName(name, shortest, longest);
}
