#include "content/KeyLookups.h"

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

// Within this program, these three take the place of the shared library's own, and search as those do. All field
// readers end here, so none of them needs a hook for a test.

JsonObject::const_iterator JsonObject::find(boost::json::string_view key) const noexcept {
    if (observer) observer->keys.emplace(key);
    const auto* found = empty() ? nullptr : boost::json::detail::find_in_object(*this, key).first;
    return found ? found : end();
}

const JsonValue* JsonObject::if_contains(boost::json::string_view key) const noexcept {
    const auto found = find(key);
    return found == end() ? nullptr : &found->value();
}

bool JsonObject::contains(boost::json::string_view key) const noexcept {
    return find(key) != end();
}
