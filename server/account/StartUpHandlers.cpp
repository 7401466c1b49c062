#include "core/codecs/XorCrypto.h"
#include "core/time/ServerClock.h"
#include "net/protocol/StartUpRecords.h"
#include "server/frame/Handlers.h"
#include "server/frame/ServerConfig.h"

namespace {

GetClientVersionRequest::Reply GetClientVersion(Call& call, const GetClientVersionRequest&) {
    return {.minVersion = call.config.minClientVersion,
            .version = call.config.clientVersion,
            .downloadUrl = call.config.downloadUrl};
}
HANDLER(GetClientVersion);

GetServerTimeRequest::Reply GetServerTime(Call&, const GetServerTimeRequest&) {
    return {.serverTime = QZUtils::ToIsoText(QZUtils::ServerTimeUtc())};
}
HANDLER(GetServerTime);

GetServerSettingsRequest::Reply GetServerSettings(Call& call, const GetServerSettingsRequest&) {
    const XorCrypto mask(call.config.xorServerKey);
    return {.settings = {{"pnpub", mask.Encrypt(call.config.publishKey)},
                         {"pnsub", mask.Encrypt(call.config.subscribeKey)}}};
}
HANDLER(GetServerSettings);

}  // namespace
