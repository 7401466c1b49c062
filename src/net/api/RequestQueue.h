#pragma once

#include <deque>

#include "net/transport/QZServerOp.h"

/// The dispatcher's requests. They go out one at a time, so the server sees them in their order and no reply overtakes
/// another. A request that fails is sent again: by itself while the server is busy, else when the player asks.
class RequestQueue : public Object {
public:
    /// `reply` is null for a request that has failed for good.
    using Listener = std::function<void(const ServerOp& op, const Envelope* reply)>;

    explicit RequestQueue(Listener onAnswered) : onAnswered(std::move(onAnswered)) {}
    /// The requests that are left end without success and without their callbacks.
    ~RequestQueue() override;

    /// Does nothing for a request that is in the queue.
    void Add(ServerOp op);
    bool IsEmpty() const { return ops.empty(); }
    bool IsAskingPlayer() const { return isAskingPlayer; }
    /// Treats the request that is on its way as failed, and asks the player to retry.
    void GiveUpCall() { isCallGivenUp = true; }

    /// Runs until the queue is empty.
    Routine SendAll();
    /// Hands the server what is left, without applying the replies.
    void Flush();

private:
    /// Leaves `reply` empty for a request that offers no retry, unless it has timed out ahead of one that does.
    Routine SendUntilAnswered(ServerOp op, bool isFirst, std::optional<Envelope>* reply);
    Routine AskPlayer(void (*show)(Completion));
    /// None for a failed try, which is logged.
    std::optional<Envelope> ReadResponse(QZServerOp& op, const HttpResponse& response);
    /// A query without its reply counts as refused: the server would give a second try the same. What any other request
    /// has changed has to be asked for.
    void ReadReply(QZServerOp& op, Envelope& reply);
    /// Sends the `STATE_REQUEST`s ahead of all others, because `changer` has succeeded without saying what it did.
    Routine FetchState(ServerOp changer);

    Listener onAnswered;
    std::deque<ServerOp> ops;
    bool isAskingPlayer = false;
    bool isCallGivenUp = false;
    /// The server has done something without saying what.
    bool isStateUnknown = false;
};
