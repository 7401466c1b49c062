/*
 * Prints JSON as indented text by walking it recursively: dictionaries and lists hand each value
 * to `PrintValue`, which calls back into them for nested ones. The result is for reading only.
 * Texts are neither quoted nor escaped, so it can't be parsed back.
 */
#include "core/json/DebugView.h"

#include "engine/base/Log.h"

namespace QZUtils {
namespace {

std::string PrintValue(const JsonValue& value, const std::string& lead);

// Members stand level with the closing brace. {"a":{"b":1}} gives "a:{" with no indent, then
// "b:1," and "}," each two spaces in.
std::string PrintDict(const JsonObject& object, const std::string& lead) {
    std::string text = "{\n";
    for (const auto& member : object) {
        // A null member shows nothing after its colon, while a null in a list is printed as "null"
        // and a line break.
        const std::string view = member.value().is_null() ? "" : PrintValue(member.value(), lead);
        text += fmt::format("{}{}:{},\n", lead, std::string_view(member.key()), view);
    }
    return text + lead + "}";
}

std::string PrintList(const JsonArray& list, const std::string& lead) {
    std::string text = "[\n";
    for (size_t i = 0; i < list.size(); ++i) text += fmt::format("{}{}:{},\n", lead, i, PrintValue(list[i], lead));
    return text + lead + "]";
}

std::string PrintValue(const JsonValue& value, const std::string& lead) {
    switch (value.kind()) {
    case boost::json::kind::null: return "null\n";
    case boost::json::kind::object: return PrintDict(value.get_object(), lead + "  ");
    case boost::json::kind::array: return PrintList(value.get_array(), lead + "  ");
    case boost::json::kind::string: return std::string(value.get_string());
    default: return WriteJson(value);
    }
}

}  // namespace

std::string DebugDictToString(const JsonObject& object) {
    return "[Dictionary Debug View]\n" + PrintDict(object, "");
}

std::string DebugListToString(const JsonArray& list) {
    return "[List Debug View]\n" + PrintList(list, "");
}

void AssertKeyExists(const JsonObject& object, std::string_view key) {
    if (object.contains(key)) return;
    Throw("Could not find the key '{}' in the given dictionary:\n{}", key, DebugDictToString(object));
}

}  // namespace QZUtils
