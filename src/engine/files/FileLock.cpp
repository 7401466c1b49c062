#include "engine/files/FileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstring>

#include "engine/base/Log.h"

namespace {

Hold Lock(const std::filesystem::path& file, int operation) {
    const int descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (descriptor < 0) Throw("{} cannot be opened: {}", file.string(), std::strerror(errno));
    Hold lock([descriptor] { close(descriptor); });
    while (flock(descriptor, operation) != 0) {
        if (errno == EWOULDBLOCK) return {};
        if (errno != EINTR) Throw("{} cannot be locked: {}", file.string(), std::strerror(errno));
    }
    return lock;
}

}  // namespace

Hold LockFile(const std::filesystem::path& file, LockMode mode) {
    return Lock(file, mode == LockMode::Shared ? LOCK_SH : LOCK_EX);
}

Hold TryLockFile(const std::filesystem::path& file) {
    return Lock(file, LOCK_EX | LOCK_NB);
}
