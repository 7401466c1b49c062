/*
 * Splits "Name(value)" into trimmed parts; the last ")" ends the parameter, so "F(a(b))" gives
 * "a(b)".
 */
#include "tutorial/rules/TutorialCall.h"

#include "core/util/Strings.h"

TutorialCall TutorialCall::Parse(std::string_view text) {
    const size_t open = text.find('(');
    const size_t close = text.rfind(')');
    // Without "(", `open` is npos and the name is the whole text.
    TutorialCall call{.name = std::string(Trim(text.substr(0, open))), .parameter = {}};
    if (open != std::string_view::npos && close != std::string_view::npos && close > open)
        call.parameter = Trim(text.substr(open + 1, close - open - 1));
    return call;
}
