#include "net/realtime/RealtimeManager.h"

#include <thread>

#include "app/session/SessionManager.h"
#include "core/language/Language.h"
#include "core/util/Guid.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/AccountRecords.h"
#include "net/protocol/RealtimeRecords.h"
#include "net/transport/JVSettings.h"
#include "net/transport/Session.h"
#include "net/transport/WebCall.h"
#include "social/chat/protocol/ChatEntryInfo.h"
#include "social/factions/protocol/FactionRecords.h"
#include "support/OnlineTest.h"

using testing::ElementsAre;

namespace {

/// The cast does not talk here.
constexpr char lobby[] = "ChatGlobal_Test";

/// Another player on the same server, with a game that has no screen.
class OtherPlayer {
public:
    std::string id;

    explicit OtherPlayer(const std::string& deviceId = "other-device") {
        nonce = Ask(PreAuthRequest{deviceId}).nonce;
        const LoginRequest::Reply login = Ask(LoginRequest{.deviceId = deviceId});
        id = login.userId;
        sessionToken = login.sessionToken;
    }

    void Say(std::string text) const {
        ChatEntryInfo entry;
        entry.Message = std::move(text);
        Ask(PublishRequest{lobby, ParseJson(entry.Serialize()).value().as_object()});
    }

    template <class Request>
    typename RequestTraits<Request>::Reply Ask(const Request& request) const {
        RequestForm form = RequestForm::Of(request);
        form.fields[RequestForm::nonceKey] = NewGuid();
        form.Sign(JVSettings::signingKey, nonce);
        const HttpResponse response = WebCall::SendAndWait({.url = JVSettings::SERVER_URL + std::string(Request::path),
                                                            .method = "POST",
                                                            .headers = {{WireHeader::sessionToken, sessionToken}},
                                                            .body = form.Encode()});
        const std::optional<Envelope> reply = Envelope::Parse(response.body);
        EXPECT_TRUE(reply && reply->GetErrorCode() == 0) << response.body;
        return reply->Read<typename RequestTraits<Request>::Reply>();
    }

private:
    std::string nonce;
    std::string sessionToken;
};

class RealtimeManagerTest : public OnlineTest {
protected:
    RealtimeManagerTest() {
        LogIn();
        live.StartDelivery();
        Listen(lobby);
        RunFrames();
    }

    void Listen(const std::string& channel) {
        live.Subscribe(channel, [this](const JsonValue& message, int64_t) {
            heard.emplace_back(message.at("Message").as_string());
        });
    }

    /// The server's clock moves on too, because nobody may speak all the time.
    void HearOther(std::string text) {
        other.Say(std::move(text));
        server.MoveClock(std::chrono::seconds(10));
        RunFrames();
    }

    /// The socket's own thread has to notice, which takes real time.
    void AwaitEndOfSocket() {
        EXPECT_TRUE(RunUntil([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            return !live.IsConnected();
        }));
    }

    RealtimeManager& live = *Build(R"({"class": "RealtimeManager"})")->GetComponent<RealtimeManager>();
    OtherPlayer other;
    std::vector<std::string> heard;
};

TEST_F(RealtimeManagerTest, WhatOthersSayIsThereInTheNextFrame) {
    HearOther("one");
    EXPECT_THAT(heard, ElementsAre("one"));
    Listen("ChatGlobal_Other");
    HearOther("two");
    live.Unsubscribe(lobby);
    HearOther("three");
    EXPECT_THAT(heard, ElementsAre("one", "two"));
}

TEST_F(RealtimeManagerTest, NothingIsLostOrDoubledWhenTheServerDies) {
    HearOther("one");
    server.Kill();
    AwaitEndOfSocket();
    server.Start();
    other.Say("two");
    server.MoveClock(std::chrono::seconds(10));
    other.Say("three");
    server.MoveClock(std::chrono::seconds(10));
    EXPECT_TRUE(RunUntil([&] { return heard.size() >= 3; }, 40));
    HearOther("four");
    EXPECT_THAT(heard, ElementsAre("one", "two", "three", "four"));
}

TEST_F(RealtimeManagerTest, APlayerHearsAtOnceThatHeHasLoggedInElsewhere) {
    Language::ReloadLanguage();
    Build(R"({"use": "ui/services"})");
    const OtherPlayer elsewhere("test-device");
    AwaitEndOfSocket();
    Play("wait exists \"text:Playing elsewhere\" within 2");
}

TEST_F(RealtimeManagerTest, WhatOthersDoReachesTheDispatcherAsIfAReplyHadBroughtIt) {
    const JoinAllianceRequest request{"club_open"};
    const auto joining = MakeOp(request);
    Finish(joining->Send());
    ASSERT_TRUE(joining->succeeded);
    other.Ask(request);
    server.MoveClock(std::chrono::seconds(1));
    RunFrames();
    const YKMessageResponse* pushed = YKMultiplayer::Instance()->GetMessageResponse(PlayerAllianceMessage::type);
    ASSERT_TRUE(pushed);
    EXPECT_TRUE(pushed->Read<PlayerAllianceMessage>().record.faction.HasMember(other.id));
}

}  // namespace
