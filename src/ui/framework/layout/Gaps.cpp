/*
 * Walks the described fields of a component by their types and finds what is missing: links,
 * templates and sprites without a value, and actions that nothing calls. `Collect` returns a tree,
 * in which the lists and records around an empty field are kept. `Visit` goes flat over the single
 * fields and serves the search for callers. Names registered through `Allow` are left out of both
 * results.
 */
#include "ui/framework/layout/Gaps.h"

#include <algorithm>

#include "engine/canvas/Sprite.h"
#include "engine/templates/Fields.h"
#include "ui/framework/layout/Stem.h"

namespace {

using Kind = FieldType::Kind;

constexpr size_t usualListLength = 3;

struct Allowance {
    bool (*isOfClass)(const Component&);
    std::vector<std::string_view> names;
};

std::vector<Allowance>& GetAllowances() {
    // The list is local to the function because `MAY_BE_LEFT_OUT` adds to it while the statics of
    // other files are being initialised, when one at namespace level might not exist yet.
    static std::vector<Allowance> allowances;
    return allowances;
}

bool CanHaveGaps(const FieldType* type) {
    if (type->kind == Kind::List) return CanHaveGaps(type->GetElementType());
    if (type->kind == Kind::Value) return type->target == typeid(SpritePtr);
    if (type->kind != Kind::Record) return true;
    // A record without links holds settings, whose sprites may well be empty.
    return std::ranges::any_of(type->GetRecordFields()->GetAll(), [type](const Fields::Field& field) {
        const FieldType* element = field.type->kind == Kind::List ? field.type->GetElementType() : field.type;
        // Comparing with `type` stops the recursion for a record that holds itself, directly or in
        // a list. Sprites are of kind `Value` and so do not make a record count.
        return element != type && element->kind != Kind::Value && CanHaveGaps(element);
    });
}

Ref<Object> GetTarget(FieldPlace place) {
    return std::get<Ref<Object>>(place.type->GetValue(place.address));
}

bool IsEmpty(FieldPlace place) {
    // The cast holds only because `CanHaveGaps` lets no other `Value` than a sprite through, so
    // `Collect` has to ask that first.
    return place.type->kind == Kind::Value ? !*static_cast<SpritePtr*>(place.address) : !GetTarget(place);
}

void Collect(FieldPlace place, const std::string& path, std::string_view name, std::vector<Gap>& gaps,
             std::optional<size_t> index = {}) {
    if (!CanHaveGaps(place.type)) return;
    Gap gap{path, name, place.type, index, {}};
    if (place.type->kind == Kind::List) {
        const size_t count = place.type->GetCount(place.address);
        // An empty list "rows" yields "rows[0]" to "rows[2]", while one with five elements is
        // walked for exactly these five.
        for (size_t i = 0; i < (count > 0 ? count : usualListLength); ++i) {
            Collect(place.type->GetElement(place.address, i), fmt::format("{}[{}]", path, i), name, gap.inner, i);
        }
    } else if (const Fields* record = place.type->GetRecordFields()) {
        for (const Fields::Field& field : record->GetAll()) {
            Collect(field.In(place.address), fmt::format("{}.{}", path, field.name), field.name, gap.inner);
        }
    } else if (IsEmpty(place)) {
        return gaps.push_back(std::move(gap));
    }
    // A filled single field arrives here with nothing in `inner` and is dropped, like a list or
    // record in which nothing is missing.
    if (!gap.inner.empty()) gaps.push_back(std::move(gap));
}

/// Visits the single fields, those in lists and records too.
void Visit(FieldPlace place, const std::function<void(FieldPlace)>& visit) {
    if (place.type->kind == Kind::List) {
        // Unlike in `Collect`, an empty list has no places here, so `visit` gets only elements
        // that exist.
        for (size_t i = 0; i < place.type->GetCount(place.address); ++i) {
            Visit(place.type->GetElement(place.address, i), visit);
        }
    } else if (const Fields* record = place.type->GetRecordFields()) {
        for (const Fields::Field& field : record->GetAll()) Visit(field.In(place.address), visit);
    } else {
        visit(place);
    }
}

void VisitFields(Component& component, const std::function<void(FieldPlace)>& visit) {
    for (const Fields::Field& field : component.GetClass().GetFields().GetAll()) Visit(field.In(&component), visit);
}

}  // namespace

std::vector<Gap> Gaps::FindFields(Component& component) {
    std::vector<Gap> gaps;
    for (const Fields::Field& field : component.GetClass().GetFields().GetAll()) {
        if (!IsAllowed(component, field.name)) Collect(field.In(&component), std::string(field.name), field.name, gaps);
    }
    return gaps;
}

std::vector<Action> Gaps::FindActions(Component& component) {
    std::vector<Caller> callers = FindCallers(component.GetObject());
    // A template's object need not be below the component, so its callers are gathered separately.
    // Without them, an action called only from a copied row would be reported as uncalled.
    VisitFields(component, [&](FieldPlace place) {
        const Ref<SceneObject> copied =
            place.type->kind == Kind::Template ? GetTarget(place).As<SceneObject>() : nullptr;
        if (copied) std::ranges::move(FindCallers(*copied), std::back_inserter(callers));
    });

    // This is a copy, so the erasing below leaves the list of the class as it is.
    std::vector<Action> actions = component.GetClass().GetFields().GetActions();
    std::erase_if(actions, [&](const Action& action) {
        const auto calls = [&](const Caller& caller) { return caller.call.GetName() == action.name; };
        return IsAllowed(component, action.name) || std::ranges::any_of(callers, calls);
    });
    return actions;
}

std::vector<Caller> Gaps::FindCallers(SceneObject& root) {
    std::vector<Caller> callers;
    for (const Ref<Component> component : root.GetComponentsInChildren<Component>()) {
        VisitFields(*component, [&](FieldPlace place) {
            // The address carries no type, so this test must come before the cast. A call that is
            // not set is skipped as well.
            if (place.type->target != typeid(ActionCall)) return;
            const ActionCall& call = *static_cast<ActionCall*>(place.address);
            if (call) callers.push_back({component->GetObject(), call});
        });
    }
    return callers;
}

bool Gaps::IsClick(const Action& action) {
    return Stem(action.name).Mentions("click clicked pressed tap tapped button");
}

bool Gaps::Allow(bool (*isOfClass)(const Component&), std::string_view names) {
    GetAllowances().push_back({isOfClass, SplitNameList(names)});
    // The result is there only so that a static variable can be initialised with the call.
    return true;
}

bool Gaps::IsAllowed(const Component& component, std::string_view name) {
    return std::ranges::any_of(GetAllowances(), [&](const Allowance& allowance) {
        // The name is compared first, so the class test runs only for allowances that list it.
        return std::ranges::count(allowance.names, name) > 0 && allowance.isOfClass(component);
    });
}
