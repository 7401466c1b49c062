/*
 * Walks the text once from the front without building values. Each step removes one quoted text,
 * one comment or one other character, so braces and colons inside quotes or comments never count
 * as structure. One set of keys is kept for each object still open.
 */
#include "engine/base/DuplicateKey.h"

#include <set>
#include <vector>

namespace {

/// Takes a quoted text from the front of `rest` and returns it without its quotes.
std::string_view TakeQuoted(std::string_view& rest) {
    // Starts past the opening quote. A backslash takes the next character with it, so an escaped
    // quote does not end the text.
    size_t end = 1;
    while (rest[end] != '"') end += rest[end] == '\\' ? 2 : 1;
    const std::string_view text = rest.substr(1, end - 1);
    rest.remove_prefix(end + 1);
    return text;
}

void SkipComment(std::string_view& rest) {
    const std::string_view closing = rest.starts_with("//") ? "\n" : "*/";
    const size_t end = rest.find(closing, 2);
    rest.remove_prefix(end == rest.npos ? rest.size() : end + closing.size());
}

}  // namespace

std::optional<std::string_view> FindDuplicateKey(std::string_view json) {
    std::vector<std::set<std::string_view>> keysOfOpenObjects;
    std::string_view lastText;
    while (!json.empty()) {
        const char next = json.front();
        if (next == '"') {
            lastText = TakeQuoted(json);
        } else if (next == '/') {
            SkipComment(json);
        } else {
            if (next == '{') keysOfOpenObjects.emplace_back();
            if (next == '}') keysOfOpenObjects.pop_back();
            // In well-formed JSON a colon comes straight after its key, so `lastText` is that key.
            if (next == ':' && !keysOfOpenObjects.back().insert(lastText).second) return lastText;
            json.remove_prefix(1);
        }
    }
    return std::nullopt;
}
