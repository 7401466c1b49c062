/*
 * Rethrows the exception to read its text; one outside `std::exception` is logged without a
 * reason.
 */
#include "engine/base/Tolerating.h"

#include "engine/base/Log.h"

void LogLeftOut(std::string_view what, std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        Log::Warning("{} is left out: {}", what, exception.what());
    } catch (...) {
        Log::Warning("{} is left out", what);
    }
}
