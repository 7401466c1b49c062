#include "engine/files/AtomicFile.h"

#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <system_error>

#include "engine/base/Log.h"

namespace {

constexpr std::string_view draftMark = ".draft-";

bool WriteAll(int descriptor, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(descriptor, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        bytes.remove_prefix(written);
    }
    return fsync(descriptor) == 0;
}

}  // namespace

bool WriteFileAtomically(const std::filesystem::path& file, std::string_view bytes) {
    std::error_code reportedByTheWrite;
    std::filesystem::create_directories(file.parent_path(), reportedByTheWrite);

    std::string draft = fmt::format("{}{}XXXXXX", file.string(), draftMark);
    const int descriptor = mkstemp(draft.data());
    const bool written =
        descriptor >= 0 && WriteAll(descriptor, bytes) && std::rename(draft.c_str(), file.c_str()) == 0;
    if (!written) Log::Warning("Cannot write {}: {}", file.string(), std::generic_category().message(errno));
    if (descriptor < 0) return false;

    close(descriptor);
    if (!written) unlink(draft.c_str());
    return written;
}

void RemoveDrafts(const std::filesystem::path& folder) {
    std::error_code leftForTheNextTime;
    std::filesystem::recursive_directory_iterator entry(folder, leftForTheNextTime);
    for (; entry != end(entry); entry.increment(leftForTheNextTime)) {
        if (entry->path().extension().native().starts_with(draftMark)) unlink(entry->path().c_str());
    }
}
