#include "content/KeyLookups.h"

#include "core/json/FindField.h"

namespace {

thread_local KeyLookups* observer = nullptr;

}  // namespace

KeyLookups::KeyLookups() {
    observer = this;
}

KeyLookups::~KeyLookups() {
    observer = nullptr;
}

// Within this program, this takes the place of the game's own definition, which is weak.
const JsonValue* QZUtils::FindField(const JsonObject& object, std::string_view key) {
    if (observer) observer->keys.emplace(key);
    return object.if_contains(key);
}
