/*
 * Passes links between two processes over a Unix datagram socket at a fixed name in the user's
 * folder. The receiver binds that path and the sender connects to it. One datagram carries one
 * link, so no framing is needed, and the descriptors are non-blocking, so neither side waits for
 * the other.
 */
#include "engine/app/LinkSocket.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>

#include "engine/base/Log.h"

namespace fs = std::filesystem;

namespace {

constexpr char socketName[] = "links.socket";
constexpr size_t longestLink = 2048;

int OpenSocket() {
    return socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
}

/// Calls `bind` or `connect`. Returns false, with the reason in `errno`, if that fails.
bool Attach(int descriptor, const fs::path& userFolder, decltype(connect)* attach) {
    const std::string path = userFolder / socketName;
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // Equality is refused too, which leaves room for the terminating zero that the cleared address
    // already holds.
    if (path.size() >= sizeof(address.sun_path)) {
        errno = ENAMETOOLONG;
        return false;
    }
    path.copy(address.sun_path, path.size());
    return attach(descriptor, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
}

}  // namespace

bool LinkSocket::Send(const fs::path& userFolder, std::string_view link) {
    const int descriptor = OpenSocket();
    // The length is checked first, since the receiver's buffer would cut a longer link short. A
    // full queue at the receiver also ends in false.
    const bool isSent = link.size() <= longestLink && Attach(descriptor, userFolder, connect) &&
                        send(descriptor, link.data(), link.size(), MSG_NOSIGNAL) == std::ssize(link);
    close(descriptor);
    return isSent;
}

LinkSocket::LinkSocket(const fs::path& userFolder) : descriptor(OpenSocket()) {
    // No other program has the folder open, so a socket in it is what an earlier one has left.
    std::error_code absent;
    fs::remove(userFolder / socketName, absent);
    // `bind` creates the socket file with the permissions that the mask leaves, here reading and
    // writing for the owner alone. The mask belongs to the whole process, so it is put back at
    // once.
    const mode_t usualMask = umask(S_IXUSR | S_IRWXG | S_IRWXO);
    const bool isBound = Attach(descriptor, userFolder, bind);
    const int reason = errno;
    umask(usualMask);
    if (!isBound) Log::Warning("No other start can hand a link to this one: {}", std::strerror(reason));
}

LinkSocket::~LinkSocket() {
    close(descriptor);
}

std::optional<std::string> LinkSocket::Receive() {
    std::array<char, longestLink> link;
    // With nothing waiting the result is -1, and an empty datagram gives 0; both count as no link.
    const ssize_t size = recv(descriptor, link.data(), link.size(), 0);
    return size > 0 ? std::optional(std::string(link.data(), size)) : std::nullopt;
}
