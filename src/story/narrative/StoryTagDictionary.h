#pragma once

#include "engine/base/Ref.h"
#include "engine/routines/Routine.h"
#include "story/narrative/rules/Story.h"
#include "story/narrative/rules/TextMethodCall.h"

/// What a story can do, ask and set on one screen, by name. The components of the screen put it there, and of two
/// operations with the same name the first counts.
class StoryTagDictionary {
public:
    struct Tag {
        /// As writers use it: "SetChar(name, slot)".
        std::string signature;
        std::string description;
        std::function<RoutineHandle(const TextMethodCall&)> call;
    };
    struct Function {
        std::string signature;
        std::string description;
        Story::Function call;
    };
    struct Field {
        std::string name;
        std::string description;
        std::function<void(const Story::Value&)> set;
    };

    /// The parameters are texts or whole numbers. The story waits for a method that is a routine.
    template <class Owner, class Result, class... Parameters>
    void Add(std::string signature, std::string description, Owner* owner, Result (Owner::*method)(Parameters...)) {
        const auto call = [owner = Ref(owner), method](const TextMethodCall& written) {
            return Call(*owner, method, written, std::index_sequence_for<Parameters...>());
        };
        tags.push_back({std::move(signature), std::move(description), call});
    }

    /// A condition of the story can call the method, which has parameters like a tag.
    template <class Owner, class Result, class... Parameters>
    void AddFunction(std::string signature, std::string description, Owner* owner,
                     Result (Owner::*method)(Parameters...) const) {
        const auto call = [owner = Ref(owner), method](const std::vector<std::string>& arguments) -> Story::Value {
            TextMethodCall written("");
            written.Params = arguments;
            return [&]<size_t... i>(std::index_sequence<i...>) {
                return ((*owner).*method)(written.GetParam<std::decay_t<Parameters>>(i)...);
            }
            (std::index_sequence_for<Parameters...>());
        };
        functions.push_back({std::move(signature), std::move(description), call});
    }

    /// The field has the value of the story's variable of this name, if there is one that fits.
    template <class Owner, class T>
    void AddField(std::string name, std::string description, Owner* owner, T Owner::*field) {
        const auto set = [owner = Ref(owner), field](const Story::Value& value) {
            const auto take = [&](const auto& held) {
                if constexpr (std::is_convertible_v<decltype(held), T>) (*owner).*field = static_cast<T>(held);
            };
            std::visit(take, value);
        };
        fields.push_back({std::move(name), std::move(description), set});
    }

    /// Null for a name that is not in it.
    const Tag* Find(std::string_view name) const;
    const std::vector<Tag>& GetTags() const { return tags; }
    const std::vector<Function>& GetFunctions() const { return functions; }
    const std::vector<Field>& GetFields() const { return fields; }

private:
    template <class Owner, class Result, class... Parameters, size_t... i>
    static RoutineHandle Call(Owner& owner, Result (Owner::*method)(Parameters...), const TextMethodCall& written,
                              std::index_sequence<i...>) {
        if constexpr (std::is_same_v<Result, Routine>) {
            return owner.StartRoutine((owner.*method)(written.GetParam<std::decay_t<Parameters>>(i)...));
        } else {
            (owner.*method)(written.GetParam<std::decay_t<Parameters>>(i)...);
            return {};
        }
    }

    std::vector<Tag> tags;
    std::vector<Function> functions;
    std::vector<Field> fields;
};

/// A component of a story's screen whose operations the story can call.
class IStoryTags {
public:
    virtual void AddTags(StoryTagDictionary& tags) = 0;

protected:
    ~IStoryTags() = default;
};
