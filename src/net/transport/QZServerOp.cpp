/*
 * Turns an op into an HTTP request, queues it and lets a routine wait for its end. The Execute
 * variants hand the op to YKMultiplayer; the Send variants do so through a routine that ends once
 * the op is no longer pending. When the request is built, the base puts its fields into the query,
 * while the form post signs them with the key and nonce in force at that moment.
 */
#include "net/transport/QZServerOp.h"

#include "core/util/Guid.h"
#include "engine/routines/Waits.h"
#include "net/api/YKMultiplayer.h"
#include "net/transport/JVSettings.h"
#include "net/transport/Session.h"

namespace {

constexpr std::chrono::seconds requestTimeLimit{15};
#ifdef NDEBUG
constexpr char isDebugBuild[] = "0";
#else
constexpr char isDebugBuild[] = "1";
#endif

HttpRequest MakeRequest(const std::string& path) {
    return {.url = JVSettings::SERVER_URL + path,
            .headers = {{"X-GX-Client-Version", JVSettings::clientVersion},
                        {"X-GX-Client-Build-CL", JVSettings::buildNumber},
                        {"Client-Debug", isDebugBuild}},
            .timeout = requestTimeLimit};
}

// Takes the op by value: the coroutine's own copy keeps it alive during the wait, and the lambda's
// reference stays valid.
Routine ExecuteAndWait(ServerOp op, bool blocks) {
    blocks ? op->ExecuteBlocking() : op->Execute();
    co_await Until([&op] { return !op->IsPending(); });
}

}  // namespace

QZServerOp::QZServerOp(std::string_view path, RequestAccess access, MessageType awaitedType, RequestForm form)
    : path(path), awaitedType(awaitedType), access(access), form(std::move(form)) {}

void QZServerOp::Execute() {
    YKMultiplayer::Instance()->Enqueue(shared_from_this());
}

void QZServerOp::ExecuteBlocking() {
    YKMultiplayer::Instance()->BlockTillMessage(awaitedType, {}, shared_from_this());
    Execute();
}

void QZServerOp::ExecuteQuietly() {
    // Both flags stay cleared on this op, so a later plain Execute of it is quiet too.
    tellsRefusal = offersRetry = false;
    Execute();
}

Routine QZServerOp::Send() {
    return ExecuteAndWait(shared_from_this(), false);
}

Routine QZServerOp::SendAndBlock() {
    return ExecuteAndWait(shared_from_this(), true);
}

Routine QZServerOp::SendQuietly() {
    tellsRefusal = offersRetry = false;
    return Send();
}

HttpRequest QZServerOp::BuildHttpRequest() const {
    return MakeRequest(form.fields.empty() ? path : path + '?' + form.Encode());
}

QZServerOpPostJson::QZServerOpPostJson(std::string_view path, RequestAccess access, MessageType awaitedType,
                                       RequestForm fields)
    : QZServerOp(path, access, awaitedType, std::move(fields)) {
    // Made once per op and not in BuildHttpRequest, so that a request built again carries the same
    // value.
    form.fields[RequestForm::nonceKey] = NewGuid();
}

// The form is signed only now, so an op may be built before the log-in.
HttpRequest QZServerOpPostJson::BuildHttpRequest() const {
    HttpRequest request = MakeRequest(path);
    // Signs a copy, so the stored form stays unsigned and a repeated build can use a newer session
    // nonce.
    RequestForm signedForm = form;
    signedForm.Sign(JVSettings::signingKey, access == RequestAccess::Key ? "" : Session::Instance()->nonce);
    if (access == RequestAccess::Session) request.headers[WireHeader::sessionToken] = Session::Instance()->sessionToken;
    request.method = "POST";
    request.headers["Content-Type"] = "application/x-www-form-urlencoded";
    request.body = signedForm.Encode();
    return request;
}
