/*
 * Gives a run its own server, either in a temporary folder for tests or in a given one for
 * development, and lets the game control it through signed requests. Starting it also points
 * JVSettings at it, which Post relies on for the address and the key. The object registers itself
 * as the current one, and Get and Exists look there.
 */
#include "net/transport/PrivateServer.h"

#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "net/api/MessageToken.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/TestClock.h"
#include "net/transport/JVSettings.h"
#include "net/transport/Session.h"
#include "net/transport/WebCall.h"

namespace {

PrivateServer* current = nullptr;
Hold heldClock;

/// The device's clock moves with the game, and each request takes the server's clock along.
Hold HoldClock() {
    return QZUtils::HoldDeviceClock([] {
        const std::chrono::duration<double> played(World::GetClock().GetRealTime());
        return firstMorning + std::chrono::floor<TimeSpan>(played);
    });
}

}  // namespace

PrivateServer::PrivateServer()
    : temporaryFolder(std::in_place), process(temporaryFolder->GetPath(), LocalServer::Use::Test) {
    heldClock = HoldClock();
    Start();
    MoveClock({});  // The cast has been there before the player.
    // Set last, so that Get does not find an object whose start has thrown.
    current = this;
}

PrivateServer::PrivateServer(const std::filesystem::path& folder) : process(folder, LocalServer::Use::Development) {
    if (WebCall::IsInLockstep()) heldClock = HoldClock();
    Start();
    current = this;
}

PrivateServer::~PrivateServer() {
    current = nullptr;
    heldClock.Release();
    // Only the server of a temporary folder is killed here. One in a given folder may still serve
    // other games.
    if (temporaryFolder) Kill();
}

PrivateServer& PrivateServer::Get() {
    if (!current)
        Throw(
            "only a run with --developer, or with --script or --headless and without --profile, has a server of its "
            "own");
    return *current;
}

bool PrivateServer::Exists() {
    return current != nullptr;
}

void PrivateServer::Start() {
    // The settings are taken anew at each start, since the server may then listen elsewhere.
    JVSettings::Init(process.Start());
}

void PrivateServer::Give(std::string itemId, int amount) {
    const std::string body = Control(GiveRequest{Session::Instance()->player.playerId, std::move(itemId), amount});
    const JsonValue reply = ParseJson(body).value();
    // The token has to be set while the data is applied, as for a message that the server pushes.
    const Hold isApplying = MessageToken::Set(reply.at("token").as_int64());
    YKMultiplayer::Instance()->UpdateMessagesHandler(reply.at("data"));
}

ListBelongingsRequest::Reply PrivateServer::ListBelongings() {
    return Ask(ListBelongingsRequest{Session::Instance()->player.playerId});
}

std::string PrivateServer::Post(std::string_view path, RequestForm form) {
    // The nonce goes in before signing, so that the signature covers it. It also makes two equal
    // forms differ.
    form.fields[RequestForm::nonceKey] = NewGuid();
    form.Sign(JVSettings::signingKey, "");
    // There may be no session yet, and then the token is sent empty.
    const Ref<Session> session = Session::FindInstance();
    const HttpResponse response =
        WebCall::SendAndWait({.url = JVSettings::SERVER_URL + std::string(path),
                              .method = "POST",
                              .headers = {{WireHeader::sessionToken, session ? session->sessionToken : ""}},
                              .body = form.Encode()});
    const std::optional<Envelope> reply = Envelope::Parse(response.body);
    // A reply counts as taken when it is an envelope with an error code of zero or more.
    if (!reply || reply->GetErrorCode() < 0)
        Throw("the server did not take {}: {}{}", path, response.error, response.body);
    WebCall::TakeServerTime(response);
    return response.body;
}
