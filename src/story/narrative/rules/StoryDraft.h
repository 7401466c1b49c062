#pragma once

#include <map>
#include <string>

#include "core/json/Json.h"

/// A scene on which a writer still works: a plain text with one line of the story in each of its own. What stands
/// behind "#" is a tag of the next line, and behind "//" a remark.
namespace StoryDraft {

/// As `Story` reads it.
JsonObject Read(const std::string& text);

/// For translators: the key and the words of each spoken line, and how many words that are. A line that is repeated is
/// marked, and does not count again. The drafts go by their files' names.
std::string ListTexts(const std::map<std::string, std::string>& drafts);

}  // namespace StoryDraft
