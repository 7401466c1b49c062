/*
 * Reads the server's settings, fills the gaps with defaults and new secrets, and writes them back
 * for the next start. `Load` itself saves nothing, so new secrets last only once `Publish` has
 * run.
 */
#include "server/frame/ServerConfig.h"

#include <openssl/rand.h>

#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "net/protocol/StartUpRecords.h"

namespace fs = std::filesystem;

namespace {

constexpr char fileName[] = "config.json";
constexpr char copyName[] = "config.copy.json";

void WriteIfChanged(const fs::path& file, const JsonValue& json) {
    const std::string text = WriteJson(json) + '\n';
    // A missing file differs from any text, so it is written as well.
    if (ReadWholeFile(file) != text && !WriteFileAtomically(file, text)) Throw("{} cannot be written", file.string());
}

}  // namespace

// `folder`, `contentFolder` and `hasTestControls` are left out and so not saved; `Load` takes the
// first two from its arguments.
void ServerConfig::Describe(WireFields& f) {
    f.Within("port", port, 0, 65535);
    f("signing_key", signingKey);
    f("xor_server_key", xorServerKey);
    f("store_key", storeKey);
    f("bundle_identifier", bundleIdentifier);
    f("publish_key", publishKey);
    f("subscribe_key", subscribeKey);
    f("min_client_version", minClientVersion);
    f("client_version", clientVersion);
    f("download_url", downloadUrl);
}

ServerConfig ServerConfig::Load(const fs::path& folder, fs::path contentFolder) {
    std::optional<JsonValue> json = ParseJson(ReadWholeFile(folder / fileName).value_or(""));
    if (!json) json = ParseJson(ReadWholeFile(folder / copyName).value_or(""));
    // An unreadable file without a usable copy stops here, before new secrets could replace the
    // old ones. Only if the file is missing too does an empty object supply the defaults.
    if (!json && fs::exists(folder / fileName)) Throw("{} is not JSON", (folder / fileName).string());
    ServerConfig config = FromWire<ServerConfig>(json.value_or(JsonObject()), WireSource::Reply, fileName);
    config.folder = folder;
    config.contentFolder = std::move(contentFolder);
    return config;
}

void ServerConfig::Publish(std::string trouble) const {
    ServerAddress address{.signingKey = signingKey, .xorServerKey = xorServerKey, .storeKey = storeKey};
    address.SetServerUrl(GetUrl());
    address.trouble = std::move(trouble);
    WriteIfChanged(folder / fileName, ToWire(*this));
    WriteIfChanged(folder / copyName, ToWire(*this));
    // Last, so the keys that a game reads here are already saved.
    WriteIfChanged(folder / ServerAddress::fileName, ToWire(address));
}

std::string ServerConfig::GetUrl() const {
    return fmt::format("http://127.0.0.1:{}/", port);
}

std::string ServerConfig::NewSecret() {
    uint64_t bits[2];
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bits), sizeof(bits)) != 1) Throw("There are no random numbers");
    // Padding keeps the length at 32: a half of 0xab becomes 00000000000000ab.
    return fmt::format("{:016x}{:016x}", bits[0], bits[1]);
}
