/*
 * Cuts an item text at its colons, without asking the currency table whether the id exists.
 */
#include "profile/rules/ItemText.h"

#include "core/json/TextValues.h"
#include "core/util/Strings.h"

std::string_view ItemText::GetId(std::string_view text) {
    // Without a colon, find gives npos and substr returns the whole text.
    return text.substr(0, text.find(':'));
}

int ItemText::GetAmount(std::string_view text) {
    const std::vector<std::string> parts = Split(text, ':');
    return parts.size() > 1 ? QZUtils::ParseInvariantDefault<int>(parts[1]) : 1;
}
