/*
 * Keeps what features register during static initialization: endpoints by path, and a list for
 * each kind of hook. Each registry is a static inside its function, so it exists when the first
 * registration arrives, whatever the order of the source files. `Find` gives null for an unknown
 * path.
 */
#include "server/frame/Handlers.h"

#include "engine/base/Log.h"

namespace {

StringMap<Endpoint>& GetEndpoints() {
    static StringMap<Endpoint> endpoints;
    return endpoints;
}

}  // namespace

bool Handlers::Add(std::string_view path, Endpoint endpoint) {
    // `emplace` leaves the first handler in place. From a `HANDLER` line the exception comes
    // before `main`, where nothing can catch it, so the program ends at once.
    if (!GetEndpoints().emplace(path, std::move(endpoint)).second) Throw("{} has two handlers", path);
    return true;
}

const Endpoint* Handlers::Find(std::string_view path) {
    const auto found = GetEndpoints().find(path);
    return found == GetEndpoints().end() ? nullptr : &found->second;
}

std::vector<Handlers::NewAccountHook>& Handlers::GetNewAccountHooks() {
    static std::vector<NewAccountHook> hooks;
    return hooks;
}

std::vector<Handlers::GiftHook>& Handlers::GetGiftHooks() {
    static std::vector<GiftHook> hooks;
    return hooks;
}

std::vector<Handlers::ReplyHook>& Handlers::GetReplyHooks() {
    static std::vector<ReplyHook> hooks;
    return hooks;
}

std::vector<Handlers::TickHook>& Handlers::GetTickHooks() {
    static std::vector<TickHook> hooks;
    return hooks;
}

std::vector<Handlers::TickHook>& Handlers::GetStartHooks() {
    static std::vector<TickHook> hooks;
    return hooks;
}

void Handlers::RefuseBadForm(std::string_view path, const std::exception& error) {
    Log::Warning("{} is refused: {}", path, error.what());
    Refuse(ErrorCode::BadRequest);
}

std::string Endpoint::WriteRefusal(const Refusal& refusal) const {
    return Envelope{.messages = {{std::string(awaitedType), refusal.errorCode, refusal.payload}}}.Write();
}
