#include "modes/pvp/tables/PVPConfigData.h"

#include "core/json/FindField.h"
#include "engine/base/Guard.h"

TABLE(PVPConfigDataManager);
TABLE(PVPBotConfigDataManager);

void PVPConfigDataManager::ParseRows(const JsonArray& jsonRows) {
    if (jsonRows.empty()) return;
    JsonObject tuning;
    ForEachRow(jsonRows, [&](const JsonObject& row) {
        tuning[QZUtils::LoadString(row, "Key")] = QZUtils::RequireField(row, "Value");
    });
    const auto read = [&](std::string_view key, int fallback) {
        Guarded(nullptr, "Reading db_PVPConfig.json", [&] { fallback = QZUtils::LoadInt(tuning, key, fallback); });
        return fallback;
    };
    values = {
        .maxWinStreak = read("max_win_streak", 5),
        .moveTrayPriorities = {read("MoveTrayPos1", 100), read("MoveTrayPos2", 200), read("MoveTrayPos3", 300)},
        .startPoints = read("start_points", 1000),
        .mostPointsAMatch = read("most_points_a_match", 48),
        .opponentCount = read("opponent_count", 5),
        .shield = read("shield_minutes", 120),
        .winStreakLasts = read("win_streak_minutes", 24 * 60),
    };
}

void PVPBotConfigData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "SSGroupID");
    RarityMin = QZUtils::LoadInt(row, "MinRarity");
    RarityMax = QZUtils::LoadInt(row, "MaxRarity");
    MaxLevel = QZUtils::LoadInt(row, "MaxLevel");
}

bool PVPBotConfigDataManager::IsValidForPVP(std::string_view ssGroupID, int rarity) const {
    const PVPBotConfigData* row = GetData(ssGroupID, AllowNull);
    return row && row->RarityMin <= rarity && rarity <= row->RarityMax;
}
