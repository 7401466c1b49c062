#pragma once

#include <cstdint>
#include <string_view>

class Database;

/// When each player was last in the game. An open socket counts as being there.
namespace Presence {

/// 0 for a player who is in the game now; else in Unix seconds, and negative for one who never was.
int64_t GetLastOnline(Database& db, std::string_view playerId);

/// For the sockets.
void Note(Database& db, std::string_view playerId, bool isOnline);
/// Nobody has a socket when the server starts, and whoever had one comes back soon.
void Reset(Database& db);

}  // namespace Presence
