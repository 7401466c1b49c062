#pragma once

#include "modes/pve/GRPVEProgressionData.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/StoreSaveData.h"
#include "story/compendium/GRCompendiumData.h"

struct GRTournamentData {
    std::string CurrentLeague;
};

/// The save tree: all that the client alone knows of the player. It travels as one JSON text of ten sections.
class PlayerSaveData {
public:
    GRPlayerData PlayerData;
    GRResourceData ResourcesData;
    GRTournamentData TournamentData;
    GRMultiplayerData MultiplayerData;
    GRPVEProgressionData PVEProgressionData;
    GRCompendiumData CompendiumData;
    // `WinStreakManager` and `RBEManager` read and write these two sections as records of their own.
    JsonObject WinStreakSaveData;
    JsonObject RBEEventSaveData;
    PiggyBankSaveData PiggyBank;
    RotatingStoreSaveData RotatingStore;

    PlayerSaveData();

    /// Gives the tree the values of a player who starts now.
    void InitNewSaveFile();
    std::string Serialize();
    /// Reads each section by itself: one that cannot be read keeps its defaults, and is written back as
    /// "<name>.unreadable". An empty text reads nothing, and one that is no JSON object throws.
    void Deserialize(std::string_view text);

private:
    void LoadFromDict(const JsonObject& save);
    void ReadSection(const JsonObject& save, std::string_view key, const std::function<void(const JsonObject&)>& read);
    template <class Record>
    void ReadSection(const JsonObject& save, std::string_view key, Record& record);

    /// The sections that another version of the game has added, and those that could not be read. They are written
    /// back behind the others.
    JsonObject unknownSections;
};
