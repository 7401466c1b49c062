#include "net/transport/PrivateServer.h"

#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "engine/base/Log.h"
#include "net/api/YKMultiplayer.h"
#include "net/transport/JVSettings.h"
#include "net/transport/Session.h"
#include "net/transport/WebCall.h"

namespace {

/// Events, leagues and missions follow the calendar, so every run begins at the same time: on a Saturday, when most of
/// them are open.
constexpr DateTime firstMorning = std::chrono::sys_days(std::chrono::year(2026) / 1 / 3) + std::chrono::hours(9);

PrivateServer* current = nullptr;

}  // namespace

PrivateServer::PrivateServer()
    : temporaryFolder(std::in_place), process(temporaryFolder->GetPath(), LocalServer::Use::Test) {
    Start();
    MoveClock(std::chrono::floor<std::chrono::seconds>(firstMorning - QZUtils::DeviceTimeUtc()));
    current = this;
}

PrivateServer::PrivateServer(const std::filesystem::path& folder) : process(folder, LocalServer::Use::Development) {
    Start();
    current = this;
}

PrivateServer::~PrivateServer() {
    current = nullptr;
    if (temporaryFolder) Kill();
}

PrivateServer& PrivateServer::Get() {
    if (!current)
        Throw(
            "only a run with --developer, or with --script or --headless and without --profile, has a server of its "
            "own");
    return *current;
}

bool PrivateServer::Exists() {
    return current != nullptr;
}

void PrivateServer::Start() {
    JVSettings::Init(process.Start());
}

void PrivateServer::Give(std::string itemId, int amount) {
    const std::string reply = Control(GiveRequest{Session::Instance()->player.playerId, std::move(itemId), amount});
    YKMultiplayer::Instance()->UpdateMessagesHandler(ParseJson(reply).value().at("data"));
}

std::string PrivateServer::Post(std::string_view path, RequestForm form) {
    form.fields[RequestForm::nonceKey] = NewGuid();
    form.Sign(JVSettings::signingKey, "");
    const Ref<Session> session = Session::FindInstance();
    const HttpResponse response = WebCall::SendAndWait(
        {.url = JVSettings::SERVER_URL + std::string(path),
         .method = "POST",
         .headers = {{WireHeader::sessionToken, session ? session->sessionToken : ""}, {WireHeader::lockstep, "1"}},
         .body = form.Encode()});
    const std::optional<Envelope> reply = Envelope::Parse(response.body);
    if (!reply || reply->GetErrorCode() < 0)
        Throw("the server did not take {}: {}{}", path, response.error, response.body);
    WebCall::TakeServerTime(response);
    return response.body;
}
