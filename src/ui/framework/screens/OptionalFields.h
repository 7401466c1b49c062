#pragma once

#include <string_view>

class Component;

/// Knows which links and click actions a class can do without. The test of all templates fails for any other link
/// that a template leaves empty, and for any other `OnClick` action that nothing calls.
class OptionalFields {
public:
    static bool Add(bool (*isOfClass)(const Component&), std::string_view names);
    static bool Contains(const Component& component, std::string_view name);
};

/// Names fields and actions that the templates of a class, and of those derived from it, may leave out:
/// `MAY_BE_LEFT_OUT(GachaDetail, lootTable, OnClickOdds);`
#define MAY_BE_LEFT_OUT(Class, ...)                                              \
    [[maybe_unused]] static const bool Class##MayLeaveOut = OptionalFields::Add( \
        [](const Component& component) { return dynamic_cast<const Class*>(&component) != nullptr; }, #__VA_ARGS__)
