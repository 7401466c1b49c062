#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Database;

/// What was said on the channels: the last 1000 messages of each. They are written within the request's transaction, so
/// a refused request has said nothing.
namespace ChannelLog {

struct Entry {
    int64_t token = 0;
    std::string channel;
    /// JSON.
    std::string payload;
};

/// A new token. They rise with each message and each reply, so a client knows which of two is the newer one.
int64_t TakeToken(Database& db);

void Add(Database& db, std::string_view channel, std::string_view payload);

/// False if surely no message is newer than the one with this token.
bool MayHaveNews(int64_t token);

/// The token of the newest message, or 0.
int64_t GetLastToken(Database& db);
/// Of all channels, the oldest first.
std::vector<Entry> ReadAfter(Database& db, int64_t token);
std::vector<Entry> ReadAfter(Database& db, std::string_view channel, int64_t token);
/// The last `count` messages before `token`, the oldest first.
std::vector<Entry> ReadBefore(Database& db, std::string_view channel, int64_t token, int count);

}  // namespace ChannelLog
