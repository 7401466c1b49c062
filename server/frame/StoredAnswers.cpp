#include "server/frame/StoredAnswers.h"

#include <fmt/core.h>

#include "core/time/ServerClock.h"

// No game outlasts the start of its server, so the answers of the older table have nobody left to ask for them.
SCHEMA(R"(
    DROP TABLE IF EXISTS stored_answers;
    CREATE TABLE IF NOT EXISTS answers (
        id INTEGER PRIMARY KEY, key TEXT NOT NULL, time INTEGER NOT NULL, request TEXT NOT NULL, body TEXT NOT NULL))");

namespace {

/// A game may wait this long, by the device's clock, before it retries a request.
constexpr std::chrono::days keptFor{14};

std::string MakeKey(std::string_view playerId, std::string_view nonce) {
    return fmt::format("{}/{}", playerId, nonce);
}

}  // namespace

StoredAnswers::StoredAnswers(Database& db) : db(db) {
    db.Run("DELETE FROM answers WHERE time < ?", {QZUtils::EpochTime(QZUtils::DeviceTimeUtc() - keptFor)});
    for (const Database::Row& row : db.Run("SELECT key, id FROM answers")) rowsByKey[row[0]] = std::stoll(row[1]);
}

std::optional<StoredAnswers::Answer> StoredAnswers::Find(std::string_view playerId, std::string_view nonce) const {
    const auto row = rowsByKey.find(MakeKey(playerId, nonce));
    if (row == rowsByKey.end()) return std::nullopt;
    const std::vector<Database::Row> found =
        db.Run("SELECT request, body FROM answers WHERE id = ? AND key = ?", {row->second, row->first});
    return found.empty() ? std::nullopt : std::optional(Answer{found[0][0], found[0][1]});
}

void StoredAnswers::Add(std::string_view playerId, std::string_view nonce, const Answer& answer) {
    std::string key = MakeKey(playerId, nonce);
    db.Run("INSERT INTO answers VALUES (NULL, ?, ?, ?, ?)",
           {key, QZUtils::EpochTime(QZUtils::DeviceTimeUtc()), answer.request, answer.body});
    rowsByKey[std::move(key)] = db.GetLastRowId();
}
