#pragma once

#include "net/protocol/AccountRecords.h"
#include "net/protocol/StartUpRecords.h"
#include "net/transport/QZServerOp.h"

/// Builds the requests of the start-up and those about the account. None has run when it is returned.
class JVServer {
public:
    static OpOf<GetClientVersionRequest> GetClientVersion();
    /// Like every reply, this one sets the client's copy of the server's clock.
    static OpOf<GetServerTimeRequest> GetServerTime();
    static OpOf<GetArchiveUrlRequest> GetArchiveUrl(std::string assetName);

    static OpOf<CheckAuthRequest> CheckAuth(std::string userId, LoginType type, MessageCallback callback = {});
    /// These two fail without troubling the player.
    static ServerOp ReportPlatformID(std::string deviceId, std::string gcId, std::string gpsId,
                                     MessageCallback callback = {});
    static ServerOp UpdateChat(std::string globalChatId, MessageCallback callback = {});
};

/// Builds the requests that change which aliases lead to the player's account.
class JVAuth {
public:
    static ServerOp AuthSocial(std::string alias, MessageCallback callback = {});
    static ServerOp RemapAuthSocial(std::string alias, MessageCallback callback = {});
    static ServerOp DisconnectAuthSocial(std::string alias, MessageCallback callback = {});
};
