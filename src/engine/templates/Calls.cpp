/*
 * Finds actions by name in the field tables of component classes and invokes them. The free
 * functions reach one component, one object's components or the whole scene; an `ActionCall` is
 * parsed once from template text and searches for its target anew at each `Invoke`. All of them
 * end in `CallIfKnown`, which guards the action and reports whether the name was known.
 */
#include "engine/templates/Calls.h"

#include "engine/base/Guard.h"
#include "engine/base/ParseNumber.h"
#include "engine/scene/LiveComponents.h"
#include "engine/templates/Fields.h"

namespace {

const Action* FindAction(const Component& component, std::string_view name) {
    return component.GetClass().GetFields().FindAction(name);
}

// True means that the name was known, not that the action succeeded. An empty reference knows no
// name.
bool CallIfKnown(Ref<Component> component, std::string_view name, const Argument& argument) {
    const Action* action = component ? FindAction(*component, name) : nullptr;
    if (action) Guarded(component.Get(), name, [&] { action->invoke(*component, argument); });
    return action != nullptr;
}

}  // namespace

bool CallByName(Component& component, std::string_view name, const Argument& argument) {
    if (CallIfKnown(component, name, argument)) return true;
    Log::Warning("{} has no action {}", component.GetLogName(), name);
    return false;
}

bool SendMessage(SceneObject& object, std::string_view name, const Argument& argument) {
    bool known = false;
    for (const Ref<Component> component : object.GetComponents<Component>()) {
        // Does not stop at the first match: each component gets its turn.
        known |= CallIfKnown(component, name, argument);
    }
    if (!known) Log::Warning("No component of {} has an action {}", object.GetPath(), name);
    return known;
}

void BroadcastMessage(std::string_view name, const Argument& argument) {
    for (const Ref<Component> component : FindAll<Component>()) CallIfKnown(component, name, argument);
}

ActionCall::ActionCall(std::string_view text) : name(text.substr(0, text.find('('))) {
    if (name.size() == text.size()) return;
    if (!text.ends_with(')')) Throw("The call \"{}\" lacks its closing bracket", text);
    // For "OnClickSlot(2)" the name has 11 of 14 characters, so this takes 14 - 11 - 2 = 1
    // character from position 12: "2". Empty brackets leave no argument, as if there were none.
    const std::string_view given = text.substr(name.size() + 1, text.size() - name.size() - 2);
    passesCaller = given == "$self";
    if (!passesCaller && !given.empty()) argument = ParseArgument(given);
}

Ref<Component> ActionCall::FindTarget(SceneObject& caller) const {
    // The caller itself comes first, then its parents; within an object the first component that
    // knows the name wins.
    for (Ref<SceneObject> object = caller; object; object = object->GetParent()) {
        for (const auto& component : object->GetAllComponents()) {
            if (FindAction(*component, name)) return *component;
        }
    }
    return nullptr;
}

void ActionCall::Invoke(SceneObject& caller, const Argument& value) const {
    if (name.empty()) return;
    const Ref<Component> target = FindTarget(caller);
    if (!target) return Log::Error("Nothing around {} has an action {}", caller.GetPath(), name);
    const bool hasOwnArgument = !std::holds_alternative<std::monostate>(argument);
    // "$self" comes first, then the argument in the text, and only then the caller's value.
    CallIfKnown(target, name, passesCaller ? Argument(Ref<Object>(caller)) : hasOwnArgument ? argument : value);
}

void ReadField(JsonView json, ActionCall& call) {
    call = ActionCall(json.AsText());
}

Argument ParseArgument(std::string_view text) {
    if (text == "true" || text == "false") return text == "true";
    // Whole numbers are tried first, as "3" would also pass as a float.
    if (const auto whole = ParseNumber<int>(text)) return *whole;
    if (const auto number = ParseNumber<float>(text)) return *number;
    return std::string(text);
}
