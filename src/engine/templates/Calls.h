#pragma once

#include "engine/base/JsonView.h"
#include "engine/templates/Action.h"

// Calls by name reach only what a component lists under ACTIONS. An action that throws is logged. An unknown name
// is logged and otherwise ignored; the result tells whether anybody knew it.

bool CallByName(Component& component, std::string_view name, const Argument& argument = {});
/// To every component of `object` that knows the name.
bool SendMessage(SceneObject& object, std::string_view name, const Argument& argument = {});
/// To every component in the scene that knows the name, active or not. Nobody needs to.
void BroadcastMessage(std::string_view name, const Argument& argument = {});

/// A template field that names an action: "OnClickBuy", "OnClickSlot(2)", "Show(shop)" or "OnClickTile($self)".
/// It goes to the nearest component that knows the name, from the calling object towards the root.
class ActionCall {
public:
    ActionCall() = default;
    explicit ActionCall(std::string_view text);

    explicit operator bool() const { return !name.empty(); }
    const std::string& GetName() const { return name; }
    Ref<Component> FindTarget(SceneObject& caller) const;
    /// `value` is passed unless the text gave an argument. An empty call does nothing.
    void Invoke(SceneObject& caller, const Argument& value = {}) const;

private:
    std::string name;
    Argument argument;
    bool passesCaller = false;
};

void ReadField(JsonView json, ActionCall& call);
/// "true", "3", "0.5" or any other text.
Argument ParseArgument(std::string_view text);
