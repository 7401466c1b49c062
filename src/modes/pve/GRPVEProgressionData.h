#pragma once

#include <string>
#include <vector>

#include "core/json/Json.h"

/// The campaign's section of the save.
struct GRPVEProgressionData {
    /// The ids of the posters that the player has ever been rewarded.
    std::vector<std::string> AlreadyCollectedItems;
    std::vector<std::string> viewedPopupTips;
    std::string LastActiveQuest;

    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);

private:
    /// The section as it was read. What the story and the tutorial keep in it is written back unchanged.
    JsonObject stored;
};
