#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// A socket in the user's folder. Through it, a second start of the program hands its link to the one that runs.
/// Only the user can send to it.
class LinkSocket {
public:
    /// Returns false if no program listens in that folder.
    static bool Send(const std::filesystem::path& userFolder, std::string_view link);

    /// Listens in a folder that this program has open. If that fails, the log says why, and no link ever comes.
    explicit LinkSocket(const std::filesystem::path& userFolder);
    LinkSocket(const LinkSocket&) = delete;
    ~LinkSocket();

    /// Returns the next link that has come, if any. It may be any text.
    std::optional<std::string> Receive();

private:
    int descriptor;
};
