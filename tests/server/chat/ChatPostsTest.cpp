#include "server/chat/ChatPosts.h"

#include "core/time/ServerClock.h"
#include "net/protocol/ChatRecords.h"
#include "server/HandlerTest.h"
#include "server/profile/Holdings.h"
#include "social/chat/protocol/ChatEntryInfo.h"

namespace {

class ChatPostsTest : public HandlerTest {
protected:
    /// Returns what the others read, or the code of the refusal.
    std::string Say(std::string_view text, std::string_view type = "Chat") {
        std::string result;
        AsHandler([&](Call& call) {
            try {
                const JsonObject entry = ChatPosts::Admit(
                    call, {{"UDID", "1"}, {"UserName", "The boss"}, {"Type", type}, {"Message", text}});
                EXPECT_EQ(entry.at("UDID").get_string(), player.id);
                EXPECT_EQ(entry.at("UserName").get_string(), "Ann");
                result = entry.at("Message").get_string();
            } catch (const Refusal& refusal) {
                result = std::to_string(refusal.errorCode);
            }
        });
        return result;
    }

    void SetUp() override {
        AsHandler([](Call& call) { call.State<PlayerStanding>().name = "Ann"; });
    }

    const std::string tooFast = std::to_string(ErrorCode::ChatTooFast);
    const std::string forbidden = std::to_string(ErrorCode::ChatForbidden);
    const std::string badRequest = std::to_string(ErrorCode::BadRequest);
};

TEST_F(ChatPostsTest, PlayersSpeakForThemselvesAndPolitely) {
    const struct {
        std::string_view text;
        std::string_view type;
        std::string result;
    } cases[] = {{" Hello\n<b>you</b> ", "Chat", "Hello <b>you</b>"},
                 {"!!FACTION_SYS_MES_LEFT", "Chat", " !!FACTION_SYS_MES_LEFT"},
                 {"you ÍDIOT", "FactionFeud_Chat", "you *****"},
                 {" \u200B ", "Chat", badRequest},
                 {"You are rich now", "System", badRequest},
                 {"You are rich now", "Nonsense", badRequest}};
    for (const auto& [text, type, result] : cases) {
        now += std::chrono::minutes(1);
        EXPECT_EQ(Say(text, type), result);
    }
}

TEST_F(ChatPostsTest, OneMessageASecondAndTenAMinute) {
    EXPECT_EQ(Say("1"), "1");
    EXPECT_EQ(Say("1"), tooFast);
    for (int i = 2; i <= 10; ++i) {
        now += std::chrono::seconds(1);
        EXPECT_EQ(Say(std::to_string(i)), std::to_string(i));
    }
    now += std::chrono::seconds(50);
    EXPECT_EQ(Say("11"), tooFast);
    now += std::chrono::seconds(1);
    EXPECT_EQ(Say("11"), "11");
}

TEST_F(ChatPostsTest, ABanFromTheChatEnds) {
    AsHandler([&](Call& call) {
        PlayerStanding& standing = call.State<PlayerStanding>();
        standing.isBanned = true;
        standing.banType = 2;
        standing.banEnd = QZUtils::EpochTimeMillis() + 1000;
    });
    EXPECT_EQ(Say("Hello"), forbidden);
    now += std::chrono::seconds(2);
    EXPECT_EQ(Say("Hello"), "Hello");
}

}  // namespace
