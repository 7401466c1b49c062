#include "server/account/Sessions.h"

#include "net/protocol/RequestForm.h"
#include "server/frame/Database.h"
#include "server/frame/Handlers.h"
#include "server/frame/ServerConfig.h"

SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS handshakes (device TEXT PRIMARY KEY, nonce TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, player TEXT UNIQUE, nonce TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS replaced_sessions (token TEXT PRIMARY KEY))");

namespace {

// When a server starts, hardly any game still has an older session.
void ForgetReplacedSessions(Call& call) {
    call.db.Run("DELETE FROM replaced_sessions");
}
ON_START(ForgetReplacedSessions);

}  // namespace

std::optional<Sessions::Caller> Sessions::Identify(Database& db, RequestAccess access, const RequestForm& form,
                                                   std::string_view sessionToken) {
    if (access == RequestAccess::Open || access == RequestAccess::Key) return Caller{};
    const std::vector<Database::Row> rows =
        access == RequestAccess::Handshake
            ? db.Run("SELECT '', nonce FROM handshakes WHERE device = ?", {form.Get("device_id")})
            : db.Run("SELECT player, nonce FROM sessions WHERE token = ?", {sessionToken});
    if (rows.empty()) return std::nullopt;
    return Caller{.playerId = rows[0][0], .nonce = rows[0][1]};
}

std::string Sessions::BeginHandshake(Database& db, std::string_view deviceId) {
    const std::string nonce = ServerConfig::NewSecret();
    db.Run("REPLACE INTO handshakes VALUES (?, ?)", {deviceId, nonce});
    return nonce;
}

std::string Sessions::Open(Database& db, std::string_view deviceId, std::string_view playerId) {
    const std::string token = ServerConfig::NewSecret();
    db.Run("INSERT INTO replaced_sessions SELECT token FROM sessions WHERE player = ?", {playerId});
    db.Run("REPLACE INTO sessions SELECT ?, ?, nonce FROM handshakes WHERE device = ?", {token, playerId, deviceId});
    return token;
}

bool Sessions::WasReplaced(Database& db, std::string_view sessionToken) {
    return db.Find("SELECT 1 FROM replaced_sessions WHERE token = ?", {sessionToken}).has_value();
}

std::string Sessions::GetDevice(Database& db, std::string_view playerId) {
    return db.Find("SELECT device FROM handshakes JOIN sessions USING (nonce) WHERE player = ?", {playerId})
        .value_or("");
}
