/*
 * Chooses the game server at start-up and keeps the user's own one running. Connect first looks
 * for a named address, from the option or the settings file, and starts a local server if there is
 * none. A private server is held by this object alone, while the user's server is shared with a
 * routine that calls Start on it again and again. The address in use ends up in JVSettings, which
 * is where requests take their URL and keys from.
 */
#include "net/transport/ServerLink.h"

#include "core/text/QelLocalization.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/files/Assets.h"
#include "engine/files/ReadFile.h"
#include "engine/network/Url.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/World.h"
#include "engine/storage/UserFolder.h"
#include "net/transport/JVSettings.h"
#include "net/transport/PrivateServer.h"
#include "net/transport/WebCall.h"
#include "resources/loading/IAlertService.h"

namespace {

constexpr double secondsBetweenChecks = 2;

// No profile can have these names.
std::filesystem::path GetUsersServerFolder() {
    return UserFolder::GetPathOfProfile("default").replace_filename(".server");
}
std::filesystem::path GetDevelopersServerFolder() {
    return UserFolder::GetPathOfProfile("default").replace_filename(".developer-server");
}

/// The profile's copy of the file wins over the program's.
ServerAddress ReadNamedServer() {
    const std::optional<std::string> own = ReadWholeFile(UserFolder::Locate(ServerAddress::fileName));
    // The fallback depends on whether the profile's file can be read, not on its content: a copy
    // that does not parse yields a null value here, and the program's file is not consulted.
    const JsonValue json = ParseJson(own ? *own : Assets::ReadText(ServerAddress::fileName)).value_or(JsonValue());
    return FromWire<ServerAddress>(json, WireSource::Reply, ServerAddress::fileName);
}

/// Settings without keys get those of the user's own server, so that --server also reaches that one.
ServerAddress AddMissingKeys(ServerAddress address) {
    // The signing key alone decides. If it is present, the address passes through unchanged, even
    // without the other key; if it is missing, both keys are replaced together so that they belong
    // to the same server.
    if (!address.signingKey.empty()) return address;
    const std::optional<ServerAddress> own = LocalServer::ReadAddress(GetUsersServerFolder());
    if (!own)
        Throw("The keys of {} are unknown: copy its {} to {}", address.serverUrl, ServerAddress::fileName,
              UserFolder::GetPath().string());
    address.signingKey = own->signingKey;
    address.xorServerKey = own->xorServerKey;
    return address;
}

/// Waits for a scene that can show it. The reason is in the server's words, for whoever can mend it.
Routine TellPlayer(std::string textKey, std::string reason) {
    co_await Until([] { return HasNeighbour<IAlertService>(); });
    // The lambda may refer to textKey and reason because both are by-value parameters, which live
    // in the coroutine until the player has closed the alert.
    co_await PlayersAnswer([&](Completion closed) {
        Neighbour<IAlertService>().ShowAlert(QelLocalization::Get("!!SERVER_TROUBLE"),
                                             QelLocalization::Get(textKey) + "\n" + reason,
                                             QelLocalization::Get("!!BUTTON_OK"), std::move(closed));
    });
}

// Does not let a failed start escape: the program runs on, the player is told, and KeepRunning
// tries again.
void StartUsersServer(LocalServer& server) {
    try {
        const ServerAddress address = server.Start();
        JVSettings::Init(address);
        // A server can start and still report trouble. That text is a localization key, so it is
        // passed as one, with no further reason.
        if (!address.trouble.empty()) World::StartRoutine(TellPlayer(address.trouble, ""));
    } catch (const std::exception& error) {
        Log::Warning("{}", error.what());
        World::StartRoutine(TellPlayer("!!SERVER_DID_NOT_START", error.what()));
    }
}

// The routine shares ownership, so the server object exists for as long as the loop does. A
// failure here is logged without an alert, or the player would get a new one every two seconds.
Routine KeepRunning(std::shared_ptr<LocalServer> server) {
    while (true) {
        co_await RealSeconds(secondsBetweenChecks);
        try {
            const ServerAddress address = server->Start();
            // A restarted server may have another URL; the settings are left alone while it is the
            // same.
            if (address.serverUrl != JVSettings::SERVER_URL) JVSettings::Init(address);
        } catch (const std::exception& error) {
            Log::Warning("{}", error.what());
        }
    }
}

}  // namespace

ServerLink::ServerLink(Application& application) : application(application) {
    application.GetCommandLine().Add("--server", "URL", "play on this game server, not on the local one",
                                     [this](std::string_view text) {
                                         // The assignment inside the call stores the text for
                                         // Connect, which runs later.
                                         const std::optional<Url> parsed = Url::Parse(url = text);
                                         if (!parsed || !parsed->IsWeb()) Throw("\"{}\" is not a web address", text);
                                     });
}

// Defined here because the header only forward-declares PrivateServer, and unique_ptr needs the
// complete type to delete it.
ServerLink::~ServerLink() = default;

void ServerLink::Connect(bool forDeveloper) {
    // Taken before a server is chosen, since a WebCall looks at the hold when it is made. The
    // member keeps lockstep on for the life of this object.
    if (application.IsHeadless() || application.IsTrialRun()) lockstep = WebCall::HoldLockstep();
    ServerAddress named = ReadNamedServer();
    if (!url.empty()) named.SetServerUrl(url);

    // A named server comes before the local ones, even in a trial run or for a developer.
    if (!named.serverUrl.empty()) {
        JVSettings::Init(AddMissingKeys(named));
    } else if (application.IsTrialRun()) {
        privateServer = std::make_unique<PrivateServer>();
    } else if (forDeveloper) {
        privateServer = std::make_unique<PrivateServer>(GetDevelopersServerFolder());
    } else {
        usersServer = std::make_shared<LocalServer>(GetUsersServerFolder(), LocalServer::Use::Game);
        StartUsersServer(*usersServer);
        // Started even if the first start failed, which makes it the retry as well.
        World::StartRoutine(KeepRunning(usersServer));
    }
}
