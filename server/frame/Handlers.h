#pragma once

#include "net/protocol/RequestForm.h"
#include "server/frame/Call.h"

/// One path of the server.
struct Endpoint {
    RequestAccess access;
    MessageType awaitedType;
    bool isQuery;
    /// Reads the form, runs the handler and completes the call's reply.
    std::function<void(Call&, const RequestForm&)> run;

    /// The body of the reply that refuses this request.
    std::string WriteRefusal(const Refusal& refusal) const;
};

/// All that the features register with the server, each from its own source file.
class Handlers {
public:
    using NewAccountHook = void (*)(Call& call);
    /// False if the item is none of this feature's.
    using GiftHook = bool (*)(Call& call, const std::string& itemId, int amount);
    using ReplyHook = void (*)(Call& call);
    using TickHook = void (*)(Call& call);

    template <class Request, class Reply>
    static bool Add(Reply (*handle)(Call&, const Request&)) {
        using Traits = RequestTraits<Request>;
        static_assert(std::is_same_v<std::conditional_t<std::is_void_v<Reply>, NoReply, Reply>, typename Traits::Reply>,
                      "A handler returns the Reply of its request");
        const auto run = [handle](Call& call, const RequestForm& form) { Run(handle, call, Read<Request>(form)); };
        return Add(Request::path, {Traits::GetAccess(), Traits::GetAwaitedType(), Traits::IsQuery(), run});
    }
    /// Throws for a path that has a handler already.
    static bool Add(std::string_view path, Endpoint endpoint);
    static const Endpoint* Find(std::string_view path);

    static std::vector<NewAccountHook>& GetNewAccountHooks();
    static std::vector<GiftHook>& GetGiftHooks();
    static std::vector<ReplyHook>& GetReplyHooks();
    static std::vector<TickHook>& GetTickHooks();
    static std::vector<TickHook>& GetStartHooks();

private:
    [[noreturn]] static void RefuseBadForm(std::string_view path, const std::exception& error);

    template <class Request>
    static Request Read(const RequestForm& form) {
        try {
            return form.Read<Request>();
        } catch (const std::runtime_error& error) {
            RefuseBadForm(Request::path, error);
        }
    }

    template <class Request, class Reply>
    static void Run(Reply (*handle)(Call&, const Request&), Call& call, const Request& request) {
        if constexpr (std::is_void_v<Reply>) {
            handle(call, request);
            call.Finish();
        } else {
            const Reply reply = handle(call, request);
            call.Finish();
            if constexpr (MessageRecord<Reply>) {
                call.Send(reply);
            } else {
                // A plain record carries no messages.
                call.reply = {.fields = ToWire(reply).as_object()};
            }
        }
    }
};

/// `function` is `Request::Reply function(Call&, const Request&)`, or void for a request without a reply.
#define HANDLER(function) [[maybe_unused]] static const bool function##IsAHandler = Handlers::Add(function)

/// `function(Call&)` runs once, when the server starts. `call.playerId` is empty.
#define ON_START(function) \
    [[maybe_unused]] static const bool function##IsAHook = (Handlers::GetStartHooks().push_back(function), true)

/// `function(Call&)` runs inside the log-in that makes an account. The messages that it sends are dropped.
#define ON_NEW_ACCOUNT(function) \
    [[maybe_unused]] static const bool function##IsAHook = (Handlers::GetNewAccountHooks().push_back(function), true)

/// `bool function(Call&, itemId, amount)` serves the test control that gives a player things.
#define ON_GIFT(function) \
    [[maybe_unused]] static const bool function##IsAHook = (Handlers::GetGiftHooks().push_back(function), true)

/// `function(Call&)` runs after each handler that serves a player, and may add messages to the reply. It reads and
/// changes only tables of its own, since the records of `Call::State` are saved by then.
#define ON_REPLY(function) \
    [[maybe_unused]] static const bool function##IsAHook = (Handlers::GetReplyHooks().push_back(function), true)

/// `function(Call&)` runs about once a second, also while nobody asks the server for anything. It is for what happens
/// by itself: a bot that says something, or a feud that ends. `call.playerId` is empty, and each run is a transaction
/// of its own. More than a second may have passed since the last run, even days. With the test controls it runs only
/// when `MoveClockRequest`, the plays' `server clock`, has moved the time, so that tests repeat.
#define ON_TICK(function) \
    [[maybe_unused]] static const bool function##IsAHook = (Handlers::GetTickHooks().push_back(function), true)
