/*
 * Finds a tag by the name that TextMethodCall reads from its signature: "SetChar" finds
 * "SetChar(name, slot)".
 */
#include "story/narrative/StoryTagDictionary.h"

#include <algorithm>

const StoryTagDictionary::Tag* StoryTagDictionary::Find(std::string_view name) const {
    const auto found = std::ranges::find(tags, name, [](const Tag& tag) { return TextMethodCall(tag.signature).Name; });
    return found == tags.end() ? nullptr : &*found;
}
