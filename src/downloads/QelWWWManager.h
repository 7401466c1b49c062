#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/network/Http.h"
#include "engine/routines/Routine.h"

/// How a download has gone.
struct WWWInfo {
    HttpResponse response;
    /// Empty after a success, and after the answer that the caller's copy is still current.
    std::string error;

    /// Whether no server answered at all.
    bool IsUnreachable() const { return response.failure == NetworkFailure::Unreachable; }
};

/// Downloads files: so many at once, and the rest in the order of asking. A download that stalls starts again a few
/// times before it fails. Stopping one of these routines cancels its download; `www` must outlive the routine.
class QelWWWManager {
public:
    static constexpr size_t mostAtOnce = 20;
    static constexpr std::chrono::seconds stallLimit{15};
    static constexpr int restartLimit = 3;

    /// Takes the bytes of a file, and throws if they are not what they should be.
    using Reader = std::function<void(std::string bytes)>;

    static Routine Download(std::string url, std::string entityTag, WWWInfo* www);
    /// Keeps a copy of the file and its entity tag, and downloads it only if the server's differs. A file that `read`
    /// refuses is an error and is not kept.
    static Routine LoadFromCacheOrDownload(std::string url, std::filesystem::path copy, Reader read, WWWInfo* www);
};
