#include "server/realtime/Presence.h"

#include "core/time/ServerClock.h"
#include "server/frame/Database.h"

SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS presence (player TEXT PRIMARY KEY, is_online INTEGER NOT NULL, time INTEGER NOT NULL))");

int64_t Presence::GetLastOnline(Database& db, std::string_view playerId) {
    const auto time =
        db.Find("SELECT CASE WHEN is_online THEN 0 ELSE time END FROM presence WHERE player = ?", {playerId});
    return time ? std::stoll(*time) : -1;
}

void Presence::Note(Database& db, std::string_view playerId, bool isOnline) {
    db.Run("REPLACE INTO presence VALUES (?, ?, ?)", {playerId, int64_t{isOnline}, QZUtils::EpochTime()});
}

void Presence::Reset(Database& db) {
    db.Run("UPDATE presence SET is_online = 0, time = ? WHERE is_online", {QZUtils::EpochTime()});
}
