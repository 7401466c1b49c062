#pragma once

#include "engine/base/Ref.h"
#include "engine/routines/Routine.h"
#include "story/narrative/rules/TextMethodCall.h"

/// What the tags of a story's lines can do on one screen, by name. The components of the screen put their operations
/// into it, and of two with the same name the first counts.
class StoryTagDictionary {
public:
    struct Tag {
        /// As writers use it: "SetChar(name, slot)".
        std::string signature;
        std::string description;
        std::function<RoutineHandle(const TextMethodCall&)> call;
    };

    /// The parameters are texts or whole numbers. The story waits for a method that is a routine.
    template <class Owner, class Result, class... Parameters>
    void Add(std::string signature, std::string description, Owner* owner, Result (Owner::*method)(Parameters...)) {
        const auto call = [owner = Ref(owner), method](const TextMethodCall& written) {
            return Call(*owner, method, written, std::index_sequence_for<Parameters...>());
        };
        tags.push_back({std::move(signature), std::move(description), call});
    }

    /// Null for a name that is not in it.
    const Tag* Find(std::string_view name) const;
    const std::vector<Tag>& GetTags() const { return tags; }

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
};

/// A component of a story's screen whose operations the story can call.
class IStoryTags {
public:
    virtual void AddTags(StoryTagDictionary& tags) = 0;

protected:
    ~IStoryTags() = default;
};
