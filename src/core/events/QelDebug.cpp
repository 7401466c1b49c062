/*
 * Passes critical reports to the log and to handlers in a list that threads share under
 * `handlersLock`. `Report` works on a copy and calls the handlers outside the lock, so one of them
 * may subscribe or unsubscribe without a deadlock.
 */
#include "core/events/QelDebug.h"

#include <boost/stacktrace.hpp>

#include <list>
#include <mutex>

#include "engine/base/Log.h"
#include "engine/base/Object.h"

namespace {

std::mutex handlersLock;
std::list<QelDebug::CriticalLogCallback> handlers;

std::list<QelDebug::CriticalLogCallback> CopyHandlers() {
    const std::scoped_lock lock(handlersLock);
    return handlers;
}

}  // namespace

void QelDebug::LogCriticalException(const std::exception& error) {
    Report(fmt::format("{}: {}", GetTypeName(typeid(error)), error.what()), CriticalLogType::CriticalException);
}

Hold QelDebug::Subscribe(CriticalLogCallback handler) {
    const std::scoped_lock lock(handlersLock);
    // Iterators of a list stay valid while other handlers come and go, so `place` still finds this
    // one later.
    return Hold([place = handlers.insert(handlers.end(), std::move(handler))] {
        const std::scoped_lock lock(handlersLock);
        handlers.erase(place);
    });
}

void QelDebug::Report(const std::string& condition, CriticalLogType type) {
    Log::Warning("{}", condition);
    // A handler that is removed after this copy may still be called for this report.
    const std::list<CriticalLogCallback> subscribers = CopyHandlers();
    // The stack trace is gathered only if somebody will get it.
    if (subscribers.empty()) return;

    const std::string stackTrace = to_string(boost::stacktrace::stacktrace());
    for (const CriticalLogCallback& handler : subscribers) handler(condition, stackTrace, type);
}
