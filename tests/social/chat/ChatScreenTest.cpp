#include "engine/widgets/ScrollView.h"
#include "frontend/navigation/FrontEndTest.h"
#include "profile/StackCountManager.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/chat/ChatScrollerController.h"
#include "social/chat/tiles/GXUIChatEntryItem.h"

namespace {

class ChatScreenTest : public FrontEndTest {
protected:
    ChatScreenTest() : chat(screen->AddComponent<ChatChannelManager>()->GetChannel(ChatChannelType::GLOBAL)) {}

    void Say(int64_t token, std::string_view id, std::string_view text) {
        const int64_t time = QZUtils::EpochTimeMillis() + token * 1000;
        chat.Receive(JsonObject{{"UDID", id}, {"UserName", id}, {"Message", text}, {"TimestampSubmissionMS", time}},
                     token);
    }

    void OpenChat() {
        Push("frontEnd_chat");
        list = UIManager::Instance()->TopScreen()->GetObject().GetComponentInChildren<ChatScrollerController>();
    }

    std::string GetTopMessage() const {
        return list->GetActiveCells().front()->GetComponent<GXUIChatEntryItem>()->GetEntry()->Message;
    }
    /// Where that message stands on the screen.
    float FindTop(std::string_view text) const {
        for (const Ref<SceneObject> cell : list->GetActiveCells()) {
            if (cell->GetComponent<GXUIChatEntryItem>()->GetEntry()->Message == text)
                return std::round(cell->GetTransform().GetPosition().y);
        }
        return -1;
    }

    ChatChannel& chat;
    Ref<ChatScrollerController> list;
};

TEST_F(ChatScreenTest, MessagesStandInTheServersOrderAndOnce) {
    for (const int64_t token : {30, 10, 20, 10}) Say(token, "Ann", std::to_string(token));
    std::string texts;
    for (const auto& entry : chat.GetEntries()) texts += entry->Message + ' ';
    EXPECT_EQ(texts, "10 20 30 ");
}

TEST_F(ChatScreenTest, TheBadgeCountsWhatOthersHaveSaidSinceThePlayerLooked) {
    const auto getBadge = [] { return StackCountManager::Instance()->Get(StackCountType::stack_GlobalChat); };
    account.Social.BlockUser("Bob", "Bob");
    Say(1, "Ann", "Hi");
    Say(1, "Ann", "Hi");
    Say(2, "", "Hello");
    Say(3, "Bob", "Boo");
    Say(4, "Ann", "Bye");
    EXPECT_EQ(getBadge(), 2);
    now += 10;
    OpenChat();
    EXPECT_EQ(getBadge(), 0);
}

TEST_F(ChatScreenTest, NobodyIsTornAwayFromWhatHeReads) {
    for (int i = 100; i < 140; ++i) Say(i, "Ann", fmt::format("Message {}", i));
    OpenChat();
    EXPECT_TRUE(list->IsAtEnd());
    Say(140, "Ann", "Message 140");
    RunFrames(2);
    EXPECT_TRUE(list->IsAtEnd());

    list->SetScrollerPos(900);
    RunFrames(2);
    const std::string message = GetTopMessage();
    const float top = FindTop(message);
    Say(141, "Ann", "newer");
    Say(99, "Ann", "older");
    RunFrames(2);
    EXPECT_EQ(FindTop(message), top);
    Say(142, "", "my own");
    RunFrames(2);
    EXPECT_TRUE(list->IsAtEnd());
}

struct OlderMessages : ChatChannelLoadMoreMessages {
    bool ShouldLoadMoreChatMessages() const override { return true; }
    void LoadMoreChatMessages(Completion loaded) override { requests.push_back(loaded); }

    std::vector<Completion> requests;
};

TEST_F(ChatScreenTest, OnePullAtTheTopLoadsOnePageAboveWhatIsRead) {
    OlderMessages older;
    for (int i = 100; i < 130; ++i) Say(i, "Ann", fmt::format("Message {}", i));
    OpenChat();
    list->SetChannel(&older);
    EXPECT_THAT(older.requests, testing::IsEmpty());
    Play("wheel ScrollerController -60 \n wait exists Loading");
    ASSERT_EQ(older.requests.size(), 1u);
    RunSeconds(1);
    const std::string message = GetTopMessage();
    const float top = FindTop(message);

    // A page that shows nothing new is not the one that the player wants.
    older.requests[0].Done();
    RunFrames(2);
    ASSERT_EQ(older.requests.size(), 2u);
    for (int i = 90; i < 100; ++i) Say(i, "Ann", fmt::format("Message {}", i));
    older.requests[1].Done();
    Play("wait gone Loading \n wait 1");
    EXPECT_EQ(older.requests.size(), 2u);
    EXPECT_EQ(FindTop(message), top);
}

TEST_F(ChatScreenTest, BlockedPlayersAreNotHeard) {
    Say(1, "Ann", "Hi");
    Say(2, "Bob", "Boo");
    OpenChat();
    account.Social.BlockUser("Bob", "Bob");
    Say(3, "Bob", "Boo again");
    Play(R"(wait gone "text:Boo" 
            expect exists "text:You have blocked this player."
            expect gone "text:Boo again"
            expect exists text:Hi)");
    account.Social.UnblockUser("Bob");
    Play(R"(wait exists "text:Boo again" 
            expect exists text:Boo)");
}

}  // namespace
