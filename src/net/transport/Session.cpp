/*
 * Logs a player in and loads the server's settings into the shared session. Login clears the old
 * identity, fetches a nonce with a handshake, and then sends the log-in itself. Ops read the nonce
 * and token from here when their requests are built, so these fields affect other requests as soon
 * as they are set.
 */
#include "net/transport/Session.h"

#include "core/codecs/XorCrypto.h"
#include "core/json/FieldReaders.h"
#include "net/protocol/AccountRecords.h"
#include "net/transport/JVSettings.h"
#include "net/transport/QZServerOp.h"

COMPONENT(Session);

Routine Session::Login(LoginRequest request) {
    player = {};
    sessionToken.clear();

    const auto handshake = MakeOp(PreAuthRequest{request.deviceId});
    handshake->tellsRefusal = false;
    co_await handshake->Send();
    if (!handshake->succeeded) co_return;
    // Must be stored before the log-in is sent, because signing reads it from the session.
    nonce = handshake->reply.nonce;

    const auto login = MakeOp(request);
    login->tellsRefusal = false;
    co_await login->Send();
    const LoginRequest::Reply& reply = login->reply;
    // A successful reply without a user id also counts as not logged in: the token stays empty.
    if (!login->succeeded || reply.userId.empty()) co_return;
    player = {.playerId = reply.userId, .isNew = reply.isNew};
    authMethod = reply.authMethod;
    countryCode = reply.countryCode;
    sessionToken = reply.sessionToken;
}

Routine Session::LoadServerSettings() {
    const auto op = MakeOp(GetServerSettingsRequest{});
    op->tellsRefusal = false;
    co_await op->Send();
    serverSettings = op->reply.settings;
    serverSettingsLoaded = op->succeeded;
}

std::string Session::GetScrambledSetting(std::string_view key) const {
    const std::string scrambled = QZUtils::LoadString(serverSettings, key, "");
    return scrambled.empty() ? "" : XorCrypto(JVSettings::xorServerKey).Decrypt(scrambled);
}
