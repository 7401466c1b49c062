/*
 * Runs a GameServer inside the test and plays its client: a record becomes a request, the server
 * handles it in a direct call, and the reply is parsed into an envelope. `Build` takes session
 * token and nonce from `player`, so whoever stands there is the sender. The clock is held before
 * the server starts, and the first login needs a running server.
 */
#include "server/HandlerTest.h"

#include "core/tables/ContentFolder.h"
#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "engine/base/Log.h"
#include "net/protocol/AccountRecords.h"
#include "net/protocol/TestRecords.h"
#include "server/GameServer.h"

HandlerTest::HandlerTest() : clock(QZUtils::HoldDeviceClock([this] { return now; })) {
    Restart();
    player = LogIn("first-device");
}

HandlerTest::~HandlerTest() = default;

void HandlerTest::Restart() {
    // The old server's config is copied before `reset` destroys it, so a restart keeps the same
    // keys and folder.
    ServerConfig config =
        server ? server->config : ServerConfig::Load(folder.GetPath(), ContentFolder::Demo().GetRoot());
    config.hasTestControls = true;
    // Without this the old server would still be alive while the new one opens the same folder.
    server.reset();
    server = std::make_unique<GameServer>(config);
}

HandlerTest::Player HandlerTest::LogIn(std::string deviceId, std::string aliasId) {
    // The login must be signed with the nonce of the pre-authentication, so a player who has only
    // that nonce stands in until the reply is there.
    const Player before = std::exchange(player, {.nonce = Ask(PreAuthRequest{deviceId}).nonce});
    const LoginRequest::Reply reply = Ask(LoginRequest{.deviceId = deviceId, .aliasId = aliasId});
    // Puts the earlier player back and keeps the nonce. The caller changes sender only by
    // assigning the result.
    return {.id = reply.userId, .sessionToken = reply.sessionToken, .nonce = std::exchange(player, before).nonce};
}

void HandlerTest::Give(std::string itemId, int amount) {
    Ask(GiveRequest{player.id, std::move(itemId), amount});
}

void HandlerTest::AsHandler(const std::function<void(Call&)>& work) {
    Call call(server->db, server->config, player.id);
    work(call);
    call.Finish();
}

IncomingRequest HandlerTest::Build(std::string_view path, RequestAccess access, RequestForm form) const {
    const std::string target = '/' + std::string(path);
    if (access == RequestAccess::Open) {
        return {.method = "GET",
                .target = target + '?' + form.Encode(),
                .headers = {{"cookie", "session=" + player.sessionToken}}};
    }
    // A fresh id for each build, so posting one record twice makes two different requests.
    form.fields[RequestForm::nonceKey] = NewGuid();
    form.Sign(server->config.signingKey, access == RequestAccess::Key ? "" : player.nonce);
    return {"POST", target, {{WireHeader::sessionToken, player.sessionToken}}, form.Encode()};
}

OutgoingReply HandlerTest::Handle(const IncomingRequest& request) {
    return server->Handle(request);
}

Envelope HandlerTest::Open(const OutgoingReply& reply) {
    std::optional<Envelope> envelope = Envelope::Parse(reply.body);
    if (reply.status != 200 || !envelope) Throw("The server answered {} {}", reply.status, reply.body);
    return std::move(*envelope);
}

Envelope HandlerTest::Accept(Envelope reply) {
    // Refusals arrive with status 200 and a negative code. A test that expects one uses `Post`,
    // which leaves out this step.
    if (reply.GetErrorCode() < 0) Throw("The server refused with {}", reply.GetErrorCode());
    return reply;
}
