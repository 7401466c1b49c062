#pragma once

#include <pugixml.hpp>

#include <string>
#include <string_view>

/// Typed values out of XML. `fallback` serves a text that is unreadable; a node that is missing gives 0 or false.
class XmlBypass {
public:
    /// Throws for XML that is malformed or absurdly deep.
    static pugi::xml_document ParseString(std::string_view xml);

    /// All text in and below the node; `fallback` when the node is missing.
    static std::string GetString(pugi::xml_node node, std::string_view fallback = {});
    static int GetInt(pugi::xml_node node, int fallback);
    static float GetFloat(pugi::xml_node node, float fallback);
    static float GetFloat(pugi::xml_attribute attribute, float fallback = 0);
    /// Takes an integer, "yes", "no", "true" and "false".
    static bool GetBoolean(pugi::xml_node node, bool fallback);
};
