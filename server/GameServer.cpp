/*
 * Answers the game's HTTP requests on top of one database. Handle splits the target and passes it
 * to Route, which serves files and sockets directly and takes other paths to an endpoint, inside
 * one transaction. Signed requests pass the checks of session, signature and nonce, and a retry
 * gets its stored answer. RunHandler then runs the endpoint and adds messages to its reply. After
 * the commit, Handle delivers pushes to the sockets and adds the time. Tick does the work that no
 * request asks for, through hooks that share the same database.
 */
#include "server/GameServer.h"

#include <fmt/chrono.h>

#include "core/codecs/Md5.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "core/time/ServerClock.h"
#include "core/util/QelRandom.h"
#include "core/util/Strings.h"
#include "engine/base/Guard.h"
#include "net/protocol/AccountRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RealtimeRecords.h"
#include "net/protocol/SessionEnd.h"
#include "net/protocol/StoreRecords.h"
#include "net/protocol/TestRecords.h"
#include "server/account/Sessions.h"
#include "server/frame/ChannelLog.h"
#include "server/frame/Handlers.h"
#include "server/frame/StateFile.h"
#include "server/realtime/Presence.h"
#include "server/testing/TestControls.h"

namespace {

constexpr std::string_view filesPrefix = "files/";
// 256 << 10 is 262,144 bytes, and 8 << 20 is 8,388,608.
constexpr size_t largestBody = 256 << 10;
constexpr size_t largestSave = 8 << 20;

OutgoingReply ReplyWithJson(std::string body, int status = 200) {
    return {.status = status, .body = std::move(body), .headers = {{"content-type", "application/json"}}};
}

OutgoingReply ReplyWithError(int status, std::string_view reason) {
    return ReplyWithJson(Envelope::WriteError(reason), status);
}

/// Tells whether two requests with one nonce are the same. The signature is no part of it: a client that has logged in
/// again signs its retry with another nonce of the session.
std::string DigestRequest(std::string_view target, RequestForm form) {
    // The form is passed by value, so this leaves the caller's signature in place.
    form.fields.erase(RequestForm::signatureKey);
    return Md5Sum(fmt::format("{}?{}", target, form.Encode()));
}

constexpr std::string_view sessionCookie = "session=";

/// Clients that do not know the header with the token send it back as a cookie.
std::string GetSessionToken(const IncomingRequest& request) {
    // The header wins when a request has both.
    const std::string header = request.GetHeader(WireHeader::sessionToken);
    if (!header.empty()) return header;
    for (const std::string& cookie : SplitTrimmed(request.GetHeader("cookie"), ';')) {
        if (cookie.starts_with(sessionCookie)) return cookie.substr(sessionCookie.size());
    }
    return "";
}

// Takes the token out of the finished reply body. A body that is no envelope, or has no token, as
// after a refused login, gets no cookie.
void AddSessionCookie(OutgoingReply& reply) {
    const std::optional<Envelope> envelope = Envelope::Parse(reply.body);
    if (!envelope) return;
    const std::string token = envelope->Read<LoginRequest::Reply>().sessionToken;
    if (!token.empty()) reply.headers["set-cookie"] = fmt::format("{}{}; Path=/; HttpOnly", sessionCookie, token);
}

void AddTime(OutgoingReply& reply) {
    // Both headers come from one reading of the clock, so they cannot disagree.
    const DateTime now = QZUtils::ServerTimeUtc();
    reply.headers["date"] = fmt::format("{:%a, %d %b %Y %H:%M:%S} GMT", fmt::gmtime(QZUtils::EpochTime(now)));
    reply.headers[WireHeader::serverTime] = std::to_string(QZUtils::UTCToEpochTimeMillis(now));
}

}  // namespace

GameServer::GameServer(ServerConfig settings)
    : config(std::move(settings)),
      db(StateFile(config.folder).GetPath()),
      sockets(db, config),
      answers(db),
      files(config.contentFolder) {
    // The tables come first, so the start hooks find them loaded. Presence is also reset before
    // the hooks run.
    Tables::LoadAll(ContentFolder(config.contentFolder));
    if (config.hasTestControls) TestControls::Begin(db, config);
    Presence::Reset(db);
    RunHooks(Handlers::GetStartHooks(), "A start hook");
}

size_t GameServer::GetLargestBody(std::string_view target) {
    // The bool counts as 0 or 1 here, so a leading slash is cut off if there is one.
    return target.substr(target.starts_with('/')) == SetClientDataRequest::path ? largestSave : largestBody;
}

OutgoingReply GameServer::Handle(const IncomingRequest& request) {
    const std::string_view target = std::string_view(request.target).substr(request.target.starts_with('/'));
    // Without a question mark, find gives npos and the path is the whole target.
    const std::string_view path = target.substr(0, target.find('?'));
    // For "say?x=1" the path has 3 characters and the query starts at 4. For "say" the minimum is
    // 3, which gives an empty query, where 4 would make substr throw.
    const auto answer = [&] { return Route(request, path, target.substr(std::min(path.size() + 1, target.size()))); };

    OutgoingReply reply;
    try {
        reply = config.hasTestControls ? TestControls::Spoil(db, config, request, path, answer) : answer();
    } catch (...) {
        LogFailure(nullptr, path);
        // An exception becomes a reply like any other, so the steps below still run for it.
        reply = ReplyWithError(500, "The server failed");
    }
    // After a test has moved the clock, the ticking work is done at once, before the reply goes
    // out.
    if (config.hasTestControls && path == MoveClockRequest::path) Tick();
    // Route has committed by now, so the messages that this request has caused can go out before
    // its reply does.
    Guarded(nullptr, "Delivering messages", [&] { sockets.Deliver(); });
    // The count must follow the delivery, so that it includes the messages just sent.
    if (request.headers.contains(WireHeader::lockstep)) {
        reply.headers[WireHeader::pushes] =
            std::to_string(sockets.CountTexts(request.GetHeader(WireHeader::sessionToken)));
    }
    AddTime(reply);
    return reply;
}

void GameServer::Tick() {
    const QelRandom::Background background;
    RunHooks(Handlers::GetTickHooks(), "A tick");
    Guarded(nullptr, "Delivering messages", [&] { sockets.Deliver(); });
}

void GameServer::RunHooks(std::span<const Handlers::TickHook> hooks, std::string_view occasion) {
    for (const Handlers::TickHook hook : hooks) {
        // Each hook has its own guard and its own transaction, so the failure of one does not take
        // the work of the others with it. The empty player id stands for a call that belongs to no
        // player.
        Guarded(nullptr, occasion, [&] {
            db.Transact([&] {
                Call call(db, config, "");
                hook(call);
                call.Finish();
            });
        });
    }
}

OutgoingReply GameServer::Route(const IncomingRequest& request, std::string_view path, std::string_view query) {
    if (path.starts_with(filesPrefix)) return ServeFile(request, path.substr(filesPrefix.size()));
    if (path == ChannelSubscription::path) return sockets.Open(request);
    const Endpoint* endpoint = Handlers::Find(path);
    // With test controls off, their paths give the same answer as paths that do not exist.
    if (!endpoint || (TestControls::Owns(path) && !config.hasTestControls)) return ReplyWithError(404, "No such path");

    // Open endpoints are read with GET and have their form in the query. The others need POST and
    // have it in the body.
    const bool isOpen = endpoint->access == RequestAccess::Open;
    if (request.method != (isOpen ? "GET" : "POST")) return ReplyWithError(405, "Wrong method");
    const std::optional<RequestForm> form = RequestForm::Decode(isOpen ? query : request.body);
    if (!form) return ReplyWithError(400, "Malformed form");
    OutgoingReply reply;
    // The change and the stored answer are in one transaction. If they were apart, a stop between
    // them could leave a change without its answer, and the client's retry would make the change
    // twice.
    db.Transact(
        [&] { reply = isOpen ? ServeOpen(request, *endpoint, *form) : ServeSigned(request, *endpoint, *form); });
    // The body is read for its token, and strange sockets are closed, once the handshake's
    // transaction is over.
    if (endpoint->access == RequestAccess::Handshake) {
        AddSessionCookie(reply);
        sockets.CloseStrangers();
    }
    // The client forgets a receipt when it hears this answer, so the award must survive even a power cut.
    if (path == VerifyAndAwardPurchaseRequest::path) db.Run("PRAGMA wal_checkpoint(FULL)");
    return reply;
}

OutgoingReply GameServer::ServeFile(const IncomingRequest& request, std::string_view path) {
    if (request.method != "GET" && request.method != "HEAD") return ReplyWithError(405, "Wrong method");
    const Files::File* file = files.Find(path);
    if (!file) return ReplyWithError(404, "No such file");
    // The client already has these bytes, so the reply has no body but repeats the tag.
    if (request.GetHeader("if-none-match") == file->entityTag)
        return {.status = 304, .headers = {{"etag", file->entityTag}}};
    return {.body = file->bytes, .headers = {{"etag", file->entityTag}}};
}

OutgoingReply GameServer::ServeOpen(const IncomingRequest& request, const Endpoint& endpoint, const RequestForm& form) {
    // A session is welcome here but not required: without one the handler runs with an empty
    // player id.
    const std::optional<Sessions::Caller> caller =
        Sessions::Identify(db, RequestAccess::Session, form, GetSessionToken(request));
    return ReplyWithJson(RunHandler(endpoint, form, caller ? caller->playerId : ""));
}

OutgoingReply GameServer::ServeSigned(const IncomingRequest& request, const Endpoint& endpoint,
                                      const RequestForm& form) {
    const std::optional<Sessions::Caller> caller =
        Sessions::Identify(db, endpoint.access, form, GetSessionToken(request));
    if (!caller) {
        // A session that another login has replaced gets its own reason, so the client can tell
        // this from a token that is unknown.
        const bool isElsewhere = Sessions::WasReplaced(db, GetSessionToken(request));
        return ReplyWithError(401, isElsewhere ? SessionEnd::elsewhere : "No such session");
    }
    // The signature is checked before the nonce is looked up, so a wrongly signed request cannot
    // fetch a stored answer.
    if (!form.IsSignedWith(config.signingKey, caller->nonce)) return ReplyWithError(403, "Wrong signature");
    const std::string nonce = form.Get(RequestForm::nonceKey);
    if (nonce.empty()) return ReplyWithError(400, "No nonce");

    const std::string& playerId = caller->playerId;
    const std::string digest = DigestRequest(request.target, form);
    // A client that missed its reply sends the same nonce and content again and gets the first
    // body back, without a second run of the handler. The same nonce with other content is a
    // conflict.
    if (auto stored = answers.Find(playerId, nonce)) {
        if (stored->request != digest) return ReplyWithError(409, "Another request had this nonce");
        return ReplyWithJson(std::move(stored->body));
    }
    // A request that changes nothing may as well run again.
    const int64_t changeCount = db.GetChangeCount();
    std::string body = RunHandler(endpoint, form, playerId);
    // The body is copied into the store here, and moved into the reply only afterwards. The order
    // matters, as a moved string has lost its text.
    if (db.GetChangeCount() != changeCount) answers.Add(playerId, nonce, {digest, body});
    return ReplyWithJson(std::move(body));
}

std::string GameServer::RunHandler(const Endpoint& endpoint, const RequestForm& form, const std::string& playerId) {
    Call call(db, config, playerId);
    try {
        db.Transact([&] {
            endpoint.run(call, form);
            // A reply that is a plain record carries no messages.
            if (call.playerId.empty() || !call.reply.fields.empty()) return;
            // The hooks run after the endpoint and in the same transaction, so they can see what
            // it has changed.
            for (const Handlers::ReplyHook hook : Handlers::GetReplyHooks()) hook(call);
            // A client that gets several replies and pushes knows by this which is the newest.
            call.reply.fields["token"] = ChannelLog::TakeToken(db);
        });
    } catch (const Refusal& refusal) {
        // The refusal has left the inner transaction before it is caught, and it becomes an
        // ordinary reply body. Other exceptions pass through to Handle, which answers with 500.
        return endpoint.WriteRefusal(refusal);
    }
    return call.reply.Write();
}
