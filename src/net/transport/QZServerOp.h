#pragma once

#include <memory>

#include "engine/base/Completion.h"
#include "engine/network/Http.h"
#include "engine/routines/Routine.h"
#include "net/api/MessageCallback.h"
#include "net/protocol/Envelope.h"
#include "net/protocol/RequestForm.h"

/// One request to the game server, made with `MakeOp`. The dispatcher sends it again until it is answered, always with
/// the same nonce, so the server runs it once. This base is an unsigned GET.
///
///     const auto op = MakeOp(BuyBeltRequest{.beltId = id});
///     co_await op->SendAndBlock();
///     if (op->succeeded) ShowBelt(op->reply.belt);
class QZServerOp : public std::enable_shared_from_this<QZServerOp> {
public:
    const std::string path;
    /// The message that answers this request; `ServerMessage` if none does.
    const std::string awaitedType;
    MessageCallback callback;
    /// Clear it if the caller tells the player of a refusal itself, or if it does not concern them.
    bool tellsRefusal = true;
    /// Clear it for a request that may fail unnoticed: it then ends without success where the player would be asked.
    bool offersRetry = true;
    /// Set it for a request that not every server knows. The status 404 then counts as an empty reply, and nothing is
    /// fetched anew when the server reports nothing but success.
    bool isOptional = false;
    /// The request only asks for its reply, so without that it has failed. Any other has done its work as soon as the
    /// server reports success.
    bool isQuery = false;
    /// Set it for a request that some servers answer in another form. It gives none for a reply in the usual one.
    std::function<std::optional<Envelope>(const HttpResponse&)> readOther;

    /// The reply was good, and none of its messages was refused or failed to apply. One that cannot be read counts only
    /// if a query awaits it.
    bool succeeded = false;
    /// The code of the first refused message, or 0.
    int errorCode = 0;
    /// The HTTP status of the last try; 0 if no reply came.
    int status = 0;

    QZServerOp(std::string_view path, RequestAccess access, MessageType awaitedType, RequestForm form);
    virtual ~QZServerOp() = default;

    /// Queues the request behind those that are on their way. Does nothing while it is pending itself.
    void Execute();
    /// Also locks input and shows the wait indicator until the answer is in.
    void ExecuteBlocking();
    /// For what the player has not asked for: he hears of no failure.
    void ExecuteQuietly();
    /// These do the same and wait until the callback has run. Stopping the routine does not take the request back.
    Routine Send();
    Routine SendAndBlock();
    Routine SendQuietly();
    bool IsPending() const { return isPending; }
    /// Adds to the record's fields what only other servers want to know.
    void AddField(std::string key, std::string value) { form.fields.emplace(std::move(key), std::move(value)); }

    virtual HttpRequest BuildHttpRequest() const;

protected:
    /// Throws when the reply lacks the awaited message, or that cannot be read.
    virtual void ReadReply(const Envelope& envelope) = 0;
    /// The awaited message, if a server that reports success has said all of it.
    virtual std::optional<YKMessageResponse> MakeConfirmation() const { return {}; }

    const RequestAccess access;
    RequestForm form;

private:
    friend class RequestQueue;

    bool isPending = false;
};

using ServerOp = std::shared_ptr<QZServerOp>;

/// A signed form post with a JSON reply.
class QZServerOpPostJson : public QZServerOp {
public:
    QZServerOpPostJson(std::string_view path, RequestAccess access, MessageType awaitedType, RequestForm form);

    HttpRequest BuildHttpRequest() const override;
};

/// The op of one request record, with its reply.
template <class Request, class Traits = RequestTraits<Request>,
          class Base = std::conditional_t<Traits::GetAccess() == RequestAccess::Open, QZServerOp, QZServerOpPostJson>>
class RequestOp final : public Base {
public:
    using Reply = typename Traits::Reply;

    /// Filled in when the op has succeeded. It keeps its defaults if the server reports nothing but success.
    Reply reply{};

    explicit RequestOp(const Request& request)
        : Base(Request::path, Traits::GetAccess(), Traits::GetAwaitedType(), RequestForm::Of(request)) {
        this->isQuery = Traits::IsQuery();
    }

private:
    void ReadReply(const Envelope& envelope) override { reply = envelope.Read<Reply>(); }
    std::optional<YKMessageResponse> MakeConfirmation() const override {
        if constexpr (MessageRecord<Reply> && std::is_empty_v<Reply>) return YKMessageResponse::Of(Reply());
        return {};
    }
};

template <class Request>
using OpOf = std::shared_ptr<RequestOp<Request>>;

/// Builds a request that has not run.
template <class Request>
OpOf<Request> MakeOp(const Request& request, MessageCallback callback = {}) {
    const auto op = std::make_shared<RequestOp<Request>>(request);
    op->callback = std::move(callback);
    return op;
}

/// `answered` takes the op with its reply or its error code.
template <class Request>
OpOf<Request> MakeOp(const Request& request,
                     std::type_identity_t<std::function<void(const RequestOp<Request>&)>> answered) {
    const auto op = MakeOp(request);
    op->callback = [op = op.get(), answered = std::move(answered)](bool, const JsonObject&) { answered(*op); };
    return op;
}

/// `answered` is done if the request succeeds, and fails otherwise.
template <class Request>
OpOf<Request> MakeOp(const Request& request, Completion answered) {
    return MakeOp(request, [answered = std::move(answered)](bool succeeded, const JsonObject&) {
        answered.Finish(succeeded ? Outcome::Done : Outcome::Failed);
    });
}
