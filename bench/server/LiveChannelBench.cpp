/*
 * Compares a chat message that goes to 200 WebSocket subscribers with plain writes of the same
 * text to 200 bare sockets. One HTTP server on a thread of its own serves both, and its handler
 * chooses the way by the path of the request. The bench's own thread holds the client ends: it
 * connects them all first, then times requests on one further connection and empties the
 * listeners' sockets between them. The figure compares the fastest request of each kind.
 */
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "Figure.h"
#include "core/tables/ContentFolder.h"
#include "engine/base/Hold.h"
#include "engine/base/Log.h"
#include "engine/files/TemporaryFolder.h"
#include "net/protocol/RequestForm.h"
#include "server/GameServer.h"
#include "server/account/Sessions.h"
#include "server/frame/ChannelLog.h"

namespace {

constexpr int listenerCount = 200;
constexpr int callCount = 300;
// Both ways send this text, so they differ in the work around it and not in the message.
const std::string payload = WriteJson(JsonObject{{"UDID", "1001"}, {"Message", std::string(200, 'x')}});

/// Connections to a port of this machine, which read only when they are told to.
class Clients {
public:
    ~Clients() {
        for (const int client : clients) close(client);
    }

    int Connect(int port) {
        // The socket joins the list before it connects, so the destructor closes it even when the
        // connection fails and this throws.
        const int client = clients.emplace_back(socket(AF_INET, SOCK_STREAM, 0));
        const sockaddr_in address{AF_INET, htons(static_cast<uint16_t>(port)), {htonl(INADDR_LOOPBACK)}};
        if (connect(client, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) != 0) Throw("No connection");
        return client;
    }

    /// Returns the first bytes of the answer.
    static std::string Ask(int client, const std::string& text) {
        std::array<char, 1024> reply{};
        send(client, text.data(), text.size(), 0);
        // recv gives 0 at the end of the stream and -1 on an error, and both become an empty
        // answer. It is called once, so a long answer may come back in part.
        return std::string(reply.data(), std::max<ssize_t>(recv(client, reply.data(), reply.size(), 0), 0));
    }

    void ReadAll() {
        std::array<char, 4096> bytes;
        for (const int client : clients) {
            // MSG_DONTWAIT makes recv return -1 as soon as a socket is empty, which ends the loop
            // instead of blocking it.
            while (recv(client, bytes.data(), bytes.size(), MSG_DONTWAIT) > 0) {
            }
        }
    }

private:
    std::vector<int> clients;
};

/// The server's ends of connections that speak no protocol at all.
std::vector<int> AcceptAll(Clients& clients) {
    const int listener = socket(AF_INET, SOCK_STREAM, 0);
    // Port 0 lets the system choose a free port, and getsockname then writes the chosen one back
    // into the address.
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(address);
    bind(listener, reinterpret_cast<const sockaddr*>(&address), size);
    listen(listener, listenerCount);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    std::vector<int> accepted;
    for (int i = 0; i < listenerCount; ++i) {
        // One thread can connect first and accept afterwards, because the kernel completes the
        // connection in the listener's queue.
        clients.Connect(ntohs(address.sin_port));
        accepted.push_back(accept(listener, nullptr, nullptr));
    }
    // The accepted connections outlive their listener. The caller owns them and has to close them.
    close(listener);
    return accepted;
}

void OpenWebSocket(Clients& clients, GameServer& server, int port, const std::string& playerId) {
    Sessions::BeginHandshake(server.db, playerId);
    const std::string token = Sessions::Open(server.db, playerId, playerId);
    const int client = clients.Connect(port);
    const std::string answer = Clients::Ask(
        client,
        fmt::format("GET /realtime/ HTTP/1.1\r\nhost: here\r\nupgrade: websocket\r\nconnection: upgrade\r\n"
                    "sec-websocket-version: 13\r\nsec-websocket-key: MDEyMzQ1Njc4OWFiY2RlZg==\r\n{}: {}\r\n\r\n",
                    WireHeader::sessionToken, token));
    const std::string channels = R"({"channels":{"ChatGlobal_EN1":0}})";
    // The first byte marks a whole text message. The second holds the mask bit, which a client has
    // to set, and the length in its other seven bits, which works up to 125 bytes: the 33 bytes
    // here give 0xA1. Four bytes of masking key follow.
    const std::string frame = "\x81" + std::string(1, static_cast<char>(0x80 | channels.size())) + std::string(4, '\0');
    // Waiting for a first answer to the subscription makes sure that the server has dealt with it
    // before anything is timed.
    if (!answer.starts_with("HTTP/1.1 101") || Clients::Ask(client, frame + channels).empty()) Throw("No WebSocket");
}

/// The microseconds of the fastest request. What it makes the server send is read between the requests.
double MeasureRequest(int port, Clients& listeners, const std::string& path) {
    Clients asking;
    const int client = asking.Connect(port);
    // An hour is a start that the first real request will beat.
    std::chrono::duration<double, std::micro> best = std::chrono::hours(1);
    for (int i = 0; i < callCount; ++i) {
        const auto start = std::chrono::steady_clock::now();
        if (!Clients::Ask(client, "GET " + path + " HTTP/1.1\r\n\r\n").starts_with("HTTP/1.1 200")) Throw("Refused");
        best = std::min<decltype(best)>(best, std::chrono::steady_clock::now() - start);
        // This stays outside the timed span. Without it, unread messages would pile up in the
        // sockets over the 300 calls.
        listeners.ReadAll();
    }
    return best.count();
}

}  // namespace

FIGURES(AMessageToAllPlayers) {
    const TemporaryFolder folder;
    GameServer server(ServerConfig::Load(folder.GetPath(), ContentFolder::Demo().GetRoot()));
    HttpServer http(0);
    // The handler below answers by itself instead of calling server.Handle, so it has its own
    // sockets on the server's database and configuration.
    PlayerSockets sockets(server.db, server.config);
    Clients bareListeners;
    // The list is complete before the serving thread starts and does not change afterwards, so the
    // handler reads it without a lock.
    const std::vector<int> connections = AcceptAll(bareListeners);

    const std::jthread serving([&] {
        http.Run(
            [&](const IncomingRequest& request) {
                if (request.target == "/realtime/") return sockets.Open(request);
                if (request.target == "/write/") {
                    for (const int connection : connections) send(connection, payload.data(), payload.size(), 0);
                } else {
                    ChannelLog::Add(server.db, "ChatGlobal_EN1", payload);
                    sockets.Deliver();
                }
                return OutgoingReply{};
            },
            GameServer::GetLargestBody);
    });
    // Declared after the thread and so destroyed before it: the server is told to stop first, and
    // then the thread's destructor can join it.
    const Hold stop([&] {
        http.Stop();
        for (const int connection : connections) close(connection);
    });

    Clients listeners;
    for (int i = 0; i < listenerCount; ++i) OpenWebSocket(listeners, server, http.GetPort(), std::to_string(1 + i));
    const double said = MeasureRequest(http.GetPort(), listeners, "/say/");
    const double written = MeasureRequest(http.GetPort(), bareListeners, "/write/");
    Figure{.name = "A chat message to 200 players",
           .value = said,
           .unit = "us",
           .baselineName = "200 bare writes",
           .baseline = written,
           .goal = "at most twice the baseline",
           .goalIsMet = said <= 2 * written}
        .Print();
}
