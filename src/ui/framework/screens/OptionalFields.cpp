/*
 * Collects pairs of a class check and field names, and finds a field optional when one pair
 * matches both.
 */
#include "ui/framework/screens/OptionalFields.h"

#include <algorithm>
#include <vector>

#include "engine/base/EnumNames.h"

namespace {

struct OptionalField {
    bool (*isOfClass)(const Component&);
    std::vector<std::string_view> names;
};

std::vector<OptionalField>& GetEntries() {
    // Built at the first call, so that static initialisers in other source files can add entries
    // in whatever order they run.
    static std::vector<OptionalField> entries;
    return entries;
}

}  // namespace

bool OptionalFields::Add(bool (*isOfClass)(const Component&), std::string_view names) {
    GetEntries().push_back({isOfClass, SplitNameList(names)});
    return true;
}

bool OptionalFields::Contains(const Component& component, std::string_view name) {
    return std::ranges::any_of(GetEntries(), [&](const OptionalField& entry) {
        return std::ranges::count(entry.names, name) > 0 && entry.isOfClass(component);
    });
}
