#pragma once

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "core/json/Json.h"
#include "core/util/Strings.h"

/// Tells one written story line by line, without knowing what a line is about. docs/stories.md describes its format,
/// which has neither jumps nor choices: a story always ends.
class Story {
public:
    using Value = std::variant<std::monostate, bool, int, float, std::string>;
    /// It should have no side effects, as a condition may be looked at early.
    using Function = std::function<Value(const std::vector<std::string>& arguments)>;

    /// What cannot be read is logged and left out.
    explicit Story(const JsonObject& content);

    /// Whether another line follows.
    bool CanContinue();
    /// Gives the next line's text, which is empty for a line that has only tags, and at the end.
    std::string Continue();
    /// The tags of the latest line, in the order in which they were written.
    const std::vector<std::string>& GetTags() const { return tags; }

    /// Answers a function that the story declares, from the first line on. Without this it gives the value that the
    /// story states for it.
    void BindFunction(std::string_view name, Function function);
    /// Null for a name that the story does not have.
    const Value* FindVariable(std::string_view name) const;

private:
    struct Line {
        std::string condition;
        std::vector<std::pair<std::string, Value>> settings;
        /// None for a line that only sets variables.
        std::optional<std::string> text;
        std::vector<std::string> tags;
    };

    static Line ReadLine(const JsonObject& json);
    void FindNextLine();
    bool IsTrue(std::string_view condition) const;

    StringMap<Value> variables;
    StringMap<Function> functions;
    std::vector<Line> lines;
    size_t position = 0;
    std::vector<std::string> tags;
};
