#include "core/codecs/XorCrypto.h"
#include "core/time/ServerClock.h"
#include "net/protocol/StartUpRecords.h"
#include "server/frame/Handlers.h"
#include "server/frame/ServerConfig.h"

namespace {

ClientVersionRequest::Reply GetClientVersion(Call& call, const ClientVersionRequest&) {
    return {.minVersion = call.config.minClientVersion,
            .version = call.config.clientVersion,
            .downloadUrl = call.config.downloadUrl};
}
HANDLER(GetClientVersion);

ServerTimeRequest::Reply GetServerTime(Call&, const ServerTimeRequest&) {
    return {.serverTime = QZUtils::ToIsoText(QZUtils::ServerTimeUtc())};
}
HANDLER(GetServerTime);

ServerSettingsRequest::Reply GetSettings(Call& call, const ServerSettingsRequest&) {
    const XorCrypto mask(call.config.xorServerKey);
    return {.settings = {{"pnpub", mask.Encrypt(call.config.publishKey)},
                         {"pnsub", mask.Encrypt(call.config.subscribeKey)}}};
}
HANDLER(GetSettings);

}  // namespace
