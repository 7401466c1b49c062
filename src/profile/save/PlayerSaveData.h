#pragma once

#include "modes/pve/GRPVEProgressionData.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/StoreSaveData.h"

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
    // No feature owns these three sections yet, so they are written back as they were read.
    JsonObject CompendiumData;
    JsonObject WinStreakSaveData;
    JsonObject RBEEventSaveData;
    PiggyBankSaveData PiggyBank;
    RotatingStoreSaveData RotatingStore;

    PlayerSaveData();

    /// Gives the tree the values of a player who starts now.
    void InitNewSaveFile();
    std::string Serialize();
    /// An empty text reads nothing. Throws for a text that is no save; the sections before the fault stay read.
    void Deserialize(std::string_view text);

private:
    void LoadFromDict(const JsonObject& save);

    /// The sections that another version of the game has added. They are written back behind the others.
    JsonObject unknownSections;
};
