#include "server/frame/ChannelLog.h"

#include <algorithm>

#include "core/time/ServerClock.h"
#include "net/protocol/RealtimeRecords.h"
#include "server/frame/Database.h"

SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS channel_messages (
        token INTEGER PRIMARY KEY, channel TEXT NOT NULL, payload TEXT NOT NULL);
    CREATE INDEX IF NOT EXISTS messages_by_channel ON channel_messages (channel, token))");

namespace {

constexpr int mostPerChannel = 1000;

/// The token of the last message, also if its request was refused after all.
int64_t lastAdded = 0;

std::vector<ChannelLog::Entry> ReadEntries(const std::vector<Database::Row>& rows) {
    std::vector<ChannelLog::Entry> entries;
    for (const Database::Row& row : rows) entries.push_back({std::stoll(row[0]), row[1], row[2]});
    return entries;
}

}  // namespace

int64_t ChannelLog::TakeToken(Database& db) {
    static int64_t last = 0;
    const int64_t now = QZUtils::EpochTimeMillis() * ChannelMessage::tokensPerMillisecond;
    return last = std::max({now, last + 1, GetLastToken(db) + 1});
}

void ChannelLog::Add(Database& db, std::string_view channel, std::string_view payload) {
    lastAdded = TakeToken(db);
    db.Run("INSERT INTO channel_messages VALUES (?, ?, ?)", {lastAdded, channel, payload});
    db.Run(
        "DELETE FROM channel_messages WHERE channel = ?1 AND token <= "
        "(SELECT token FROM channel_messages WHERE channel = ?1 ORDER BY token DESC LIMIT 1 OFFSET ?2)",
        {channel, mostPerChannel});
}

bool ChannelLog::MayHaveNews(int64_t token) {
    return lastAdded > token;
}

int64_t ChannelLog::GetLastToken(Database& db) {
    return std::stoll(db.Find("SELECT coalesce(max(token), 0) FROM channel_messages").value());
}

std::vector<ChannelLog::Entry> ChannelLog::ReadAfter(Database& db, int64_t token) {
    return ReadEntries(
        db.Run("SELECT token, channel, payload FROM channel_messages WHERE token > ? ORDER BY token", {token}));
}

std::vector<ChannelLog::Entry> ChannelLog::ReadAfter(Database& db, std::string_view channel, int64_t token) {
    return ReadEntries(
        db.Run("SELECT token, channel, payload FROM channel_messages WHERE channel = ? AND token > ? ORDER BY token",
               {channel, token}));
}

std::vector<ChannelLog::Entry> ChannelLog::ReadBefore(Database& db, std::string_view channel, int64_t token,
                                                      int count) {
    std::vector<Entry> entries = ReadEntries(db.Run(
        "SELECT token, channel, payload FROM channel_messages WHERE channel = ? AND token < ? ORDER BY token DESC "
        "LIMIT ?",
        {channel, token, count}));
    std::ranges::reverse(entries);
    return entries;
}
