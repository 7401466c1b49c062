#pragma once

#include <map>

#include "server/http/HttpServer.h"

class Database;
struct ChannelSubscription;
struct ServerConfig;

/// The open sockets of the players who are in the game, one for each, and the channels that each has asked for. They
/// only listen: whatever a player says is an ordinary request.
class PlayerSockets {
public:
    PlayerSockets(Database& db, const ServerConfig& config);

    /// Answers a request for a socket. Without a session it is refused with the status 401.
    OutgoingReply Open(const IncomingRequest& request);
    /// Sends what was said since the last call. It must stand outside of any transaction.
    void Deliver();
    /// Ends the sockets whose players have logged in elsewhere.
    void CloseStrangers();
    /// How many texts have gone to this session's open socket.
    int64_t CountTexts(const std::string& sessionToken) const;

private:
    struct Listener {
        std::shared_ptr<ClientSocket> socket;
        std::string sessionToken;
        std::vector<std::string> channels;
        int64_t textCount = 0;

        void Send(std::shared_ptr<const std::string> text);
    };

    void Add(const std::string& playerId, const std::string& sessionToken, std::shared_ptr<ClientSocket> socket);
    void Remove(const std::string& playerId);
    void Subscribe(const std::string& playerId, std::string_view text);
    int64_t FindStart(int64_t token) const;

    Database& db;
    const ServerConfig& config;
    /// By player id.
    std::map<std::string, Listener> listeners;
    int64_t lastToken;
};
