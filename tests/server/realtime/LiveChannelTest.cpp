#include "core/time/ServerClock.h"
#include "engine/base/Log.h"
#include "net/protocol/Channels.h"
#include "net/protocol/ChatRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RealtimeRecords.h"
#include "net/protocol/TestRecords.h"
#include "server/GameServer.h"
#include "server/HandlerTest.h"
#include "server/frame/Handlers.h"
#include "server/realtime/Presence.h"
#include "server/realtime/Pushes.h"
#include "social/chat/protocol/ChatEntryInfo.h"
#include "social/factions/protocol/FactionRecords.h"
#include "support/LogCapture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr char lobby[] = "ChatGlobal_EN1";

struct NudgeRequest {
    static constexpr std::string_view path = "test_nudge/";
    std::string playerId;
    bool isRefused = false;

    void Describe(WireFields& f) {
        f("player_id", playerId);
        f("is_refused", isRefused);
    }
};

void Nudge(Call& call, const NudgeRequest& request) {
    Pushes::Tell(call, request.playerId, ResultMessage{{{"nudged_by", call.playerId}}});
    if (request.isRefused) Refuse(ErrorCode::Failed);
}
HANDLER(Nudge);

/// Keeps what it gets, and writes each message as "channel: what was said".
struct FakeSocket : ClientSocket {
    std::vector<std::string> heard;
    int64_t lastToken = 0;
    bool isOpen = true;

    void Send(std::shared_ptr<const std::string> text) override {
        const auto message = FromWire<ChannelMessage>(ParseJson(*text).value());
        EXPECT_GE(message.token, lastToken);
        lastToken = message.token;
        if (message.channel.empty()) return;
        const JsonObject* entry = message.payload.if_object();
        heard.push_back(message.channel + ": " +
                        (entry ? std::string(entry->at("Message").as_string()) : WriteJson(message.payload)));
    }
    void Close() override { isOpen = false; }

    void Subscribe(std::map<std::string, int64_t> channels) {
        onText(WriteJson(ToWire(ChannelSubscription{std::move(channels)})));
    }
};

class LiveChannelTest : public HandlerTest {
protected:
    std::shared_ptr<FakeSocket> Connect(const Player& listener, std::map<std::string, int64_t> channels) {
        const OutgoingReply reply =
            Handle({.method = "GET", .target = "/realtime/", .headers = {{"x-session-token", listener.sessionToken}}});
        if (!reply.onSocket) Throw("The socket was refused with {}", reply.status);
        const auto socket = std::make_shared<FakeSocket>();
        reply.onSocket(socket);
        socket->Subscribe(std::move(channels));
        return socket;
    }

    PublishRequest MakeMessage(std::string text, std::string channel = lobby) const {
        ChatEntryInfo entry;
        entry.UDID = player.id;
        entry.Message = std::move(text);
        return {std::move(channel), ParseJson(entry.Serialize()).value().as_object()};
    }

    void Say(std::string text) {
        now += std::chrono::minutes(1);
        Ask(MakeMessage(std::move(text)));
    }

    const Player first = player;
    const Player second = LogIn("second-device");
};

TEST_F(LiveChannelTest, WhatIsSaidReachesAllListenersOnce) {
    const auto speaker = Connect(first, {{lobby, 0}});
    const auto friendly = Connect(second, {{lobby, 0}, {"ChatGlobal_DE1", 0}});
    const auto request = Build(MakeMessage("Hello"));
    Handle(request);
    Handle(request);
    EXPECT_THAT(speaker->heard, ElementsAre("ChatGlobal_EN1: Hello"));
    EXPECT_THAT(friendly->heard, ElementsAre("ChatGlobal_EN1: Hello"));
}

TEST_F(LiveChannelTest, WhoComesBackHearsWhatHeHasMissed) {
    const auto before = Connect(second, {{lobby, 0}});
    Say("one");
    before->onClosed();
    Say("two");
    Restart();
    Say("three");
    const auto after = Connect(second, {{lobby, before->lastToken}});
    Say("four");
    EXPECT_THAT(before->heard, ElementsAre("ChatGlobal_EN1: one"));
    EXPECT_THAT(after->heard, ElementsAre("ChatGlobal_EN1: two", "ChatGlobal_EN1: three", "ChatGlobal_EN1: four"));
}

TEST_F(LiveChannelTest, WhatWasSaidWhileTheClockWasAheadIsNotRepeated) {
    const std::string channel = Channels::OfPlayer(second.id);
    now += std::chrono::hours(24);
    Ask(NudgeRequest{second.id});
    now -= std::chrono::hours(23);
    const int64_t start = QZUtils::EpochTimeMillis() * ChannelMessage::tokensPerMillisecond;
    const auto newcomer = Connect(second, {{channel, start}});
    EXPECT_THAT(newcomer->heard, IsEmpty());
    Ask(NudgeRequest{second.id});
    EXPECT_EQ(newcomer->heard.size(), 1u);
}

TEST_F(LiveChannelTest, APushLeavesOnlyWithItsRequest) {
    const auto pushed = Connect(second, {{Channels::OfPlayer(second.id), 0}});
    EXPECT_LT(Post(NudgeRequest{second.id, true}).GetErrorCode(), 0);
    EXPECT_THAT(pushed->heard, IsEmpty());
    const int64_t replyToken = Post(NudgeRequest{second.id}).fields.at("token").as_int64();
    EXPECT_THAT(pushed->heard,
                ElementsAre("user_" + second.id + R"(: [["1000",0,{"nudged_by":")" + first.id + R"("}]])"));
    EXPECT_GT(replyToken, pushed->lastToken) << "the reply was written later";
}

TEST_F(LiveChannelTest, APlayerSpeaksOnlyForHimselfAndWhereHeBelongs) {
    const auto eavesdropper = Connect(second, {{Channels::OfPlayer(first.id), 0}, {lobby, 0}});
    Ask(NudgeRequest{first.id});

    PublishRequest notice = MakeMessage("You are the champion");
    notice.message["Type"] = "System";
    const std::pair<PublishRequest, int> refused[] = {
        {notice, ErrorCode::BadRequest},
        {MakeMessage(" \t"), ErrorCode::BadRequest},
        {MakeMessage("Hi", Channels::OfPlayer(second.id)), ErrorCode::NotOwned},
        {MakeMessage("Hi", "ChatSomeFaction"), ErrorCode::NotOwned},
    };
    for (const auto& [request, errorCode] : refused) {
        now += std::chrono::minutes(1);
        EXPECT_EQ(Post(request).GetErrorCode(), errorCode) << WriteJson(ToWire(request));
    }
    Say("!!BUTTON_OK");
    EXPECT_THAT(eavesdropper->heard, ElementsAre("ChatGlobal_EN1:  !!BUTTON_OK"));
}

TEST_F(LiveChannelTest, OlderMessagesComeInPages) {
    for (const char* text : {"one", "two", "three"}) Say(text);
    const auto read = [&](std::string before) {
        std::string texts;
        auto page = Ask(GetChannelHistoryRequest{.channel = lobby, .before = std::move(before), .count = 2}).messages;
        for (const auto& message : page) texts += std::string(message.message.at("Message").as_string()) + ' ';
        return std::pair(texts, page.empty() ? "" : std::to_string(page.front().token));
    };
    const auto newest = read("");
    EXPECT_EQ(newest.first, "two three ");
    const auto older = read(newest.second);
    EXPECT_EQ(older.first, "one ");
    EXPECT_EQ(read(older.second).first, "");
    EXPECT_EQ(Post(GetChannelHistoryRequest{.channel = Channels::OfPlayer(second.id), .count = 2}).GetErrorCode(),
              ErrorCode::NotOwned);
}

TEST_F(LiveChannelTest, WhoHasBlockedTheSpeakerGetsNothingUntilHeForgives) {
    const auto block = [&](const std::string& ids) {
        const std::string save = R"({"PlayerData": {"BlockedUsers_uuid": [)" + ids + "]}}";
        player = second;
        Ask(SetClientDataRequest{save, QZUtils::EpochTimeMillis()});
        player = first;
    };
    const auto readHistory = [&] {
        player = second;
        std::string texts;
        for (const auto& message : Ask(GetChannelHistoryRequest{.channel = lobby, .count = 2}).messages)
            texts += std::string(message.message.at("Message").as_string()) + ' ';
        player = first;
        return texts;
    };
    player = second;
    Say("mine");
    player = first;
    const auto listener = Connect(second, {{lobby, 0}});
    Say("one");
    block('"' + first.id + '"');
    Say("two");
    EXPECT_EQ(readHistory(), "mine ");
    const auto again = Connect(second, {{lobby, listener->lastToken}});
    EXPECT_THAT(listener->heard, ElementsAre("ChatGlobal_EN1: one"));
    EXPECT_THAT(again->heard, IsEmpty());
    now += std::chrono::seconds(1);
    block("");
    EXPECT_EQ(readHistory(), "one two ");
}

TEST_F(LiveChannelTest, ABadTextEndsItsSocket) {
    const LogCapture log;
    const auto socket = Connect(second, {});
    EXPECT_TRUE(socket->onText(R"({"channels": {}})"));
    EXPECT_FALSE(socket->onText("rubbish"));
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST_F(LiveChannelTest, ASocketLastsAsLongAsItsSession) {
    EXPECT_EQ(Handle({.method = "GET", .target = "/realtime/"}).status, 401);
    const auto old = Connect(second, {});
    EXPECT_EQ(Presence::GetLastOnline(server->db, second.id), 0);
    const Player elsewhere = LogIn("second-device");
    EXPECT_FALSE(old->isOpen);
    Connect(elsewhere, {})->onClosed();
    EXPECT_EQ(Presence::GetLastOnline(server->db, second.id), QZUtils::EpochTime(now));
    EXPECT_LT(Presence::GetLastOnline(server->db, first.id), 0);

    const auto lost = Connect(elsewhere, {});
    now += std::chrono::hours(1);
    Restart();
    EXPECT_EQ(Presence::GetLastOnline(server->db, second.id), QZUtils::EpochTime(now));
}

TEST_F(LiveChannelTest, ARoomIsAChannelThatTheServerChooses) {
    Ask(RoomPostRequest<ChatRoom::Global>{"EN", MakeMessage("Hello").message});
    const auto room = Ask(RoomHistoryRequest<ChatRoom::Global>{"EN"});
    EXPECT_EQ(room.channel, lobby);
    const auto newest = FromWire<GetChannelHistoryRequest::Message>(ParseJsonOrThrow(room.entries.at(0)));
    EXPECT_EQ(newest.message.at("Message").as_string(), "Hello");
    EXPECT_EQ(Post(RoomHistoryRequest<ChatRoom::Faction>()).GetErrorCode(), ErrorCode::HasNoFaction);
}

}  // namespace
