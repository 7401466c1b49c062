#pragma once

#include <filesystem>

#include "engine/base/Hold.h"
#include "net/protocol/StartUpRecords.h"

/// The server program of one folder, on this machine. The server ends by itself once no process has a `LocalServer`
/// of its folder any more, however those processes end.
class LocalServer {
public:
    enum class Use {
        Game,
        /// With the test controls.
        Development,
        /// Also with a clock that only they move on, and without a log.
        Test
    };

    LocalServer(std::filesystem::path folder, Use use);
    LocalServer(const LocalServer&) = delete;

    const std::filesystem::path& GetFolder() const { return folder; }

    /// Starts the server unless it is running, and waits until it listens. Throws when it does not.
    ServerAddress Start();
    /// Ends a server that this object started, as a power cut would.
    void Kill();
    /// Where the server of a folder listens, or listened last. None if it has never run.
    static std::optional<ServerAddress> ReadAddress(const std::filesystem::path& folder);

private:
    bool IsRunning() const;
    void Spawn();
    /// None if the server has ended, or does not listen in time.
    std::optional<ServerAddress> AwaitAddress();

    std::filesystem::path folder;
    Use use;
    Hold presence;
    int processId = 0;
};
