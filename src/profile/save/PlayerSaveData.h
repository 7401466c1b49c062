#pragma once

#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/save/SavePart.h"

/// The save tree: all that the client alone knows of the player. It travels as one JSON text, an object of sections.
class PlayerSaveData {
public:
    GRPlayerData PlayerData;
    GRResourceData ResourcesData;
    /// Those of the features, which reach them with `Saved`.
    const std::vector<std::unique_ptr<SavePart>> Parts = SavePart::MakeAll();

    /// Gives the tree the values of a player who starts now.
    void InitNewSaveFile();
    std::string Serialize();
    /// Reads each part by itself: one that cannot be read keeps its defaults, and its section is also written back as
    /// "<name>.unreadable". An empty text reads nothing, and one that is no JSON object throws.
    void Deserialize(std::string_view text);

private:
    void LoadFromDict(const JsonObject& save);
    void ReadSection(const JsonObject& save, std::string_view key, const std::function<void(const JsonValue&)>& read);

    /// Sections that this program does not know, and those that could not be read. They are written back.
    JsonObject kept;
};
