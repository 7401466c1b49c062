#include "server/frame/StoredAnswers.h"

#include <fmt/core.h>

#include "core/time/ServerClock.h"

SCHEMA(R"(CREATE TABLE IF NOT EXISTS stored_answers (
    id INTEGER PRIMARY KEY, key TEXT NOT NULL, time INTEGER NOT NULL, body TEXT NOT NULL))");

namespace {

/// A game may wait this long, by the device's clock, before it retries a request.
constexpr std::chrono::days keptFor{14};

std::string MakeKey(std::string_view playerId, std::string_view nonce) {
    return fmt::format("{}/{}", playerId, nonce);
}

}  // namespace

StoredAnswers::StoredAnswers(Database& db) : db(db) {
    db.Run("DELETE FROM stored_answers WHERE time < ?", {QZUtils::EpochTime(QZUtils::DeviceTimeUtc() - keptFor)});
    for (const Database::Row& row : db.Run("SELECT key, id FROM stored_answers"))
        rowsByKey[row[0]] = std::stoll(row[1]);
}

std::optional<std::string> StoredAnswers::Find(std::string_view playerId, std::string_view nonce) const {
    const auto row = rowsByKey.find(MakeKey(playerId, nonce));
    if (row == rowsByKey.end()) return std::nullopt;
    return db.Find("SELECT body FROM stored_answers WHERE id = ? AND key = ?", {row->second, row->first});
}

void StoredAnswers::Add(std::string_view playerId, std::string_view nonce, std::string_view body) {
    std::string key = MakeKey(playerId, nonce);
    db.Run("INSERT INTO stored_answers VALUES (NULL, ?, ?, ?)",
           {key, QZUtils::EpochTime(QZUtils::DeviceTimeUtc()), body});
    rowsByKey[std::move(key)] = db.GetLastRowId();
}
