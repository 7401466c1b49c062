#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/json/Json.h"

/// Which lessons the player has had. It is part of his save.
class TutorialProgress {
public:
    TutorialProgress() = default;
    /// What cannot be read is left out.
    explicit TutorialProgress(const JsonObject& section);
    void WriteTo(JsonObject& section) const;

    bool IsDone(std::string_view blockId) const;
    void SetDone(std::string_view blockId, bool isDone);

    /// The ids of the lessons that are complete, also of those that the table no longer has.
    std::vector<std::string> TutorialsDone;
    /// How often a lesson was repeated, by the id of the lesson followed by that of its first step.
    std::map<std::string, int, std::less<>> TutorialsRepeated;
};
