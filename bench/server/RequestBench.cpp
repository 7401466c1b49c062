/*
 * Compares a signed request that changes an account with the sum of its unavoidable parts, a bare
 * database commit and a bare loopback exchange. All requests are built and signed beforehand, then
 * sent in turn over one connection, first to the real server and then to a handler with a fixed
 * reply. The commit is timed apart, on a database of its own. MeasureWallTime does the timing for
 * all three, and the number that it passes to the work picks the request to send.
 */
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "Figure.h"
#include "core/tables/ContentFolder.h"
#include "core/util/Guid.h"
#include "engine/base/Hold.h"
#include "engine/base/Log.h"
#include "engine/files/TemporaryFolder.h"
#include "net/protocol/AccountRecords.h"
#include "net/protocol/RequestForm.h"
#include "server/GameServer.h"
#include "server/account/Sessions.h"

namespace {

constexpr int rounds = 5;
constexpr int callsPerRound = 1000;

/// The microseconds on the wall that one call takes, in the best round. `work` gets the number of the call.
double MeasureWallTime(const std::function<void(int)>& work) {
    std::chrono::duration<double, std::micro> best = std::chrono::hours(1);
    for (int round = 0; round < rounds; ++round) {
        const auto start = std::chrono::steady_clock::now();
        // The numbers run on from round to round: round 2 starts at 2000. No request is sent twice
        // within one measurement.
        for (int i = 0; i < callsPerRound; ++i) work(round * callsPerRound + i);
        best = std::min<decltype(best)>(best, std::chrono::steady_clock::now() - start);
    }
    return best.count() / callsPerRound;
}

/// Sends the requests one after the other over one loopback connection.
double MeasureRequests(const std::vector<std::string>& requests, HttpServer::Handler handler) {
    HttpServer http(0);
    const std::jthread serving([&] { http.Run(std::move(handler), GameServer::GetLargestBody); });
    const int connection = socket(AF_INET, SOCK_STREAM, 0);
    // This stands before the connect, so a failed connection also closes the socket and stops the
    // server. It is destroyed before the thread, whose join would otherwise wait for a server that
    // still runs.
    const Hold stop([&] {
        close(connection);
        http.Stop();
    });
    const sockaddr_in address{AF_INET, htons(static_cast<uint16_t>(http.GetPort())), {htonl(INADDR_LOOPBACK)}};
    if (connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) != 0) Throw("No connection");

    return MeasureWallTime([&](int call) {
        std::array<char, 1024> reply{};
        send(connection, requests[call].data(), requests[call].size(), 0);
        // The last byte of the buffer stays zero, so the reply can be read as a C string.
        recv(connection, reply.data(), reply.size() - 1, 0);
        // A reply that is an error, or that has arrived in part, does not end like this and stops
        // the bench.
        if (!std::string_view(reply.data()).ends_with(R"("data":[]})")) Throw("A bad reply: {}", reply.data());
    });
}

/// Each request changes the player's account.
std::vector<std::string> MakeRequests(GameServer& server) {
    const std::string nonce = Sessions::BeginHandshake(server.db, "device");
    const std::string token = Sessions::Open(server.db, "device", "1");
    std::vector<std::string> requests;
    for (int i = 0; i < rounds * callsPerRound; ++i) {
        // Another name in each request keeps the later ones from asking for what is already set.
        RequestForm form = RequestForm::Of(UpdateChatRequest{fmt::format("EN{}", i)});
        // The server answers a repeated nonce from its stored replies without running the handler,
        // so each request needs a fresh one. The nonce from the handshake is another thing: it
        // goes into the signature.
        form.fields[RequestForm::nonceKey] = NewGuid();
        // Signing comes last, when the form has all its other fields.
        form.Sign(server.config.signingKey, nonce);
        const std::string body = form.Encode();
        requests.push_back(fmt::format("POST /{} HTTP/1.1\r\n{}: {}\r\ncontent-length: {}\r\n\r\n{}",
                                       UpdateChatRequest::path, WireHeader::sessionToken, token, body.size(), body));
    }
    return requests;
}

}  // namespace

FIGURES(ARequestThatChangesState) {
    const TemporaryFolder folder;
    GameServer server(ServerConfig::Load(folder.GetPath(), ContentFolder::Demo().GetRoot()));
    const std::vector<std::string> requests = MakeRequests(server);
    const double request = MeasureRequests(requests, [&](const IncomingRequest& each) { return server.Handle(each); });

    // The same requests can be sent again here, as this handler looks at nothing in them.
    const double loopback =
        MeasureRequests(requests, [](const IncomingRequest&) { return OutgoingReply{.body = R"({"data":[]})"}; });
    Database bare(folder / "bare.sqlite");
    bare.Run("CREATE TABLE bare (number INTEGER)");
    // Outside a transaction SQLite commits each statement by itself, so one call is one commit.
    const double commit = MeasureWallTime([&](int call) { bare.Run("INSERT INTO bare VALUES (?)", {call}); });

    Figure{.name = "A request that changes state, with its commit",
           .value = request,
           .unit = "us",
           .baselineName = "a bare commit and a bare loopback request",
           .baseline = commit + loopback,
           .goal = "at most twice the baseline",
           .goalIsMet = request <= 2 * (commit + loopback)}
        .Print();
}
