/*
 * Passes requests to the queue, whose one sending routine calls `Finish` with each outcome, and
 * applies what came back. Replies and pushes share `Apply`: all their messages are applied first,
 * then the block is checked, and the notices are completed last. A reply also fills in its op's
 * result before the block, the refusal popup and the callback, which read it. `OnFrame` resumes
 * the sending before it checks the block, so a reply can end a wait in the frame in which it is
 * handled.
 */
#include "net/api/YKMultiplayer.h"

#include "core/events/QelDebug.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Log.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "net/api/BlockingWait.h"
#include "net/api/MessageToken.h"
#include "net/api/RequestQueue.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/popups/SimplePopupController.h"

COMPONENT(YKMultiplayer);

namespace {

// The first entry of the result's payload counts if it is an object. With no result, an empty
// payload or another kind of entry, the callback gets the reply's own fields.
JsonObject GetCallbackData(const Envelope& reply) {
    const YKMessageResponse* result = reply.Find(ResultMessage::type);
    const JsonValue* first = result ? result->payload.as_array().if_contains(0) : nullptr;
    return first && first->is_object() ? first->get_object() : reply.fields;
}

bool HasUnhandledRefusal(const Envelope& reply) {
    return std::ranges::any_of(reply.messages, [](const YKMessageResponse& message) {
        return message.IsRefusal() && !MessageHandlers::Find(message);
    });
}

void CompleteNotices(const std::vector<YKMessageResponse>& messages) {
    for (const YKMessageResponse& message : messages) {
        if (const auto notices = GameNoticeManager::Instance()) notices->GenericCompleteServerCallback(message.type);
    }
}

Routine ShowErrorOnceThereArePopups(std::string body) {
    co_await Until([] { return SimplePopupController::HasInstance(); });
    SimplePopupController::Instance()->ShowServerErrorMessage("!!SERVER_ERROR", std::move(body), {}, "!!BUTTON_OK");
}

}  // namespace

YKMultiplayer::YKMultiplayer()
    : queue(std::make_unique<RequestQueue>(std::bind_front(&YKMultiplayer::Finish, this))),
      scheduler(World::GetClock()) {}

YKMultiplayer::~YKMultiplayer() = default;

void YKMultiplayer::OnFrame() {
    scheduler.Resume();
    UpdateBlock();
}

void YKMultiplayer::OnDisable() {
    block.reset();
}

void YKMultiplayer::OnProgramQuitting() {
    // Set before the flush, so that a request added from now on is sent at once by `Enqueue`
    // instead of waiting for a frame.
    isQuitting = true;
    FlushRequests();
}

void YKMultiplayer::FlushRequests() {
    queue->Flush();
}

void YKMultiplayer::Enqueue(ServerOp op) {
    queue->Add(std::move(op));
    if (isQuitting) return queue->Flush();
    // `SendAll` runs until the queue is empty, so an active routine picks up the new request too.
    // A second one would break the sending one at a time.
    if (!sending.IsActive()) sending = scheduler.Start(queue->SendAll());
}

bool YKMultiplayer::HasPendingRequests() const {
    return !queue->IsEmpty();
}

void YKMultiplayer::BlockTillMessage(MessageType type, OnShouldUnblockUI test, ServerOp op) {
    // Between two blocks that follow at once, the player can do nothing either.
    constexpr double shortestFreedom = 0.3;
    const double now = World::GetClock().GetRealTime();
    // Ends the old block's time at now, so the new block takes over its start.
    if (block) NoteLock();
    // After a lock from 10 to 14, a block at 14.2 counts from 10, one at 14.5 from 14.5. The
    // initial end of -1 keeps the first block from inheriting a start.
    const double lockedSince = now - lastLock.end < shortestFreedom ? lastLock.start : now;
    block = std::make_shared<BlockingWait>(type, std::move(test), std::move(op), lockedSince);
    WatchBlock();
}

bool YKMultiplayer::IsBlocked() const {
    return block != nullptr;
}

// The block's test may begin a new block.
void YKMultiplayer::UpdateBlock() {
    // The copy keeps the wait alive while its own test runs, even if that test replaces `block`.
    // The comparison then spares the new block.
    const std::shared_ptr<BlockingWait> current = block;
    if (current && current->IsOver() && block == current) {
        NoteLock();
        block.reset();
    }
    if (block) WatchBlock();
}

void YKMultiplayer::NoteLock() {
    lastLock = {block->GetLockedSince(), World::GetClock().GetRealTime()};
}

void YKMultiplayer::WatchBlock() {
    // Runs each frame while the popup is open, so the locked time counts from the player's answer.
    if (queue->IsAskingPlayer()) return block->Pause();
    block->ShowIndicator();
    if (block->HasTakenTooLong()) queue->GiveUpCall();
}

const YKMessageResponse* YKMultiplayer::GetMessageResponse(MessageType type) const {
    const auto found = lastResponses.find(type);
    return found == lastResponses.end() ? nullptr : &found->second;
}

Event<const YKMessageResponse&>& YKMultiplayer::OnMessage(MessageType type) {
    return events[std::string(type)];
}

bool YKMultiplayer::UpdateMessagesHandler(const JsonValue& pushed) {
    // Text that does not parse is read as an empty JSON value.
    const auto messages =
        Envelope::ReadMessages(pushed.is_string() ? ParseJson(pushed.get_string()).value_or(JsonValue()) : pushed);
    if (!messages) return false;
    for (const YKMessageResponse& message : *messages) Apply(message, nullptr);
    UpdateBlock();
    CompleteNotices(*messages);
    return !messages->empty();
}

void YKMultiplayer::Finish(const ServerOp& op, const Envelope* reply) {
    const Envelope nothing;
    const Envelope& envelope = reply ? *reply : nothing;
    const JsonValue* token = envelope.fields.if_contains("token");
    // Held until the function returns, so the callback and the notices still see the token of this
    // reply. A missing or non-integer token gives 0.
    const Hold isApplying = MessageToken::Set(token && token->is_int64() ? token->get_int64() : 0);
    bool allApplied = true;
    // `&=` does not short-circuit: the messages after a failed one are applied as well.
    for (const YKMessageResponse& message : envelope.messages) allApplied &= Apply(message, op);
    op->errorCode = envelope.GetErrorCode();
    op->succeeded = reply && allApplied && op->errorCode == 0;

    if (block) block->OnAnswered(op);
    UpdateBlock();
    if (op->tellsRefusal && HasUnhandledRefusal(envelope)) ShowRefusal(op->errorCode);
    // A copy, so the function outlives a change of `op->callback` while it runs.
    if (const MessageCallback callback = op->callback) {
        Guarded(this, "The callback of " + op->path, [&] { callback(op->succeeded, GetCallbackData(envelope)); });
    }
    CompleteNotices(envelope.messages);
}

bool YKMultiplayer::Apply(const YKMessageResponse& message, const ServerOp& sender) {
    // Stored first, so that the handler and the listeners already find this message with
    // `GetMessageResponse`.
    lastResponses.insert_or_assign(message.type, message);
    if (message.IsRefusal()) {
        QelDebug::LogCriticalError(
            fmt::format("The server refused the message {} with {}", message.type, message.errorCode));
        refused.Raise(message);
    }
    // Comes before the handler, so a block that the handler begins does not take this message for
    // the one it awaits.
    if (block) block->OnMessage(message.type, sender);

    bool isApplied = false;
    Guarded(this, "The handler of the message " + message.type, [&] {
        // A field that cannot be read is caught in here and the message still counts as applied.
        // Any other exception skips the last line and makes the request fail.
        try {
            if (const MessageHandlers::Handler* handler = MessageHandlers::Find(message)) (*handler)(message);
        } catch (const FieldError& error) {
            Log::Warning("The message {} cannot be read: {}", message.type, error.what());
        }
        isApplied = true;
    });
    OnMessage(message.type).Raise(message);
    return isApplied;
}

std::string YKMultiplayer::DescribeRefusal(int errorCode) {
    if (errorCode >= 0) return QelLocalization::Get("!!SERVER_RESPONSE_COMMON");
    const std::string bareCode = FillText("!!SERVER_CODE_OTHER", {std::to_string(errorCode)});
    // Code -7 looks up "!!SERVER_CODE_7". Widening to 64 bits first keeps the negation of the
    // smallest int from overflowing.
    const std::string reason = QelLocalization::Get(fmt::format("!!SERVER_CODE_{}", -int64_t{errorCode}), bareCode);
    return FillText("!!SERVER_RESPONSE", {reason});
}

void YKMultiplayer::ShowRefusal(int errorCode) {
    World::StartRoutine(ShowErrorOnceThereArePopups(DescribeRefusal(errorCode)));
}
