#pragma once

#include <gmock/gmock.h>

#include "core/time/DateTime.h"
#include "engine/base/Hold.h"
#include "engine/files/TemporaryFolder.h"
#include "net/protocol/RequestForm.h"
#include "server/frame/Call.h"
#include "server/http/HttpServer.h"

class GameServer;

/// A game server inside the test, without its network, with the demo content and one player who is logged in.
///
///     Give("SoftCurrency", 500);
///     EXPECT_EQ(Ask(BuyBeltRequest{"Gold"}).beltId, "Gold");
///     EXPECT_EQ(Post(BuyBeltRequest{"Gold"}).GetErrorCode(), ErrorCode::TooLittleCurrency);
class HandlerTest : public testing::Test {
protected:
    struct Player {
        std::string id;
        std::string sessionToken;
        std::string nonce;
    };

    HandlerTest();
    ~HandlerTest() override;

    Player LogIn(std::string deviceId, std::string aliasId = {});

    /// Sends a request as `player` and returns the whole reply. Throws for any status but 200.
    template <class Request>
    Envelope Post(const Request& request) {
        return Open(Handle(Build(request)));
    }
    /// Returns the request's own reply. Throws if it is refused.
    template <class Request>
    typename RequestTraits<Request>::Reply Ask(const Request& request) {
        return Accept(Post(request)).template Read<typename RequestTraits<Request>::Reply>();
    }

    void Give(std::string itemId, int amount = 1);
    /// Runs `work` like a handler of `player`, to set state up or to look at it.
    void AsHandler(const std::function<void(Call&)>& work);
    /// Stops the server and starts it again on the same folder.
    void Restart();

    template <class Request>
    IncomingRequest Build(const Request& request) const {
        return Build(Request::path, RequestTraits<Request>::GetAccess(), RequestForm::Of(request));
    }
    IncomingRequest Build(std::string_view path, RequestAccess access, RequestForm form) const;
    OutgoingReply Handle(const IncomingRequest& request);
    static Envelope Open(const OutgoingReply& reply);
    static Envelope Accept(Envelope reply);

    /// The server's clock stands still here until the test moves it.
    DateTime now = std::chrono::sys_days(std::chrono::year(2030) / 1 / 7) + std::chrono::hours(12);
    Hold clock;
    TemporaryFolder folder;
    std::unique_ptr<GameServer> server;
    /// Who sends the requests. Assign another `LogIn` to it to be somebody else.
    Player player;
};
