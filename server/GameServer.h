#pragma once

#include "server/content/Files.h"
#include "server/frame/Database.h"
#include "server/frame/Handlers.h"
#include "server/frame/ServerConfig.h"
#include "server/frame/StoredAnswers.h"
#include "server/http/HttpServer.h"
#include "server/realtime/PlayerSockets.h"

/// The server without its network: it answers each HTTP request with a file, or by running a handler. A signed request
/// is one transaction, which also stores its answer for a client that asks again.
class GameServer {
public:
    const ServerConfig config;
    Database db;

    /// Opens the state and loads the tables. Throws when either fails.
    explicit GameServer(ServerConfig config);

    /// Only a save needs a large body.
    static size_t GetLargestBody(std::string_view target);
    /// Never throws: a handler that fails is logged, changes nothing, and gets the status 500.
    OutgoingReply Handle(const IncomingRequest& request);
    /// Runs all that is registered with `ON_TICK`. Never throws.
    void Tick();

private:
    /// Each is a transaction of its own. One that fails is logged.
    void RunHooks(std::span<const Handlers::TickHook> hooks, std::string_view occasion);
    OutgoingReply Route(const IncomingRequest& request, std::string_view path, std::string_view query);
    OutgoingReply ServeFile(const IncomingRequest& request, std::string_view path);
    OutgoingReply ServeOpen(const IncomingRequest& request, const Endpoint& endpoint, const RequestForm& form);
    OutgoingReply ServeSigned(const IncomingRequest& request, const Endpoint& endpoint, const RequestForm& form);
    std::string RunHandler(const Endpoint& endpoint, const RequestForm& form, const std::string& playerId);

    PlayerSockets sockets;
    StoredAnswers answers;
    Files files;
};
