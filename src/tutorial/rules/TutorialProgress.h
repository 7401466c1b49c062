#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/json/Json.h"

/// Which lessons the player has had. It is part of his save.
class TutorialProgress {
public:
    /// It shares the campaign's section.
    static constexpr std::string_view saveKey = "PVEProgressionData";

    JsonObject ToDict() const;
    /// What cannot be read is left out.
    void LoadFromDict(const JsonObject& section);

    bool IsDone(std::string_view blockId) const;
    void SetDone(std::string_view blockId, bool isDone);

    /// The ids of the lessons that are complete, also of those that the table no longer has.
    std::vector<std::string> TutorialsDone;
    /// How often a lesson was repeated, by the id of the lesson followed by that of its first step.
    std::map<std::string, int, std::less<>> TutorialsRepeated;
};
