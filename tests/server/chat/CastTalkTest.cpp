/*
 * Checks the conversation that the server keeps up in a chat channel by itself, and its answers to
 * players. `Wait` moves the time and gives the server a turn, and `ReadChannel` then fetches the
 * entries as the player sees them.
 */
#include "net/protocol/ChatRecords.h"
#include "net/protocol/RealtimeRecords.h"
#include "net/protocol/TestRecords.h"
#include "server/HandlerTest.h"
#include "social/chat/protocol/ChatEntryInfo.h"

namespace {

class CastTalkTest : public HandlerTest {
protected:
    std::vector<ChatEntryInfo> ReadChannel() {
        std::vector<ChatEntryInfo> entries;
        for (const auto& [message, token] : Ask(GetChannelHistoryRequest{.channel = channel, .count = 100}).messages)
            entries.emplace_back().Deserialize(message.as_object(), player.id);
        return entries;
    }
    void Wait(std::chrono::seconds time) {
        now += time;
        // The time has moved through `now`. The request adds nothing to it and only makes the
        // server act at the new time.
        Ask(MoveClockRequest{0});
    }

    const std::string channel = "ChatGlobal_DE1";
};

TEST_F(CastTalkTest, ANewChannelIsInTheMiddleOfAConversationThatGoesOn) {
    Wait(std::chrono::seconds(1));
    const std::vector<ChatEntryInfo> before = ReadChannel();
    ASSERT_GE(before.size(), 5u);
    EXPECT_LT(before.front().TimeOfSubmission, before.back().TimeOfSubmission);
    Wait(std::chrono::seconds(1));
    EXPECT_EQ(ReadChannel().size(), before.size());
    Wait(std::chrono::days(2));
    // Two days in one step bring a single new entry, not all that could have been said meanwhile.
    EXPECT_EQ(ReadChannel().size(), before.size() + 1);
}

TEST_F(CastTalkTest, PlayersGetAnAnswerSoonerOrLater) {
    Wait(std::chrono::seconds(1));
    const auto isAnswered = [&] {
        return std::ranges::any_of(ReadChannel(), [&](const auto& entry) { return entry.CustomData.contains("by"); });
    };
    // Not every message need be answered, so up to 20 are tried, ten seconds apart.
    for (int i = 0; i < 20 && !isAnswered(); ++i) {
        Ask(PublishRequest{channel, {{"Type", "Chat"}, {"Message", "Anybody there?"}}});
        Wait(std::chrono::seconds(10));
    }
    EXPECT_TRUE(isAnswered());
}

}  // namespace
