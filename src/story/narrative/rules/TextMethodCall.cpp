/*
 * Splits a written call into its name and parameters: "SetChar(SS_oma, 2)" gives "SetChar" with
 * "SS_oma" and "2". GetParam reads them by index, and a number goes through the text version.
 */
#include "story/narrative/rules/TextMethodCall.h"

#include "core/util/Strings.h"
#include "engine/base/ParseNumber.h"

TextMethodCall::TextMethodCall(std::string_view text) {
    const size_t open = text.find('(');
    const size_t close = text.rfind(')');
    Name = open == std::string_view::npos ? text : Trim(text.substr(0, open));
    // The name is already set here, so a text without brackets, or with only the opening one, is a
    // call without parameters.
    if (open == std::string_view::npos || close == std::string_view::npos || close < open) return;
    Params = SplitTrimmed(ReplaceAll(std::string(text.substr(open + 1, close - open - 1)), "\"", ""), ',');
}

template <>
std::string TextMethodCall::GetParam<std::string>(size_t index) const {
    return index < Params.size() ? Params[index] : "";
}

template <>
int TextMethodCall::GetParam<int>(size_t index) const {
    return ParseNumber<int>(GetParam<std::string>(index)).value_or(0);
}
