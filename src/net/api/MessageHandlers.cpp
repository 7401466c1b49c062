/*
 * Keeps the handlers in two tables by message type, one of them for refusals, and lets the message
 * itself decide which is searched.
 */
#include "net/api/MessageHandlers.h"

#include "core/util/Strings.h"
#include "engine/base/Log.h"

namespace {

StringMap<MessageHandlers::Handler>& GetHandlers(bool forRefusals) {
    // Built on first use, because handlers register while the statics of other source files are
    // initialised, in no fixed order. `false` picks entry 0, `true` entry 1.
    static StringMap<MessageHandlers::Handler> handlers[2];
    return handlers[forRefusals];
}

bool AddTo(StringMap<MessageHandlers::Handler>& handlers, MessageType type, MessageHandlers::Handler handler) {
    if (!handlers.emplace(type, std::move(handler)).second) Throw("The message {} has two handlers", type);
    return true;
}

}  // namespace

bool MessageHandlers::Add(MessageType type, Handler apply) {
    return AddTo(GetHandlers(false), type, std::move(apply));
}

bool MessageHandlers::AddForRefusals(MessageType type, Handler refused) {
    return AddTo(GetHandlers(true), type, std::move(refused));
}

const MessageHandlers::Handler* MessageHandlers::Find(const YKMessageResponse& message) {
    const auto& handlers = GetHandlers(message.IsRefusal());
    const auto found = handlers.find(message.type);
    return found == handlers.end() ? nullptr : &found->second;
}
