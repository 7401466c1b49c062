#include "content/KeyLookups.h"

#include <algorithm>

#include "core/json/Json.h"

namespace {

thread_local KeyLookups* observer = nullptr;

}  // namespace

KeyLookups::KeyLookups() {
    observer = this;
}

KeyLookups::~KeyLookups() {
    observer = nullptr;
}

// Within this program, these three take the place of the shared library's own. All field readers end here, so none of
// them needs a hook for a test.

JsonObject::const_iterator JsonObject::find(boost::json::string_view key) const noexcept {
    if (observer) observer->keys.emplace(key);
    return std::find_if(begin(), end(), [&](const auto& member) { return member.key() == key; });
}

const JsonValue* JsonObject::if_contains(boost::json::string_view key) const noexcept {
    const auto found = find(key);
    return found == end() ? nullptr : &found->value();
}

bool JsonObject::contains(boost::json::string_view key) const noexcept {
    return find(key) != end();
}
