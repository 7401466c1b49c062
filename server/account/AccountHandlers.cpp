#include "core/time/ServerClock.h"
#include "net/protocol/AccountRecords.h"
#include "server/account/Account.h"
#include "server/account/Sessions.h"
#include "server/frame/Handlers.h"

SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, device TEXT UNIQUE);
    CREATE TABLE IF NOT EXISTS aliases (alias TEXT PRIMARY KEY, player TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS earlier_aliases (alias TEXT, player TEXT, PRIMARY KEY (alias, player)))");

namespace {

constexpr size_t longestId = 200;
constexpr int64_t firstPlayerId = 1001;

const std::string& CheckId(const std::string& id) {
    if (id.empty() || id.size() > longestId) Refuse(ErrorCode::BadRequest);
    return id;
}

const std::string& CheckAlias(const std::string& alias, LoginType type) {
    const bool hasKnownPrefix = alias.starts_with("fb_") || alias.starts_with("ai_");
    if (type != LoginType::SOCIAL || !hasKnownPrefix) Refuse(ErrorCode::BadRequest);
    return CheckId(alias);
}

std::optional<std::string> FindByDevice(Call& call, const std::string& deviceId) {
    return call.db.Find("SELECT id FROM accounts WHERE device = ?", {deviceId});
}

std::optional<std::string> FindByAlias(Call& call, const std::string& alias) {
    return call.db.Find("SELECT player FROM aliases WHERE alias = ?", {alias});
}

/// The log-in is then a request of the new player.
std::string CreateAccount(Call& call, const std::string& deviceId) {
    const std::optional<std::string> playerId =
        call.db.Find("INSERT INTO accounts SELECT coalesce(max(id) + 1, ?), ? FROM accounts RETURNING id",
                     {firstPlayerId, deviceId});
    call.playerId = playerId.value();
    call.State<Account>().createdAt = QZUtils::EpochTime();
    for (const Handlers::NewAccountHook hook : Handlers::GetNewAccountHooks()) hook(call);
    return call.playerId;
}

PreAuthRequest::Reply PreAuth(Call& call, const PreAuthRequest& request) {
    return {.nonce = Sessions::BeginHandshake(call.db, CheckId(request.deviceId))};
}
HANDLER(PreAuth);

LoginRequest::Reply Login(Call& call, const LoginRequest& request) {
    const std::optional<std::string> byAlias = FindByAlias(call, request.aliasId);
    const std::optional<std::string> known = byAlias ? byAlias : FindByDevice(call, request.deviceId);
    const std::string playerId = known ? *known : CreateAccount(call, request.deviceId);
    return {.authMethod = byAlias ? "fb" : "device",
            .userId = playerId,
            .sessionToken = Sessions::Open(call.db, request.deviceId, playerId),
            .isNew = !known};
}
HANDLER(Login);

CheckAuthRequest::Reply CheckAuth(Call& call, const CheckAuthRequest& request) {
    const std::optional<std::string> holder = FindByAlias(call, CheckAlias(request.connectId, request.loginType));
    return {.isNew = !holder, .userId = holder == call.playerId ? call.playerId : ""};
}
HANDLER(CheckAuth);

void ConnectAuth(Call& call, const ConnectAuthRequest& request) {
    const std::string& alias = CheckAlias(request.connectId, request.loginType);
    if (FindByAlias(call, alias).value_or(call.playerId) != call.playerId) Refuse(ErrorCode::NotOwned);
    call.db.Run("REPLACE INTO aliases VALUES (?, ?)", {alias, call.playerId});
}
HANDLER(ConnectAuth);

// The player who had the alias may have no other way back, so he gets it again when it is free.
void RemapAuth(Call& call, const RemapAuthRequest& request) {
    const std::string& alias = CheckAlias(request.connectId, request.loginType);
    call.db.Run("REPLACE INTO earlier_aliases SELECT * FROM aliases WHERE alias = ?", {alias});
    call.db.Run("DELETE FROM earlier_aliases WHERE alias = ? AND player = ?", {alias, call.playerId});
    call.db.Run("REPLACE INTO aliases VALUES (?, ?)", {alias, call.playerId});
}
HANDLER(RemapAuth);

void FreeAlias(Database& db, const std::string& alias) {
    db.Run("DELETE FROM aliases WHERE alias = ?", {alias});
    db.Run("INSERT INTO aliases SELECT * FROM earlier_aliases WHERE alias = ? ORDER BY rowid DESC LIMIT 1", {alias});
    db.Run("DELETE FROM earlier_aliases WHERE (alias, player) IN (SELECT * FROM aliases)", {});
}

DisconnectAuthRequest::Reply DisconnectAuth(Call& call, const DisconnectAuthRequest& request) {
    const std::string& alias = CheckAlias(request.connectId, request.loginType);
    if (FindByAlias(call, alias) != call.playerId) Refuse(ErrorCode::NotOwned);
    const std::string ownPlayer = FindByDevice(call, Sessions::GetDevice(call.db, call.playerId)).value_or("");
    if (ownPlayer == call.playerId) FreeAlias(call.db, alias);
    return {.userId = ownPlayer};
}
HANDLER(DisconnectAuth);

void ReportPlatformId(Call& call, const ReportPlatformIdRequest& request) {
    Account& account = call.State<Account>();
    if (!request.gcId.empty()) account.gcId = CheckId(request.gcId);
    if (!request.gpsId.empty()) account.gpsId = CheckId(request.gpsId);
}
HANDLER(ReportPlatformId);

void UpdateChat(Call& call, const UpdateChatRequest& request) {
    call.State<Account>().globalChatId = CheckId(request.globalChatId);
}
HANDLER(UpdateChat);

}  // namespace
