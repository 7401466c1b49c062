#pragma once

#include <string>
#include <string_view>

#include "net/protocol/StartUpRecords.h"

/// The client's configuration, from "global_settings.json" and "server_settings.json". It lasts for the process.
class JVSettings {
public:
    /// Ends with "/".
    static inline std::string SERVER_URL;
    /// The server's host in lower case without its last two labels. Empty for a shorter name and for an IP address.
    static inline std::string SERVER_SUBDOMAIN_NAME;
    static inline std::string signingKey;
    /// The mask of the scrambled server settings.
    static inline std::string xorServerKey;
    /// The stand-in for the platform's store signs its receipts with this.
    static inline std::string storeKey;
    static inline std::string odlVersionUrl;
    static inline std::string odbVersionUrl;

    static inline std::string bundleIdentifier;
    static inline std::string clientVersion;
    static inline std::string buildNumber;

    /// Reads "global_settings.json" and takes the server's address. `ServerLink` calls it.
    static void Init(const ServerAddress& server);
};
