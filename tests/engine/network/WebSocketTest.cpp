/*
 * Drives real WebSocket clients against a LoopbackServer and checks the order of messages, the
 * reason for each ending and the clean-up. The socket works in the background, so the tests poll
 * it with Eventually: AwaitMessage until something arrives, AwaitEnd until the state is Closed. A
 * server is declared before its sockets and so outlives them.
 */
#include "engine/network/WebSocket.h"

#include <gtest/gtest.h>

#include "LoopbackServer.h"
#include "SlowNameServer.h"
#include "support/Eventually.h"

using namespace std::chrono_literals;

namespace {

// Receive gives nothing while the inbox is empty, so it is asked again and again. When time runs
// out the test is marked as failed and goes on with an empty message.
WebSocket::Message AwaitMessage(WebSocket& socket) {
    std::optional<WebSocket::Message> message;
    EXPECT_TRUE(Eventually([&] { return (message = socket.Receive()).has_value(); })) << socket.GetStatus().error;
    return message.value_or(WebSocket::Message());
}

// The failure is read after the state is Closed, because it says nothing final before that.
NetworkFailure AwaitEnd(const WebSocket& socket) {
    EXPECT_TRUE(Eventually([&] { return socket.GetStatus().state == WebSocket::State::Closed; }));
    return socket.GetStatus().failure;
}

TEST(WebSocketTest, TalksInOrderAndSaysGoodbye) {
    for (const bool secure : {false, true}) {
        const LoopbackServer server(secure);
        WebSocket socket({.url = server.GetUrl(secure ? "wss" : "ws", "/echo"),
                          .headers = {{"X-Token", "champ"}},
                          .trustedCertificates = server.GetCertificateFile()});
        // Bytes of 0xff are not valid UTF-8, so this can travel only as a binary message, hence
        // the `true` below.
        const std::string large(100'000, '\xff');
        // Nothing waits for the handshake here: what is sent early has to be kept and to go out in
        // order.
        socket.Send({"sent while connecting"});
        socket.Send({large, true});
        EXPECT_EQ(AwaitMessage(socket).bytes, "hello champ");
        EXPECT_EQ(AwaitMessage(socket).bytes, "sent while connecting");
        const WebSocket::Message echo = AwaitMessage(socket);
        EXPECT_TRUE(echo.binary && echo.bytes == large);
        EXPECT_EQ(socket.GetStatus().state, WebSocket::State::Open);

        socket.Close();
        EXPECT_FALSE(socket.Send({"too late"}));
        EXPECT_EQ(AwaitEnd(socket), NetworkFailure::None);
    }
}

TEST(WebSocketTest, TellsHowItEnded) {
    const LoopbackServer server;
    const LoopbackServer secure(true);
    // The nameless server dies at the end of this statement, so the address is well formed but
    // nobody listens there any more.
    const std::string gone = LoopbackServer().GetUrl("ws", "/");
    const std::pair<WebSocket::Settings, NetworkFailure> cases[] = {
        {{.url = server.GetUrl("ws", "/bye")}, NetworkFailure::None},
        {{.url = server.GetUrl("ws", "/cut")}, NetworkFailure::Broken},
        {{.url = server.GetUrl("ws", "/silent"), .timeout = 100ms}, NetworkFailure::TimedOut},
        {{.url = server.GetUrl("ws", "/deaf"), .timeout = 300ms}, NetworkFailure::TimedOut},
        {{.url = gone}, NetworkFailure::Unreachable},
        {{.url = server.GetUrl("http", "/echo")}, NetworkFailure::BadRequest},
        {{.url = secure.GetUrl("wss", "/echo")}, NetworkFailure::Untrusted},
        {{.url = secure.GetUrl("wss", "/echo", "localhost"), .trustedCertificates = secure.GetCertificateFile()},
         NetworkFailure::Untrusted},
    };
    for (const auto& [settings, failure] : cases) {
        WebSocket socket(settings);
        EXPECT_EQ(AwaitEnd(socket), failure) << settings.url << ": " << socket.GetStatus().error;
        EXPECT_FALSE(socket.Send({"too late"}));
    }
}

TEST(WebSocketTest, KeepsWhatTheServerSaidAtTheHandshakeAndAtTheEnd) {
    const LoopbackServer server;
    const WebSocket refused({.url = server.GetUrl("ws", "/status/403")});
    EXPECT_EQ(AwaitEnd(refused), NetworkFailure::Broken);
    EXPECT_EQ(refused.GetStatus().handshakeStatus, 403);

    const WebSocket closed({.url = server.GetUrl("ws", "/bye")});
    // The close code and reason come with the end of the connection, so it is awaited first.
    AwaitEnd(closed);
    EXPECT_EQ(closed.GetStatus().closeCode, 1001);
    EXPECT_EQ(closed.GetStatus().closeReason, "closing time");
}

TEST(WebSocketTest, AnInboxThatNobodyEmptiesEndsTheConnection) {
    const LoopbackServer server;
    WebSocket socket({.url = server.GetUrl("ws", "/echo"), .mostInboxBytes = 1000});
    const WebSocket::Message message{std::string(400, 'x')};
    // Takes out the server's greeting, so that it does not count towards the limit.
    AwaitMessage(socket);
    // Five times 400 bytes is twice the limit, but each echo is taken out before the next is sent:
    // unread bytes count, not the sum.
    for (int i = 0; i < 5; ++i) {
        socket.Send(message);
        AwaitMessage(socket);
    }
    // Now nobody reads: two echoes make 800 bytes, the third would make 1200 and passes the limit
    // of 1000.
    for (int i = 0; i < 5; ++i) socket.Send(message);
    EXPECT_EQ(AwaitEnd(socket), NetworkFailure::Broken);
}

TEST(WebSocketTest, DestroyingItHangsUp) {
    const LoopbackServer server;
    // With a timeout of an hour, only the destructor can end the connection within this test.
    std::optional<WebSocket> socket(WebSocket::Settings{.url = server.GetUrl("ws", "/deaf"), .timeout = 1h});
    ASSERT_TRUE(Eventually([&] { return server.GetWaitingCount() == 1; }));
    socket.reset();
    EXPECT_TRUE(Eventually([&] { return server.GetWaitingCount() == 0; }));
}

TEST(WebSocketTest, AHangingNameLookUpDoesNotHoldUpItsOwner) {
    const SlowNameServer names;
    {
        const WebSocket socket({.url = fmt::format("ws://{}/", SlowNameServer::host), .timeout = 100ms});
        ASSERT_TRUE(Eventually([&] { return names.IsAsked(); }));
        EXPECT_EQ(AwaitEnd(socket), NetworkFailure::TimedOut);
    }
    // The look-up still hangs after the socket is gone, so neither the timeout nor the destructor
    // waited for it.
    EXPECT_TRUE(names.IsAsked());
}

}  // namespace
