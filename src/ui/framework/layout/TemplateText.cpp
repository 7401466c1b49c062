#include "ui/framework/layout/TemplateText.h"

#include <fmt/format.h>

namespace {

std::string WriteValue(const JsonValue& value, const std::string& indent);

bool HoldsNodes(const JsonValue& value) {
    if (const JsonArray* list = value.if_array()) return !list->empty() && list->front().is_object();
    return value.is_object() && !value.as_object().empty();
}

/// The keys that hold nodes come last.
std::string WriteObject(const JsonObject& object, const std::string& indent) {
    std::vector<std::string> members;
    for (const bool withNodes : {false, true}) {
        for (const auto& [key, value] : object) {
            if (HoldsNodes(value) != withNodes) continue;
            members.push_back(fmt::format("{}: {}", WriteJson(JsonValue(key)), WriteValue(value, indent)));
        }
    }
    return fmt::format("{{{}}}", fmt::join(members, ", "));
}

std::string WriteValue(const JsonValue& value, const std::string& indent) {
    if (value.is_object()) return WriteObject(value.as_object(), indent);
    if (!value.is_array()) return WriteJson(value);
    const std::string deeper = indent + "  ";
    std::vector<std::string> elements;
    for (const JsonValue& element : value.as_array()) elements.push_back(WriteValue(element, deeper));
    if (!HoldsNodes(value)) return fmt::format("[{}]", fmt::join(elements, ", "));
    return fmt::format("[\n{}{}\n{}]", deeper, fmt::join(elements, ",\n" + deeper), indent);
}

}  // namespace

std::string WriteTemplateText(const JsonObject& root) {
    return WriteObject(root, "") + "\n";
}
