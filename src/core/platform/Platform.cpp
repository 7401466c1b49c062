/*
 * Answers from build constants, the stored preferences and the Linux process information.
 */
#include "core/platform/Platform.h"

#include <unistd.h>

#include <fstream>

#include "core/util/Guid.h"
#include "engine/base/Log.h"
#include "engine/storage/Preferences.h"

std::string Platform::GetClientReleaseVersion() {
    return fmt::format("{}.{}", versionCode, versionName);
}

std::string Platform::GetDeviceToken() {
    constexpr std::string_view key = "deviceToken";
    if (!Preferences::HasKey(key)) Preferences::SetString(key, NewGuid());
    return Preferences::GetString(key);
}

int64_t Platform::GetMemoryInUse() {
    // Both stay 0 if the file cannot be opened, and so does the result. The file counts in pages:
    // 1000 pages of 4096 bytes are 4096000 bytes.
    int64_t mappedPages = 0;
    int64_t residentPages = 0;
    std::ifstream("/proc/self/statm") >> mappedPages >> residentPages;
    return residentPages * sysconf(_SC_PAGESIZE);
}
