/*
 * Cuts a list at commas and spaces into views of the caller's text, which must outlive them.
 */
#include "engine/base/EnumNames.h"

std::vector<std::string_view> SplitNameList(std::string_view list) {
    constexpr std::string_view separators = ", ";
    std::vector<std::string_view> names;
    for (size_t start = list.find_first_not_of(separators); start != list.npos;) {
        const size_t end = list.find_first_of(separators, start);
        names.push_back(list.substr(start, end - start));
        // After the last name `end` is `npos`, which ends the loop.
        start = list.find_first_not_of(separators, end);
    }
    return names;
}
