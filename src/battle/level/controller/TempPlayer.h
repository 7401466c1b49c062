#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The power-ups that are counted on the device, and those of them that the player has chosen for the next level.
/// They serve while the gate of consumable boosts is off. Whoever changes something calls `Save`.
class TempPlayer {
public:
    /// They are in the order in which they were chosen.
    std::vector<std::string> selectedPreGamePowerupIDs;

    /// It is loaded on first use, which must be after the tables.
    static TempPlayer& Instance();

    TempPlayer() { Load(); }

    void Load();
    void Save() const;
    /// Goes back to what a new player has.
    void Reset();

    std::vector<std::string> GetPowerupIDs() const;
    std::vector<std::string> GetPreGamePowerupIDs() const;
    std::vector<std::string> GetInGamePowerupIDs() const;
    /// It is -1 for a power-up that the player never had.
    int GetPowerupCount(std::string_view powerupID) const;
    /// A count never goes below 0.
    void SetPowerupCount(std::string_view powerupID, int count);
    void AddPowerup(std::string_view powerupID, int count);
    void RemovePowerup(std::string_view powerupID);

    bool IsPreGamePowerupSelected(std::string_view powerupID) const;
    void SelectPreGamePowerup(std::string_view powerupID, bool selected);

private:
    struct Stock {
        std::string id;
        int count;
    };

    /// They are in the order of the buttons.
    std::vector<Stock> powerupInventory;
};
