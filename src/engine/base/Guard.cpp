/*
 * Turns a caught exception of any type into one line of the error log.
 */
#include "engine/base/Guard.h"

#include "engine/base/Log.h"
#include "engine/base/Object.h"

namespace {

// Rethrowing is how the type behind the pointer is found; `error` must not be null.
std::string GetMessage(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        return exception.what();
    } catch (...) {
        return "unknown exception";
    }
}

}  // namespace

void LogFailure(const Object* where, std::string_view what, std::exception_ptr error) {
    Log::Error("{} failed{}: {}", what, where ? " in " + where->GetLogName() : "", GetMessage(error));
}
