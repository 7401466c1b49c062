#pragma once

#include <filesystem>
#include <string>

class WireFields;

/// The file "config.json" in the server's folder, and what the server was started with.
struct ServerConfig {
    std::filesystem::path folder;
    std::filesystem::path contentFolder;
    bool hasTestControls = false;

    /// The port of the last start, so that a running game finds the server again. 0 lets the system choose.
    int port = 0;
    std::string signingKey = NewSecret();
    std::string xorServerKey = NewSecret();
    /// The stand-in for the platform's store signs its receipts with this, and names this program in them.
    std::string storeKey = NewSecret();
    std::string bundleIdentifier = "game.slambuckle";
    /// The keys of the realtime channels.
    std::string publishKey = NewSecret();
    std::string subscribeKey = NewSecret();
    std::string minClientVersion = "1.0.0";
    std::string clientVersion = "1.0.0";
    std::string downloadUrl;

    /// What the file lacks is made up, at the first start all of it. Its copy takes the place of a damaged file;
    /// without one, that throws.
    static ServerConfig Load(const std::filesystem::path& folder, std::filesystem::path contentFolder);
    /// Saves the file, and writes the `ServerAddress` by which the games know that the server listens.
    /// `trouble` is the key of a text that they show to the player, or empty.
    void Publish(std::string trouble = {}) const;
    std::string GetUrl() const;
    void Describe(WireFields& f);

    /// 32 hexadecimal digits that nobody can guess.
    static std::string NewSecret();
};
