/*
 * Reads a story from JSON and walks through its lines once, from first to last. CanContinue and
 * Continue both go through FindNextLine, which skips lines whose condition fails and carries out
 * those that only set variables, until position stands at a line with a text. Continue then takes
 * that line, publishes its tags and sets its variables. Conditions read the same variables, so a
 * line affects only those that come after it.
 */
#include "story/narrative/rules/Story.h"

#include "core/json/FieldReaders.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "story/narrative/rules/TextMethodCall.h"

namespace {

// A null, a list or an object gives the empty value, which counts as false in a condition.
Story::Value ReadStoryValue(const JsonValue& json) {
    if (json.is_bool()) return json.as_bool();
    if (json.is_int64()) return static_cast<int>(json.as_int64());
    if (json.is_double()) return static_cast<float>(json.as_double());
    if (json.is_string()) return std::string(json.as_string());
    return {};
}

// False are the empty value, false, 0 and an empty text. A text such as "0" or "false" is not
// empty and therefore true.
bool IsTruth(const Story::Value& value) {
    return std::visit(
        [](const auto& held) {
            using Held = std::decay_t<decltype(held)>;
            if constexpr (std::is_same_v<Held, std::monostate>)
                return false;
            else if constexpr (std::is_same_v<Held, std::string>)
                return !held.empty();
            else
                return held != Held();
        },
        value);
}

}  // namespace

Story::Story(const JsonObject& content) {
    Guarded(nullptr, "Reading a story", [&] {
        if (const JsonObject* written = QZUtils::TryLoadDict(content, "vars")) {
            for (const auto& [name, value] : *written) variables[name] = ReadStoryValue(value);
        }
        if (const JsonObject* written = QZUtils::TryLoadDict(content, "functions")) {
            // Until BindFunction replaces it, a declared function ignores its arguments and gives
            // the stated value.
            for (const auto& [name, value] : *written)
                functions[name] = [result = ReadStoryValue(value)](const auto&) { return result; };
        }
        const JsonArray* written = QZUtils::TryLoadList(content, "lines");
        for (const JsonValue& line : written ? *written : JsonArray()) {
            // Each line has its own guard, so that one that cannot be read does not take the
            // following ones with it.
            Guarded(nullptr, "Reading a story's line", [&] { lines.push_back(ReadLine(line.as_object())); });
        }
    });
}

Story::Line Story::ReadLine(const JsonObject& json) {
    Line line{.condition = QZUtils::LoadString(json, "if", ""), .text = QZUtils::TryLoadString(json, "text")};
    if (const JsonObject* settings = QZUtils::TryLoadDict(json, "set")) {
        for (const auto& [name, value] : *settings) line.settings.emplace_back(name, ReadStoryValue(value));
    }
    line.tags = QZUtils::TryLoadList<std::string>(json, "tags").value_or(line.tags);
    // FindNextLine stops only at a line with a text. Without this empty one it would pass over a
    // line that has just tags, and they would never be given out.
    if (!line.tags.empty() && !line.text) line.text = "";
    return line;
}

bool Story::CanContinue() {
    FindNextLine();
    return position < lines.size();
}

// At the end the tags of the last line remain in GetTags.
std::string Story::Continue() {
    if (!CanContinue()) return {};
    const Line& line = lines[position++];
    tags = line.tags;
    // These wait until the line is taken, so that CanContinue alone does not set variables of a
    // line that is not told yet.
    for (const auto& [name, value] : line.settings) variables[name] = value;
    return *line.text;
}

// The lines in between are dealt with on the way, once each, so that asking twice changes nothing.
void Story::FindNextLine() {
    for (; position < lines.size(); ++position) {
        const Line& line = lines[position];
        // A skipped line is not looked at again, even if its condition would become true later.
        // That of a waiting line with a text is asked anew on each call.
        if (!line.condition.empty() && !IsTrue(line.condition)) continue;
        if (line.text) return;
        for (const auto& [name, value] : line.settings) variables[name] = value;
    }
}

// A function goes before a variable of the same name. An unknown name counts as false, so with "!"
// before it the condition is true.
bool Story::IsTrue(std::string_view condition) const {
    const bool isDenied = condition.starts_with('!');
    const TextMethodCall call(condition.substr(isDenied ? 1 : 0));
    const auto function = functions.find(call.Name);
    const Value* variable = FindVariable(call.Name);
    if (function == functions.end() && !variable) Log::Warning("A story asks for \"{}\", which it lacks", call.Name);
    const Value value = function != functions.end() ? function->second(call.Params) : variable ? *variable : Value();
    return IsTruth(value) != isDenied;
}

// A name that the story does not declare is ignored, and a condition that uses it still gets the
// warning in IsTrue.
void Story::BindFunction(std::string_view name, Function function) {
    const auto declared = functions.find(name);
    if (declared != functions.end()) declared->second = std::move(function);
}

const Story::Value* Story::FindVariable(std::string_view name) const {
    const auto found = variables.find(name);
    return found == variables.end() ? nullptr : &found->second;
}
