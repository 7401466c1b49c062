/*
 * Writes the finished lessons and the repeat counts as two entries of a save section, and reads
 * them back. Loading adds to what the object already holds: ids go through SetDone, and a count
 * replaces the one under the same key.
 */
#include "tutorial/rules/TutorialProgress.h"

#include <algorithm>

#include "core/json/FieldReaders.h"

namespace {

constexpr char doneKey[] = "TutorialsDone";
constexpr char repeatedKey[] = "TutorialsRepeated";

}  // namespace

JsonObject TutorialProgress::ToDict() const {
    return {{doneKey, boost::json::value_from(TutorialsDone)},
            {repeatedKey, boost::json::value_from(TutorialsRepeated)}};
}

void TutorialProgress::LoadFromDict(const JsonObject& section) {
    const JsonValue* done = section.if_contains(doneKey);
    // A missing entry or one of the wrong type gives null here, and its part of the load is passed
    // over.
    if (const JsonArray* ids = done ? done->if_array() : nullptr) {
        for (const JsonValue& id : *ids) {
            if (id.is_string()) SetDone(id.get_string(), true);
        }
    }
    const JsonValue* repeated = section.if_contains(repeatedKey);
    if (const JsonObject* counts = repeated ? repeated->if_object() : nullptr) {
        for (const auto& [key, value] : *counts) {
            if (int count = 0; QZUtils::TryLoadInt(count, *counts, key)) TutorialsRepeated[std::string(key)] = count;
        }
    }
}

bool TutorialProgress::IsDone(std::string_view blockId) const {
    return std::ranges::count(TutorialsDone, blockId) > 0;
}

void TutorialProgress::SetDone(std::string_view blockId, bool isDone) {
    // Stops a second entry for an id that is already listed.
    if (isDone == IsDone(blockId)) return;
    if (isDone)
        TutorialsDone.emplace_back(blockId);
    else
        std::erase(TutorialsDone, blockId);
}
