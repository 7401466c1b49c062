#include "core/util/XmlBypass.h"

#include "core/json/TextValues.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"

using QZUtils::TryParseInvariant;

namespace {

struct DepthLimit : pugi::xml_tree_walker {
    static constexpr int deepest = 64;
    bool for_each(pugi::xml_node&) override { return depth() <= deepest; }
};

}  // namespace

pugi::xml_document XmlBypass::ParseString(std::string_view xml) {
    pugi::xml_document document;
    const auto result = document.load_buffer(xml.data(), xml.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result) Throw("Malformed XML at byte {}: {}", result.offset, result.description());
    if (DepthLimit limit; !document.traverse(limit)) Throw("XML is nested more than {} deep", DepthLimit::deepest);
    return document;
}

std::string XmlBypass::GetString(pugi::xml_node node, std::string_view fallback) {
    if (!node) return std::string(fallback);
    std::string text = node.value();
    for (const pugi::xml_node child : node.children()) text += GetString(child);
    return text;
}

int XmlBypass::GetInt(pugi::xml_node node, int fallback) {
    return node ? TryParseInvariant<int>(GetString(node)).value_or(fallback) : 0;
}

float XmlBypass::GetFloat(pugi::xml_node node, float fallback) {
    return node ? TryParseInvariant<float>(GetString(node)).value_or(fallback) : 0;
}

float XmlBypass::GetFloat(pugi::xml_attribute attribute, float fallback) {
    return attribute ? TryParseInvariant<float>(attribute.value()).value_or(fallback) : 0;
}

bool XmlBypass::GetBoolean(pugi::xml_node node, bool fallback) {
    if (!node) return false;
    const std::string text = ToLower(GetString(node));
    if (const std::optional<int> number = TryParseInvariant<int>(text)) return *number != 0;
    if (text == "yes" || text == "no") return text == "yes";
    return QZUtils::GetBoolValue(text, fallback);
}
