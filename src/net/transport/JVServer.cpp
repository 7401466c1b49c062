/*
 * Turns the arguments of each call into a request record and wraps it with MakeOp, leaving it to
 * the caller to run the result. Two kinds of requests get more than that: KeepQuiet silences those
 * whose failure does not concern the player, and the one for an archive's address gets a reader of
 * its own for replies in plain text.
 */
#include "net/transport/JVServer.h"

#include "core/util/Strings.h"
#include "engine/network/Url.h"

namespace {

ServerOp KeepQuiet(ServerOp op) {
    op->offersRetry = op->tellsRefusal = false;
    return op;
}

/// Some servers answer with the bare address, with "none" or nothing, or say that the client's copy is still good.
std::optional<Envelope> ReadBareAddress(const HttpResponse& response) {
    // This has to come before the test for success, which a status of 304 does not pass. The
    // envelope has no "url", unlike that of an empty reply, where the field is there but empty.
    if (response.IsNotModified()) return Envelope();
    const std::string address(Trim(response.body));
    const std::optional<Url> url = Url::Parse(address);
    const bool isAddress = address.empty() || EqualsIgnoringCase(address, "none") || (url && url->IsWeb());
    // Other text, such as an error page, gives no envelope even when the status is a success.
    if (!response.IsSuccess() || !isAddress) return std::nullopt;
    // The word "none" is passed on as it came, so whoever reads "url" has to expect it.
    return Envelope{.fields = {{"url", address}}};
}

}  // namespace

OpOf<GetClientVersionRequest> JVServer::GetClientVersion() {
    return MakeOp(GetClientVersionRequest{});
}

OpOf<GetServerTimeRequest> JVServer::GetServerTime() {
    return MakeOp(GetServerTimeRequest{});
}

OpOf<GetArchiveUrlRequest> JVServer::GetArchiveUrl(std::string assetName) {
    const auto op = MakeOp(GetArchiveUrlRequest{std::move(assetName)});
    op->readOther = ReadBareAddress;
    return op;
}

OpOf<CheckAuthRequest> JVServer::CheckAuth(std::string userId, LoginType type, MessageCallback callback) {
    return MakeOp(CheckAuthRequest{std::move(userId), type}, std::move(callback));
}

ServerOp JVServer::ReportPlatformID(std::string deviceId, std::string gcId, std::string gpsId,
                                    MessageCallback callback) {
    const ReportPlatformIdRequest request{std::move(deviceId), std::move(gcId), std::move(gpsId)};
    return KeepQuiet(MakeOp(request, std::move(callback)));
}

ServerOp JVServer::UpdateChat(std::string globalChatId, MessageCallback callback) {
    return KeepQuiet(MakeOp(UpdateChatRequest{std::move(globalChatId)}, std::move(callback)));
}

ServerOp JVAuth::AuthSocial(std::string alias, MessageCallback callback) {
    return MakeOp(ConnectAuthRequest{std::move(alias)}, std::move(callback));
}

ServerOp JVAuth::RemapAuthSocial(std::string alias, MessageCallback callback) {
    // The inner braces fill the part of the request that holds the alias.
    return MakeOp(RemapAuthRequest{{std::move(alias)}}, std::move(callback));
}

ServerOp JVAuth::DisconnectAuthSocial(std::string alias, MessageCallback callback) {
    return MakeOp(DisconnectAuthRequest{std::move(alias)}, std::move(callback));
}
