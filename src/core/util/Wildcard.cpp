#include "core/util/Wildcard.h"

bool WildcardMatch(std::string_view text, std::string_view pattern) {
    size_t at = 0;
    size_t next = 0;
    size_t afterStar = std::string_view::npos;
    size_t starEnd = 0;
    while (at < text.size()) {
        if (next < pattern.size() && pattern[next] == '*') {
            afterStar = ++next;
            starEnd = at;
        } else if (next < pattern.size() && (pattern[next] == '?' || pattern[next] == text[at])) {
            ++next;
            ++at;
        } else if (afterStar != std::string_view::npos) {
            next = afterStar;
            at = ++starEnd;
        } else {
            return false;
        }
    }
    return pattern.find_first_not_of('*', next) == std::string_view::npos;
}
