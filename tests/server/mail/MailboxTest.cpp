#include "server/mail/Mailbox.h"

#include "server/HandlerTest.h"
#include "server/profile/StoredPlayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class MailboxTest : public HandlerTest {
protected:
    MailboxTest() {
        // The welcome letter.
        AsHandler([](Call& call) { call.db.Run("DELETE FROM mails"); });
    }

    void PostLetter(const Letter& letter) {
        AsHandler([&](Call& call) { Mailbox::Post(call, player.id, letter); });
    }

    std::vector<MailRecord> GetMails(std::string mailbox = MailboxNames::Inbox) {
        std::vector<MailRecord> mails;
        for (const std::string& mail : Ask(GetMailRequest{mailbox}).mails)
            mails.push_back(FromWire<MailRecord>(ParseJson(mail).value()));
        return mails;
    }

    std::vector<std::string> GetMailIds() {
        std::vector<std::string> ids;
        for (const MailRecord& mail : GetMails()) ids.push_back(mail.id);
        return ids;
    }

    int CountCoins() {
        int coins = 0;
        AsHandler([&](Call& call) { coins = StoredPlayer::Of(call).GetCurrencyAmount("SoftCurrency"); });
        return coins;
    }

    const Letter gift{.id = "gift", .subject = "!!A", .body = "!!B", .rewards = {RewardEntry("SoftCurrency:100")}};
    const Letter news{.id = "news", .subject = "!!A", .body = "!!B"};
};

TEST_F(MailboxTest, ANewPlayerFindsALetterWithSomethingInIt) {
    player = LogIn("second-device");
    const std::vector<MailRecord> mails = GetMails();
    ASSERT_EQ(mails.size(), 1U);
    EXPECT_GT(Ask(ClaimMailRewardsRequest{{mails[0].id}}).rewards.size(), 0U);
}

TEST_F(MailboxTest, ALetterIsPostedOnceForEachIdEvenAfterItsDeletion) {
    PostLetter(news);
    PostLetter(gift);
    PostLetter(news);
    EXPECT_THAT(GetMailIds(), ElementsAre("gift", "news"));
    Ask(DeleteMailListRequest{{"news"}});
    PostLetter(news);
    EXPECT_THAT(GetMailIds(), ElementsAre("gift"));
}

TEST_F(MailboxTest, NobodyCanHideTheLettersOfTheGameBehindHisOwn) {
    PostLetter(gift);
    PostLetter({.id = "last", .subject = "A", .body = "B", .senderId = "1002", .senderName = "Ben"});
    EXPECT_THAT(Ask(GetMailRequest{MailboxNames::Inbox, 1}).mails, ElementsAre(testing::HasSubstr("gift")));
    EXPECT_THAT(GetMailIds(), ElementsAre("last", "gift"));
}

TEST_F(MailboxTest, TheNextReplyTellsOfANewLetterOnce) {
    PostLetter(gift);
    const Envelope reply = Post(ReadMailRequest{"none"});
    const YKMessageResponse* message = reply.Find(NewMailMessage::type);
    ASSERT_TRUE(message);
    EXPECT_EQ(message->Read<NewMailMessage>().mailId, "gift");
    EXPECT_FALSE(Post(ReadMailRequest{"none"}).Find(NewMailMessage::type));

    PostLetter(news);
    EXPECT_FALSE(Post(GetMailRequest{MailboxNames::Inbox}).Find(NewMailMessage::type)) << "The letter itself came.";
    EXPECT_TRUE(Post(GetMailRequest{MailboxNames::Feuds}).Find(NewMailMessage::type) == nullptr);
}

// Every device sends a request of its own, so only the letter itself can tell that it is empty.
TEST_F(MailboxTest, ALetterIsEmptiedOnce) {
    PostLetter(gift);
    const int before = CountCoins();
    EXPECT_EQ(Ask(ClaimMailRewardsRequest{{"gift"}}).rewards, (JsonArray{"SoftCurrency", 100}));
    EXPECT_EQ(Post(ClaimMailRewardsRequest{{"gift"}}).GetErrorCode(), ErrorCode::LetterIsEmpty);
    Restart();
    EXPECT_EQ(Post(ClaimMailRewardsRequest{{"gift"}}).GetErrorCode(), ErrorCode::LetterIsEmpty);
    EXPECT_EQ(CountCoins(), before + 100);
    EXPECT_TRUE(GetMails()[0].isClaimed);
}

TEST_F(MailboxTest, AnItemThatTheTablesHaveLostCostsOnlyItself) {
    Letter letter = gift;
    letter.rewards.emplace_back("HardCurrency:5");
    PostLetter(letter);
    AsHandler([](Call& call) { call.db.Run("UPDATE mails SET record = replace(record, 'HardCurrency', 'Lost')"); });
    EXPECT_EQ(Ask(ClaimMailRewardsRequest{{"gift"}}).rewards, (JsonArray{"SoftCurrency", 100}));
}

TEST_F(MailboxTest, AClaimWithALetterThatIsGoneGrantsNothing) {
    PostLetter(gift);
    const int before = CountCoins();
    EXPECT_EQ(Post(ClaimMailRewardsRequest{{"gift", "gone"}}).GetErrorCode(), ErrorCode::LetterIsGone);
    EXPECT_EQ(CountCoins(), before);
    EXPECT_FALSE(GetMails()[0].isClaimed);
}

TEST_F(MailboxTest, ALetterThatHoldsSomethingCannotBeDeleted) {
    PostLetter(gift);
    PostLetter(news);
    Ask(DeleteMailListRequest{{"gift", "news", "gone"}});
    EXPECT_THAT(GetMailIds(), ElementsAre("gift"));
    Ask(ClaimMailRewardsRequest{{"gift"}});
    Ask(DeleteMailListRequest{{"gift"}});
    EXPECT_THAT(GetMailIds(), IsEmpty());
}

TEST_F(MailboxTest, ALetterVanishesAtItsEnd) {
    Letter offer = gift;
    offer.end = now + std::chrono::hours(1);
    PostLetter(offer);
    EXPECT_THAT(GetMailIds(), ElementsAre("gift"));
    now += std::chrono::hours(1);
    EXPECT_THAT(GetMailIds(), IsEmpty());
    EXPECT_EQ(Post(ClaimMailRewardsRequest{{"gift"}}).GetErrorCode(), ErrorCode::LetterIsGone);
}

TEST_F(MailboxTest, NobodyReachesTheLettersOfAnother) {
    PostLetter(gift);
    player = LogIn("second-device");
    EXPECT_EQ(Post(ClaimMailRewardsRequest{{"gift"}}).GetErrorCode(), ErrorCode::LetterIsGone);
}

}  // namespace
