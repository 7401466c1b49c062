#include "engine/animation/AnimatorController.h"

#include <algorithm>
#include <sstream>

#include "engine/animation/StateBehaviour.h"
#include "engine/base/Log.h"
#include "engine/files/Assets.h"
#include "engine/scene/World.h"

namespace {

using Condition = AnimatorController::Condition;

struct LoadedControllers {
    std::map<std::string, std::shared_ptr<const AnimatorController>, std::less<>> byName;
};

template <class Named>
std::optional<size_t> FindByName(const std::vector<Named>& list, std::string_view name) {
    const auto found = std::ranges::find(list, name, &Named::name);
    if (found == list.end()) return std::nullopt;
    return found - list.begin();
}

std::vector<std::string> ReadTexts(JsonView json) {
    std::vector<std::string> texts;
    for (const JsonView text : json.GetElements()) texts.emplace_back(text.AsText());
    return texts;
}

AnimatorController::Parameter ReadParameter(std::string_view name, JsonView json) {
    if (json.IsText() && json.AsText() == "trigger") return {std::string(name), true};
    return {std::string(name), false, json.IsBool() ? json.AsBool() : json.AsDouble()};
}

Condition::Test ReadTest(std::string_view sign) {
    if (sign == "==") return Condition::Test::Equal;
    if (sign == "!=") return Condition::Test::Unequal;
    if (sign == "<") return Condition::Test::Less;
    if (sign == ">") return Condition::Test::Greater;
    Throw("A condition cannot compare with \"{}\"", sign);
}

/// "Punch", "!Down" or "Health < 0.2".
Condition ReadCondition(const std::string& text, const AnimatorController& controller) {
    const bool isDenied = text.starts_with('!');
    std::istringstream words(text.substr(isDenied ? 1 : 0));
    std::string name;
    words >> name;
    const std::optional<size_t> parameter = controller.FindParameter(name);
    if (!parameter) Throw("There is no parameter \"{}\"", name);

    Condition condition{*parameter, isDenied ? Condition::Test::Equal : Condition::Test::Unequal};
    if (std::string sign; words >> sign) {
        condition.test = ReadTest(sign);
        if (!(words >> condition.threshold)) Throw("The condition \"{}\" lacks its number", text);
    }
    return condition;
}

std::vector<AnimatorController::Transition> ReadTransitions(JsonView list, const AnimatorController::Layer& layer,
                                                            const AnimatorController& controller) {
    std::vector<AnimatorController::Transition> transitions;
    for (const JsonView json : list.GetElements()) {
        const std::optional<size_t> target = layer.FindState(json["to"].AsText());
        if (!target) Throw("There is no state \"{}\"", json["to"].AsText());
        auto& transition = transitions.emplace_back();
        transition.target = *target;
        transition.blend = json["blend"].AsFloat(0);
        for (const std::string& text : ReadTexts(json["when"]))
            transition.conditions.push_back(ReadCondition(text, controller));
        if (json["exitTime"] || transition.conditions.empty()) transition.exitTime = json["exitTime"].AsFloat(1);
    }
    return transitions;
}

/// Without its transitions, which name other states.
AnimatorController::State ReadState(std::string_view name, JsonView json, const AnimatorController& controller) {
    AnimatorController::State state{
        .name = std::string(name),
        .slot = std::string(json["clip"].AsText(controller.clips.contains(name) ? name : "")),
        .speed = json["speed"].AsFloat(1)};
    if (!state.slot.empty() && !controller.clips.contains(state.slot)) Throw("There is no clip \"{}\"", state.slot);
    if (state.speed < 0) Throw("The state \"{}\" cannot run backwards", name);
    for (const JsonView behaviour : json["behaviours"].GetElements()) {
        StateBehaviour::Create(behaviour);  // throws if unknown
        state.behaviours.push_back(JsonDocument::Parse(behaviour.Serialize()));
    }
    return state;
}

AnimatorController::Layer ReadLayer(JsonView json, const AnimatorController& controller) {
    AnimatorController::Layer layer{.bones = ReadTexts(json["bones"]), .weight = json["weight"].AsFloat(1)};
    for (const auto& [name, state] : json["states"].GetMembers()) {
        layer.states.push_back(ReadState(name, state, controller));
    }
    if (layer.states.empty()) Throw("A layer needs a state");
    for (AnimatorController::State& state : layer.states) {
        state.transitions = ReadTransitions(json["states"][state.name]["transitions"], layer, controller);
    }
    layer.fromAnyState = ReadTransitions(json["fromAnyState"], layer, controller);
    return layer;
}

}  // namespace

bool AnimatorController::Condition::IsMet(double value) const {
    switch (test) {
    case Test::Equal: return value == threshold;
    case Test::Unequal: return value != threshold;
    case Test::Less: return value < threshold;
    case Test::Greater: break;
    }
    return value > threshold;
}

std::optional<size_t> AnimatorController::Layer::FindState(std::string_view stateName) const {
    return FindByName(states, stateName);
}

std::optional<size_t> AnimatorController::FindParameter(std::string_view name) const {
    return FindByName(parameters, name);
}

std::shared_ptr<const AnimatorController> AnimatorController::Load(std::string_view name) {
    auto& controller = WorldService<LoadedControllers>().byName[std::string(name)];
    if (!controller) controller = Read(Assets::ReadJson(fmt::format("animations/{}.json", name)).GetRoot());
    return controller;
}

std::shared_ptr<const AnimatorController> AnimatorController::Read(JsonView json) {
    auto controller = std::make_shared<AnimatorController>();
    for (const auto& [name, clip] : json["clips"].GetMembers())
        controller->clips.emplace(name, AnimationClip::Read(name, clip));
    for (const auto& [name, value] : json["parameters"].GetMembers())
        controller->parameters.push_back(ReadParameter(name, value));
    for (const JsonView layer : json["layers"].GetElements())
        controller->layers.push_back(ReadLayer(layer, *controller));
    return controller;
}

void ReadField(JsonView json, std::shared_ptr<const AnimatorController>& controller) {
    controller = json.IsText() ? AnimatorController::Load(json.AsText()) : AnimatorController::Read(json);
}
