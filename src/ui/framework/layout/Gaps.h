#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/templates/Calls.h"

class FieldType;

/// A link, template or sprite of a component that nothing has filled, or a list or record with such fields in it.
struct Gap {
    /// As an `id` names it: "rows[2].cost".
    std::string path;
    /// Of the field itself; an element has that of its list.
    std::string_view name;
    const FieldType* type;
    /// Its place in its list.
    std::optional<size_t> index;
    std::vector<Gap> inner;
};

/// A template's field that calls an action, and the object that has it.
struct Caller {
    Ref<SceneObject> object;
    ActionCall call;
};

/// What a template has left out of a component's `Describe` list. The automatic layout fills it in, and the test of
/// all templates wants to find nothing.
class Gaps {
public:
    /// An empty list that can have gaps is given three places.
    static std::vector<Gap> FindFields(Component& component);
    /// The actions that nothing at or below the component calls, also not in the templates that it copies.
    static std::vector<Action> FindActions(Component& component);
    /// In the whole subtree.
    static std::vector<Caller> FindCallers(SceneObject& root);
    /// Its name says that it answers a click, and so it needs a place on the screen. Other actions hear messages.
    static bool IsClick(const Action& action);

    static bool Allow(bool (*isOfClass)(const Component&), std::string_view names);
    static bool IsAllowed(const Component& component, std::string_view name);
};

/// Names fields and actions that a class and those derived from it can do without. They get no automatic place, and
/// may stay empty: `MAY_BE_LEFT_OUT(GachaDetail, lootTable, OnClickOdds);`
#define MAY_BE_LEFT_OUT(Class, ...)                                      \
    [[maybe_unused]] static const bool Class##MayLeaveOut = Gaps::Allow( \
        [](const Component& component) { return dynamic_cast<const Class*>(&component) != nullptr; }, #__VA_ARGS__)
