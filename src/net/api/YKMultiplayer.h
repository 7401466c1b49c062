#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Event.h"
#include "engine/routines/Scheduler.h"
#include "net/api/MessageHandlers.h"
#include "net/transport/QZServerOp.h"

class BlockingWait;
class RequestQueue;

/// Asked each frame once the awaited message is in. The block ends when it says true.
using OnShouldUnblockUI = std::function<bool(MessageType type)>;

/// The dispatcher: it sends the requests in their order, and applies the messages of replies and pushes. For each
/// message it keeps the response, runs the handler, raises the type's event and completes the notice that waits for it.
class YKMultiplayer : public QelSingleton<YKMultiplayer> {
public:
    /// Raised when a request gets no answer, so that the player is asked to retry or to restart.
    Event<> disconnected;
    /// Raised for each message that says no.
    Event<const YKMessageResponse&> refused;

    YKMultiplayer();
    ~YKMultiplayer() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnProgramQuitting() override;

    /// `QZServerOp::Execute` calls this.
    void Enqueue(ServerOp op);
    /// Whether any request is still to be answered.
    bool HasPendingRequests() const;
    /// Before a reload and at the program's end: stalls for a moment to hand the server the requests that are still
    /// waiting, such as the last save. Their replies are not applied.
    void FlushRequests();

    /// Locks input and shows the wait indicator until a message of this type has been applied and `test`, if given,
    /// agrees. The block also ends when `op` has failed or was refused, and when it has succeeded without that message:
    /// at once if `op` awaits it itself, else after a second. A new block ends the old one. The caller executes `op`.
    void BlockTillMessage(MessageType type, OnShouldUnblockUI test, ServerOp op);
    bool IsBlocked() const;

    /// The last message of this type, or null.
    const YKMessageResponse* GetMessageResponse(MessageType type) const;
    /// Raised after the handler, also for a refused message.
    Event<const YKMessageResponse&>& OnMessage(MessageType type);

    /// The entry of pushes: applies one message or a list of them, given as JSON or as its text. Tells whether there
    /// was any.
    bool UpdateMessagesHandler(const JsonValue& pushed);

    /// The sentence that tells the player why a request was refused: the text "!!SERVER_CODE_<number>" if there is one.
    static std::string DescribeRefusal(int errorCode);
    static void ShowRefusal(int errorCode);

private:
    void Finish(const ServerOp& op, const Envelope* reply);
    /// False if the handler failed. `sender` is null for a push.
    bool Apply(const YKMessageResponse& message, const ServerOp& sender);
    void UpdateBlock();
    void WatchBlock();
    void NoteLock();

    std::unique_ptr<RequestQueue> queue;
    /// It gets its turn before the routines of the scene, so that those who wait for a reply go on, and send their next
    /// request, in the frame in which it came.
    Scheduler scheduler;
    RoutineHandle sending;
    bool isQuitting = false;
    std::shared_ptr<BlockingWait> block;
    /// The time for which the blocks so far have kept the player from doing anything.
    struct {
        double start = 0;
        double end = -1;
    } lastLock;
    std::map<std::string, YKMessageResponse, std::less<>> lastResponses;
    std::map<std::string, Event<const YKMessageResponse&>, std::less<>> events;
};
