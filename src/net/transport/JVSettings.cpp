/*
 * Fills the static settings once the server's address is known, partly from that address and
 * partly from the app's own files and platform.
 */
#include "net/transport/JVSettings.h"

#include "core/json/FieldReaders.h"
#include "core/platform/Platform.h"
#include "core/util/Strings.h"
#include "engine/files/Assets.h"
#include "engine/network/Url.h"

namespace {

std::string GetSubdomain(const std::string& serverUrl) {
    const std::optional<Url> url = Url::Parse(serverUrl);
    // An IPv6 address starts with a bracket, and one of IPv4 has only digits and dots.
    if (!url || url->host.starts_with('[') || url->host.find_first_not_of("0123456789.") == std::string::npos)
        return "";
    // With fewer than two dots the search below would find no second one and return the whole
    // host.
    if (std::ranges::count(url->host, '.') < 2) return "";
    // From "A.b.c.d" this leaves "a.b".
    return ToLower(url->host.substr(0, url->host.rfind('.', url->host.rfind('.') - 1)));
}

}  // namespace

void JVSettings::Init(const ServerAddress& server) {
    SERVER_URL = server.serverUrl;
    SERVER_SUBDOMAIN_NAME = GetSubdomain(server.serverUrl);
    signingKey = server.signingKey;
    xorServerKey = server.xorServerKey;
    storeKey = server.storeKey;
    odlVersionUrl = server.odlVersionUrl;
    odbVersionUrl = server.odbVersionUrl;

    const JsonValue global = ParseJsonOrThrow(Assets::ReadText("global_settings.json"));
    bundleIdentifier = QZUtils::LoadString(global.as_object(), "bundle_identifier");
    clientVersion = Platform::versionName;
    buildNumber = std::to_string(Platform::versionCode);
}
