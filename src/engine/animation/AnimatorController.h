#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/base/JsonView.h"

/// The states of an animation file and the ways between them. It is constant and shared: what differs from model to
/// model lives in each `Animator`.
struct AnimatorController {
    struct Parameter {
        std::string name;
        bool isTrigger = false;
        /// Booleans and whole numbers are kept as numbers too.
        double start = 0;
    };
    struct Condition {
        enum class Test { Equal, Unequal, Less, Greater };

        bool IsMet(double value) const;

        size_t parameter = 0;
        Test test = Test::Unequal;
        double threshold = 0;
    };
    struct Transition {
        size_t target = 0;
        std::vector<Condition> conditions;
        /// The share of the clip that has to be over first.
        std::optional<float> exitTime;
        /// The seconds over which the old pose gives way to the new clip.
        float blend = 0;
    };
    struct State {
        std::string name;
        /// The clip's name in the file, under which a model may put another in its place. Empty for no motion.
        std::string slot;
        float speed = 1;
        std::vector<Transition> transitions;
        std::vector<JsonDocument> behaviours;
    };
    /// Layers run side by side; a later one overrides the bones that it names.
    struct Layer {
        std::optional<size_t> FindState(std::string_view stateName) const;

        /// With all that hangs on them. Empty for the whole figure.
        std::vector<std::string> bones;
        /// At the start. That of the first layer is always 1.
        float weight = 1;
        /// The layer starts in the first.
        std::vector<State> states;
        /// Tried before the state's own.
        std::vector<Transition> fromAnyState;
    };
    using Clips = std::map<std::string, std::shared_ptr<const AnimationClip>, std::less<>>;

    /// "wrestler" is animations/wrestler.json. Both throw for a file that is wrong.
    static std::shared_ptr<const AnimatorController> Load(std::string_view name);
    static std::shared_ptr<const AnimatorController> Read(JsonView json);

    std::optional<size_t> FindParameter(std::string_view name) const;

    Clips clips;
    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
};

/// In a template: the file's name, or what the file would hold.
void ReadField(JsonView json, std::shared_ptr<const AnimatorController>& controller);
