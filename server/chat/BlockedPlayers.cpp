/*
 * Keeps a table of who has blocked whom, copied from the players' saves, and answers from it who
 * should not get a message. Update writes a player's rows when his list has changed. FindDeaf
 * reads the author from a chat message and asks FindBlockers for those who blocked him.
 */
#include "server/chat/BlockedPlayers.h"

#include "server/frame/Call.h"
#include "social/chat/protocol/ChatEntryInfo.h"

// The primary key serves the search by blocked player, the index the search by the one who blocks.
SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS blocked_players (
        blocked TEXT, player TEXT, PRIMARY KEY (blocked, player)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS blocked_by_player ON blocked_players (player))");

namespace {

std::set<std::string> ReadColumn(const std::vector<Database::Row>& rows) {
    std::set<std::string> column;
    for (const Database::Row& row : rows) column.insert(row[0]);
    return column;
}

bool IsSaidByPlayer(ChatEntryInfo::EType type) {
    using enum ChatEntryInfo::EType;
    return type == Chat || type == FactionFeud_Chat || type == TrainerBuilds_v2;
}

}  // namespace

void BlockedPlayers::Update(Call& call, const JsonValue& save) {
    boost::system::error_code error;
    const JsonValue* ids = save.find_pointer("/PlayerData/BlockedUsers_uuid", error);
    // A save without the list leaves the stored rows as they are, while an empty list clears them.
    if (!ids || !ids->is_array()) return;
    // A set, since an id listed twice would violate the primary key.
    std::set<std::string> blocked;
    for (const JsonValue& id : ids->get_array()) {
        if (id.is_string()) blocked.emplace(id.get_string());
    }
    const auto known = ReadColumn(call.db.Run("SELECT blocked FROM blocked_players WHERE player = ?", {call.playerId}));
    if (blocked == known) return;
    call.db.Run("DELETE FROM blocked_players WHERE player = ?", {call.playerId});
    for (const std::string& id : blocked) call.db.Run("INSERT INTO blocked_players VALUES (?, ?)", {id, call.playerId});
}

std::set<std::string> BlockedPlayers::FindBlockers(Database& db, const std::string& playerId) {
    return ReadColumn(db.Run("SELECT player FROM blocked_players WHERE blocked = ?", {playerId}));
}

std::set<std::string> BlockedPlayers::FindDeaf(Database& db, const std::string& payload) {
    // Other messages are lists.
    if (!payload.starts_with('{')) return {};
    ChatEntryInfo entry;
    entry.Deserialize(ParseJsonOrThrow(payload).as_object(), {});
    return IsSaidByPlayer(entry.Type) ? FindBlockers(db, entry.UDID) : std::set<std::string>();
}
