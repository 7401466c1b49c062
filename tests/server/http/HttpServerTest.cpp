#include "server/http/HttpServer.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Hold.h"

namespace {

/// A server of its own thread, which answers every request with the length of its body.
class HttpServerTest : public testing::Test {
protected:
    ~HttpServerTest() override {
        http.Stop();
        for (const int connection : connections) close(connection);
    }

    int Connect() {
        const int connection = connections.emplace_back(socket(AF_INET, SOCK_STREAM, 0));
        const timeval longestWait{.tv_sec = 20};
        setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &longestWait, sizeof(longestWait));
        const sockaddr_in address{AF_INET, htons(static_cast<uint16_t>(http.GetPort())), {htonl(INADDR_LOOPBACK)}, {}};
        EXPECT_EQ(connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0);
        return connection;
    }

    /// The first line of the reply; empty if the server closes the connection.
    static std::string Post(int connection, const std::string& path, size_t bodySize) {
        const std::string request = "POST " + path +
                                    " HTTP/1.1\r\nhost: here\r\ncontent-length: " + std::to_string(bodySize) +
                                    "\r\n\r\n" + std::string(bodySize, 'x');
        send(connection, request.data(), request.size(), MSG_NOSIGNAL);
        std::array<char, 1000> reply{};
        const ssize_t count = recv(connection, reply.data(), reply.size(), 0);
        const std::string text(reply.data(), std::max<ssize_t>(count, 0));
        return text.substr(0, text.find('\r'));
    }

    HttpServer http{0};
    std::vector<int> connections;
    std::jthread serving{[this] {
        http.Run(
            [](const IncomingRequest& request) { return OutgoingReply{.body = std::to_string(request.body.size())}; },
            [](std::string_view target) { return target == "/save/" ? 5000 : 1000; });
    }};
};

TEST_F(HttpServerTest, IdleConnectionsKeepNobodyOut) {
    for (int i = 0; i < 400; ++i) Connect();
    EXPECT_EQ(Post(Connect(), "/pay/", 3), "HTTP/1.1 200 OK");
    EXPECT_EQ(Post(connections.front(), "/pay/", 3), "") << "the one that was silent longest has made room";
}

TEST_F(HttpServerTest, ABodyMayBeAsLargeAsItsPathNeeds) {
    EXPECT_EQ(Post(Connect(), "/pay/", 1000), "HTTP/1.1 200 OK");
    EXPECT_EQ(Post(Connect(), "/pay/", 1001), "HTTP/1.1 413 Payload Too Large");
    EXPECT_EQ(Post(Connect(), "/save/", 5000), "HTTP/1.1 200 OK");
    EXPECT_EQ(Post(Connect(), "/save/", 5001), "HTTP/1.1 413 Payload Too Large");
}

}  // namespace
