#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "core/json/EnumReaders.h"

class TutorialState;

/// The values between the parentheses of a step's call, or behind the name of a trigger's condition.
class TutorialArguments {
public:
    explicit TutorialArguments(std::string_view text, bool alsoSplitsAtColons = false);

    /// All of it, as it is written.
    const std::string& GetText() const { return text; }
    int GetCount() const { return static_cast<int>(values.size()); }

    // A value that is not there gives `fallback`.

    std::string GetString(int index, std::string_view fallback = "") const;
    /// What is no number gives 0.
    int GetInt(int index, int fallback = 0) const;
    float GetFloat(int index, float fallback = 0) const;
    /// What is neither "true" nor "false" gives `fallback`.
    bool GetBool(int index, bool fallback = false) const;
    template <NamedEnum Enum>
    Enum GetEnum(int index, Enum fallback) const {
        return QZUtils::TryParseEnum<Enum>(GetString(index, "")).value_or(fallback);
    }

private:
    const std::string* Find(int index) const;

    std::string text;
    std::vector<std::string> values;
};

/// The registry of all that the tutorial table calls by name. Each feature adds its own lines, in a file of
/// `tutorial/functions/` or beside its screens: `const TutorialConditions mine{{"IsMenuReady", IsMenuReady}, ...};`
class TutorialFunctions {
public:
    using Condition = bool (*)(const TutorialArguments&);
    using Action = void (*)(const TutorialArguments&);

    // Null for a name that nobody has registered.

    /// For the "Should..." columns.
    static Condition FindCondition(std::string_view name);
    /// For the "...FunctionCall" columns of what a step does.
    static Action FindAction(std::string_view name);
    /// For the columns "Condition" and "Depend".
    static Condition FindTrigger(std::string_view name);
    /// What a row calls and nobody has registered.
    static std::vector<std::string> FindUnknownNames(const TutorialState& state);
};

/// The conditions of steps.
struct TutorialConditions {
    struct Line {
        std::string_view name;
        TutorialFunctions::Condition function;
    };
    TutorialConditions(std::initializer_list<Line> lines);
};

struct TutorialActions {
    struct Line {
        std::string_view name;
        TutorialFunctions::Action function;
    };
    TutorialActions(std::initializer_list<Line> lines);
};

/// The conditions that start lessons.
struct TutorialTriggers {
    using Line = TutorialConditions::Line;
    TutorialTriggers(std::initializer_list<Line> lines);
};
