#pragma once

#include "net/protocol/Message.h"

// What a starting client asks the server, apart from its account.

struct GetClientVersionRequest {
    static constexpr std::string_view path = "account/client_version/";
    static constexpr RequestAccess access = RequestAccess::Open;

    struct Reply {
        /// A client below this one must update.
        std::string minVersion;
        std::string version;
        std::string downloadUrl;

        void Describe(WireFields& f) {
            f("min_version", minVersion);
            f("version", version);
            f("download_url", downloadUrl);
        }
    };
};

struct GetServerTimeRequest {
    static constexpr std::string_view path = "time/server_time/";
    static constexpr RequestAccess access = RequestAccess::Open;

    struct Reply {
        /// ISO 8601, with "Z".
        std::string serverTime;

        void Describe(WireFields& f) { f("server_time", serverTime); }
    };
};

struct GetArchiveUrlRequest {
    static constexpr std::string_view path = "yk_blueprint/get_blueprints_zip_url/";
    static constexpr RequestAccess access = RequestAccess::Key;
    /// "blueprints", "blueprints_<variant>", "levels" or "localization_<language code>".
    std::string assetName;

    void Describe(WireFields& f) { f("asset_name", assetName); }

    struct Reply {
        std::string url = "none";

        void Describe(WireFields& f) { f("url", url); }
        bool HasArchive() const;
    };
};

struct GetServerSettingsRequest {
    static constexpr std::string_view path = "yk_multiplayer/get_settings/";

    struct Reply {
        /// "pnpub" and "pnsub" are masked with the setting "xor_server_key".
        JsonObject settings;

        void Describe(WireFields& f) { f("settings", settings); }
    };
};

/// The file "server_settings.json": how a client reaches a server. The local server writes one into its folder.
struct ServerAddress {
    static constexpr char fileName[] = "server_settings.json";
    /// Ends with "/".
    std::string serverUrl;
    std::string signingKey;
    std::string xorServerKey;
    std::string storeKey;
    std::string odlVersionUrl;
    std::string odbVersionUrl;
    /// The key of a text about what is wrong with the server's files, or empty.
    std::string trouble;

    void Describe(WireFields& f) {
        f.Optional("server_url", serverUrl);
        f.Optional("signing_key", signingKey);
        f.Optional("xor_server_key", xorServerKey);
        f.Optional("store_key", storeKey);
        f.Optional("odl_version_url", odlVersionUrl);
        f.Optional("odb_version_url", odbVersionUrl);
        f.Optional("trouble", trouble);
    }

    /// Also points both version files at that server.
    void SetServerUrl(std::string url);
};
