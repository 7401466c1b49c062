#include "battle/level/controller/TempPlayer.h"

#include <fmt/core.h>

#include "battle/level/rules/tables/PowerupData.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"

namespace {

// Each of these is followed by the entry's number. Without one, `countKey` tells how many entries there are.
constexpr std::string_view idKey = "powerupID";
constexpr std::string_view countKey = "powerupCount";
constexpr std::string_view selectedIdKey = "selectedPreGamePowerupID";
constexpr std::string_view selectedCountKey = "selectedPreGamePowerupCount";

constexpr int startingCount = 3;
constexpr std::string_view startingPowerups[] = {"POWERUP_TILEDESTROY",        "POWERUP_ROWDESTROY",
                                                 "POWERUP_COLUMNDESTROY",      "POWERUP_SHUFFLE",
                                                 "POWERUP_PREGAME_+3MOVES",    "POWERUP_PREGAME_STARBOOST",
                                                 "POWERUP_PREGAME_POWERBOOST", "POWERUP_PREGAME_SHARDCAPTURE"};

std::string Numbered(std::string_view key, int number) {
    return fmt::format("{}{}", key, number);
}

bool IsKnown(std::string_view id) {
    return PowerupDataManager::Instance().ContainsKey(id);
}

std::vector<std::string> KeepThose(std::vector<std::string> ids, bool PowerupData::*flag) {
    std::erase_if(ids, [&](const std::string& id) {
        return !IsKnown(id) || !(PowerupDataManager::Instance().GetData(id)->*flag);
    });
    return ids;
}

}  // namespace

TempPlayer& TempPlayer::Instance() {
    return WorldService<TempPlayer>();
}

void TempPlayer::Load() {
    powerupInventory.clear();
    int entry = 0;
    for (; entry < Preferences::GetInt(countKey); ++entry) {
        if (!Preferences::HasKey(Numbered(idKey, entry)) || !Preferences::HasKey(Numbered(countKey, entry))) break;
        const std::string id = Preferences::GetString(Numbered(idKey, entry));
        if (IsKnown(id)) SetPowerupCount(id, Preferences::GetInt(Numbered(countKey, entry)));
    }
    if (entry == 0) {
        for (const std::string_view id : startingPowerups) SetPowerupCount(id, startingCount);
    }

    selectedPreGamePowerupIDs.clear();
    for (entry = 0; entry < Preferences::GetInt(selectedCountKey); ++entry) {
        if (!Preferences::HasKey(Numbered(selectedIdKey, entry))) break;
        const std::string id = Preferences::GetString(Numbered(selectedIdKey, entry));
        if (IsKnown(id)) selectedPreGamePowerupIDs.push_back(id);
    }
}

void TempPlayer::Save() const {
    int entry = 0;
    for (const Stock& stock : powerupInventory) {
        Preferences::SetString(Numbered(idKey, entry), stock.id);
        Preferences::SetInt(Numbered(countKey, entry++), stock.count);
    }
    Preferences::SetInt(countKey, entry);

    entry = 0;
    for (const std::string& id : selectedPreGamePowerupIDs)
        Preferences::SetString(Numbered(selectedIdKey, entry++), id);
    Preferences::SetInt(selectedCountKey, entry);
}

void TempPlayer::Reset() {
    // The numbered entries are never read without their counts.
    Preferences::DeleteKey(countKey);
    Preferences::DeleteKey(selectedCountKey);
    Load();
    Save();
}

std::vector<std::string> TempPlayer::GetPowerupIDs() const {
    std::vector<std::string> ids;
    for (const Stock& stock : powerupInventory) ids.push_back(stock.id);
    return ids;
}

std::vector<std::string> TempPlayer::GetPreGamePowerupIDs() const {
    return KeepThose(GetPowerupIDs(), &PowerupData::PreGame);
}

std::vector<std::string> TempPlayer::GetInGamePowerupIDs() const {
    return KeepThose(GetPowerupIDs(), &PowerupData::InGame);
}

int TempPlayer::GetPowerupCount(std::string_view powerupID) const {
    const auto stock = std::ranges::find(powerupInventory, powerupID, &Stock::id);
    return stock == powerupInventory.end() ? -1 : stock->count;
}

void TempPlayer::SetPowerupCount(std::string_view powerupID, int count) {
    auto stock = std::ranges::find(powerupInventory, powerupID, &Stock::id);
    if (stock == powerupInventory.end()) stock = powerupInventory.insert(stock, {std::string(powerupID), 0});
    stock->count = std::max(count, 0);
}

void TempPlayer::AddPowerup(std::string_view powerupID, int count) {
    SetPowerupCount(powerupID, std::max(GetPowerupCount(powerupID), 0) + count);
}

void TempPlayer::RemovePowerup(std::string_view powerupID) {
    std::erase_if(powerupInventory, [&](const Stock& stock) { return stock.id == powerupID; });
}

bool TempPlayer::IsPreGamePowerupSelected(std::string_view powerupID) const {
    return std::ranges::count(selectedPreGamePowerupIDs, powerupID) > 0;
}

void TempPlayer::SelectPreGamePowerup(std::string_view powerupID, bool selected) {
    if (!selected) std::erase(selectedPreGamePowerupIDs, powerupID);
    if (selected && !IsPreGamePowerupSelected(powerupID)) selectedPreGamePowerupIDs.emplace_back(powerupID);
}
