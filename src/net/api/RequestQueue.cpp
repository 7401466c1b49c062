#include "net/api/RequestQueue.h"

#include "engine/base/Log.h"
#include "engine/routines/PlayersAnswer.h"
#include "net/api/StateRequests.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/SessionEnd.h"
#include "net/transport/Session.h"
#include "net/transport/WebCall.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

constexpr int statusForbidden = 403;
constexpr int statusUnknownPath = 404;
constexpr int statusBusy = 503;
constexpr int mostTriesWhileBusy = 4;
constexpr double secondsAfterBusy = 0.5;
constexpr std::chrono::seconds timeLimitOfFlush{2};

void ShowDisconnected(Completion retry) {
    SimplePopupController::Instance()->ShowPrompt({.title = "!!WARNING_CONNECTIONERROR",
                                                   .body = "!!WARNING_CONNECTIONERROR_DESC",
                                                   .positiveCallback = std::move(retry),
                                                   .negativeCallback = SceneFlowManager::ReloadGame,
                                                   .buttonText = "!!BUTTON_RETRY",
                                                   .noButtonText = "!!DATA_ERROR_RESTART",
                                                   .priority = PopupPriority::ServerError,
                                                   .ignoreBackButton = true});
}

// The popup keeps `retry` only to drop it when it goes.
void ShowRestart(std::string title, std::string body, Completion retry) {
    SimplePopupController::Instance()->ShowServerErrorMessage(
        std::move(title), std::move(body), [retry] { SceneFlowManager::ReloadGame(); }, "!!DATA_ERROR_RESTART");
}

void ShowSessionEnded(Completion retry) {
    ShowRestart("!!SESSION_ENDED", "!!SESSION_ENDED_DESC", std::move(retry));
}

void ShowPlayingElsewhere(Completion retry) {
    ShowRestart("!!PLAYING_ELSEWHERE", "!!PLAYING_ELSEWHERE_DESC", std::move(retry));
}

}  // namespace

RequestQueue::~RequestQueue() {
    Retire();
    for (const ServerOp& op : ops) op->isPending = false;
}

void RequestQueue::Add(ServerOp op) {
    if (std::exchange(op->isPending, true)) return;
    op->succeeded = false;
    op->errorCode = op->status = 0;
    ops.push_back(std::move(op));
}

Routine RequestQueue::SendAll() {
    for (bool isFirst = true; !ops.empty(); isFirst = false) {
        const ServerOp op = ops.front();
        std::optional<Envelope> reply;
        co_await SendUntilAnswered(op, isFirst, &reply);
        if (std::exchange(isStateUnknown, false)) co_await FetchState(op);
        ops.pop_front();
        op->isPending = false;
        onAnswered(op, reply ? &*reply : nullptr);
    }
}

// Whoever has paid sees what he has now before he can pay again. The prizes or levels themselves nobody can show him.
Routine RequestQueue::FetchState(ServerOp changer) {
    for (const ServerOp& op : StateRequests::MakeAll()) {
        op->offersRetry = changer->offersRetry;
        std::optional<Envelope> state;
        co_await SendUntilAnswered(op, false, &state);
        onAnswered(op, state ? &*state : nullptr);
    }
    if (changer->offersRetry && !changer->MakeConfirmation()) ToastController::ShowSimpleText("!!SERVER_SAYS_NO_MORE");
}

Routine RequestQueue::SendUntilAnswered(ServerOp op, bool isFirst, std::optional<Envelope>* reply) {
    isCallGivenUp = false;
    for (int tries = 1;; ++tries) {
        WebCall call(op->BuildHttpRequest());
        if (isFirst) {
            co_await NextFrame();  // No callback runs inside `Execute`, however fast a request fails.
        } else {
            call.AwaitBriefly();  // The start-up sends many requests in a row.
        }
        co_await Until([&] { return call.IsDone() || isCallGivenUp; });
        const bool hasTimedOut = !call.IsDone() || call.GetResponse().failure == NetworkFailure::TimedOut;
        op->status = 0;
        if (call.IsDone()) *reply = ReadResponse(*op, call.GetResponse());
        if (*reply) co_return;
        // The log-in has to begin anew, because what it is signed with no longer holds.
        if (op->access == RequestAccess::Handshake && op->status == statusForbidden) co_return;

        if (op->status == statusBusy && tries < mostTriesWhileBusy) {
            co_await RealSeconds(tries * secondsAfterBusy);
            continue;
        }
        // Each quiet request would take its whole time limit, while the player waits behind them all with input locked.
        const bool holdsOthersUp = hasTimedOut && std::ranges::any_of(ops, &QZServerOp::offersRetry);
        // Without a session nothing is saved any more, so the player must not go on.
        const bool sessionHasEnded = op->status == Session::endedStatus;
        if (!op->offersRetry && !holdsOthersUp && !isCallGivenUp && !sessionHasEnded) co_return;
        const bool isElsewhere = sessionHasEnded && SessionEnd::IsElsewhere(call.GetResponse().body);
        co_await AskPlayer(isElsewhere ? ShowPlayingElsewhere : sessionHasEnded ? ShowSessionEnded : ShowDisconnected);
        isCallGivenUp = false;
        tries = 0;
    }
}

// A popup goes with its scene, so the player is asked again until they answer.
Routine RequestQueue::AskPlayer(void (*show)(Completion)) {
    YKMultiplayer::Instance()->disconnected.Raise();
    isAskingPlayer = true;
    for (Outcome outcome = Outcome::Dropped; outcome != Outcome::Done;) {
        co_await Until([] { return SimplePopupController::HasInstance(); });
        co_await PlayersAnswer(show, &outcome);
    }
    isAskingPlayer = false;
}

std::optional<Envelope> RequestQueue::ReadResponse(QZServerOp& op, const HttpResponse& response) {
    op.status = response.status;
    if (op.isOptional && op.status == statusUnknownPath) return Envelope();
    try {
        if (response.status == 0) Throw("{}", response.error);
        std::optional<Envelope> reply = op.readOther ? op.readOther(response) : std::nullopt;
        if (!reply && !response.IsSuccess()) Throw("status {}", response.status);
        if (!reply) reply = Envelope::Parse(response.body);
        if (!reply) Throw("the reply is no good envelope");
        WebCall::TakeServerTime(response);
        if (reply->GetErrorCode() == 0) ReadReply(op, *reply);
        return reply;
    } catch (const std::exception& error) {
        Log::Warning("The request {} failed: {}", op.path, error.what());
        return std::nullopt;
    }
}

void RequestQueue::ReadReply(QZServerOp& op, Envelope& reply) {
    try {
        op.ReadReply(reply);
    } catch (const std::exception& error) {
        Log::Warning("The reply to {} cannot be read: {}", op.path, error.what());
        if (op.isQuery) {
            reply.messages.push_back({.type = std::string(ServerMessage::type), .errorCode = ErrorCode::Failed});
            return;
        }
        if (const std::optional<YKMessageResponse> message = op.MakeConfirmation()) reply.messages.push_back(*message);
        isStateUnknown = !op.isOptional;
    }
}

// The first request may be on its way already. Its nonce keeps the server from running it twice. A request
// that fails must not cost the save behind it, so only a server that does not answer at all ends the hand-over.
void RequestQueue::Flush() {
    for (const ServerOp& op : ops) {
        HttpRequest request = op->BuildHttpRequest();
        request.timeout = timeLimitOfFlush;
        if (WebCall::SendAndWait(std::move(request)).status == 0) return;
    }
}
