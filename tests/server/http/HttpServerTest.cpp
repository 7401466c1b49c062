/*
 * Runs a real HttpServer on a thread of its own and talks to it over loopback with plain sockets,
 * so that the tests control each byte and can also stay silent, stop reading or send half a
 * conversation. Requests go through Connect and Post; WebSockets go through OpenSocket, MakeFrame
 * and Send. The server's side of a WebSocket is set up in AcceptSocket, whose callbacks fill
 * `sockets` and `closedCount`.
 */
#include "server/http/HttpServer.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Hold.h"
#include "support/Eventually.h"

namespace {

/// A server of its own thread, which answers every request with the length of its body. Whoever says something on a
/// WebSocket makes it send 10 MB to all of them, but a text of less than 200 bytes ends the socket.
class HttpServerTest : public testing::Test {
protected:
    ~HttpServerTest() override {
        // Run has to return before the members are destroyed, because the destructor of `serving`
        // waits for its thread.
        http.Stop();
        for (const int connection : connections) close(connection);
    }

    int Connect() {
        const int connection = connections.emplace_back(socket(AF_INET, SOCK_STREAM, 0));
        // A server that never answers makes recv fail after 20 seconds, so the test fails instead
        // of hanging.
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
        // MSG_NOSIGNAL matters because the server may have closed the connection already, and the
        // signal for a broken pipe would end the whole test program. The result is not checked
        // here for the same reason; the missing reply tells enough.
        send(connection, request.data(), request.size(), MSG_NOSIGNAL);
        std::array<char, 1000> reply{};
        const ssize_t count = recv(connection, reply.data(), reply.size(), 0);
        // recv gives 0 at the end of the connection and -1 on an error or a timeout; all of these
        // become an empty text.
        const std::string text(reply.data(), std::max<ssize_t>(count, 0));
        return text.substr(0, text.find('\r'));
    }

    int OpenSocket() {
        const int connection = Connect();
        Send(connection,
             "GET /live/ HTTP/1.1\r\nhost: here\r\nupgrade: websocket\r\nconnection: upgrade\r\n"
             "sec-websocket-version: 13\r\nsec-websocket-key: MDEyMzQ1Njc4OWFiY2RlZg==\r\n\r\n");
        EXPECT_THAT(Receive(connection, 12), "HTTP/1.1 101");
        // Reads up to the blank line that ends the reply's head and not a byte further, so that
        // the next Receive starts exactly at the first frame.
        while (Receive(connection, 1) != "\r" || Receive(connection, 3) != "\n\r\n") {
        }
        return connection;
    }

    /// A frame with a text of this size.
    static std::string MakeFrame(uint16_t size) {
        // 0x81 is a complete text frame, and 0xFE says that it is masked and that a length of two
        // bytes follows, high byte first: 200 becomes 00 C8. Then come four bytes of mask and the
        // text. The WebSocket standard wants this form only for sizes from 126 up.
        return {"\x81\xFE" + std::string{char(size >> 8), char(size)} + std::string(4 + size, '\0')};
    }

    static void Send(int connection, const std::string& bytes) {
        EXPECT_EQ(send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL), std::ssize(bytes));
    }

    /// Fewer bytes mean that the connection has ended.
    static std::string Receive(int connection, size_t count) {
        std::string bytes(count, '\0');
        // MSG_WAITALL blocks until all the bytes are there, so a short result means an end, an
        // error or a timeout.
        bytes.resize(std::max<ssize_t>(recv(connection, bytes.data(), count, MSG_WAITALL), 0));
        return bytes;
    }

    OutgoingReply AcceptSocket() {
        return {.onSocket = [this](std::shared_ptr<ClientSocket> socket) {
            socket->onText = [this](std::string_view said) {
                if (said.size() < 200) return false;
                // The one text is shared by all the sends, so 100 times 100,000 bytes per listener
                // need not be copied here.
                const auto text = std::make_shared<const std::string>(100'000, 'x');
                for (int i = 0; i < 100; ++i) {
                    for (const auto& listener : sockets) listener->Send(text);
                }
                return true;
            };
            socket->onClosed = [this] { ++closedCount; };
            sockets.push_back(std::move(socket));
        }};
    }

    HttpServer http{0};
    std::vector<int> connections;
    std::vector<std::shared_ptr<ClientSocket>> sockets;
    // Atomic because the callbacks count up while the test's thread polls it.
    std::atomic<int> closedCount = 0;
    // Declared last and therefore destroyed first: the thread is joined while the server, the
    // sockets and the counter that it uses still exist.
    std::jthread serving{[this] {
        // The first function answers a request, and the second gives the largest body that a path
        // may have.
        http.Run(
            [this](const IncomingRequest& request) {
                return request.target == "/live/" ? AcceptSocket()
                                                  : OutgoingReply{.body = std::to_string(request.body.size())};
            },
            [](std::string_view target) { return target == "/save/" ? 5000 : 1000; });
    }};
};

TEST_F(HttpServerTest, IdleConnectionsKeepNobodyOut) {
    // There must be more of these than the server keeps open at once, or the first would not have
    // to make room.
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

TEST_F(HttpServerTest, ASocketEndsWhenItsClientSendsTooMuchOrNonsenseOrNothingMore) {
    // Three ways to end: 20,000 bytes are more than a client may send, 199 bytes make onText
    // return false, and the shutdown ends the client's side while it could still receive.
    Send(OpenSocket(), MakeFrame(20'000));
    Send(OpenSocket(), MakeFrame(199));
    shutdown(OpenSocket(), SHUT_WR);
    EXPECT_TRUE(Eventually([&] { return closedCount == 3; }));
    // A plain POST to the socket's path asks for no upgrade, so it is refused with or without a
    // body.
    for (const size_t size : {0, 3}) EXPECT_EQ(Post(Connect(), "/live/", size), "HTTP/1.1 400 Bad Request");
}

TEST_F(HttpServerTest, ASlowReaderKeepsNobodyWaiting) {
    const int slow = OpenSocket();
    const int fast = OpenSocket();
    // A frame of 100,000 bytes has a head of 10: two bytes and a length of eight, without a mask.
    // One round is thus 100 * 100,010 = 10,001,000 bytes.
    constexpr size_t framesWithText = 100 * (100'000 + 10);
    for (int i = 0; i < 3; ++i) {
        // 200 bytes are the least that onText accepts. Each round sends the same amount to `slow`,
        // which reads nothing until the end.
        Send(fast, MakeFrame(200));
        EXPECT_EQ(Receive(fast, framesWithText).size(), framesWithText);
    }
    EXPECT_TRUE(Eventually([&] { return closedCount == 1; }));
    // The server gave up on the slow reader, so only a part of the three rounds ever reaches it.
    EXPECT_LT(Receive(slow, 3 * framesWithText).size(), 3 * framesWithText);
}

}  // namespace
