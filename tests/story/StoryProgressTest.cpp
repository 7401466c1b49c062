#include "story/quests/StoryProgress.h"

#include "core/events/GlobalEvent.h"
#include "modes/pve/tables/QuestData.h"
#include "story/compendium/CompendiumBadges.h"
#include "story/compendium/GRCompendiumData.h"
#include "story/compendium/tables/FeedData.h"
#include "story/quests/QuestProgression.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"

using testing::ElementsAre;

namespace {

class StoryProgressTest : public ProfileTest {
protected:
    static void Finish(const char* id) { StoryProgress::Finish(*QuestDataManager::Instance().GetData(id)); }

    GRCompendiumData& book = GRCompendiumData::Current();
};

TEST_F(StoryProgressTest, EachEventComesOnceAndTheBookSurvivesASave) {
    for (int time = 0; time < 2; ++time) {
        for (const char* id : {"Q_Story_1_1_T2", "Q_Story_1_1_T1", "Q_Story_1_1_T3", "Q_Story_1_1"}) Finish(id);
    }
    EXPECT_THAT(book.NewFeedIdList, ElementsAre("Feed_Hook", "Feed_Owl", "Feed_Glass", "Feed_Wool"));
    EXPECT_THAT(*book.Unlocked, ElementsAre("Photo_Hook"));
    EXPECT_TRUE(StoryProgress::Get().IsQuestComplete("Q_Story_1_1"));
    EXPECT_EQ(StoryProgress::Get().GetNextQuest()->ID, "Q_Story_1_2");

    GRCompendiumData read;
    read.LoadFromDict(book.ToDict());
    EXPECT_EQ(read.ToDict(), book.ToDict());
    EXPECT_THAT(read.FindEvent("Feed_Hook")->likeables, ElementsAre("Post_Hook"));
    EXPECT_EQ(read.FindEvent("Feed_Hook")->GetTime(), QZUtils::EpochToDateTime(now));
}

TEST_F(StoryProgressTest, AQuestIsCompletedTaskByTaskAcrossASave) {
    QuestDataManager& table = QuestDataManager::Instance();
    table.LoadText(R"([{"QuestID": "A", "j0": "Arc"}, {"QuestID": "^"}, {"QuestID": "^"}, {"QuestID": "B", "j0": "Arc"},
                       {"QuestID": "SQ_C", "j0": "Side"}, {"QuestID": "^"}])");
    const QuestData& quest = *table.GetData("A");
    QuestProgression& story = StoryProgress::Get();
    EXPECT_FALSE(story.TryCompleteTask(*quest.Tasks[0]));
    EXPECT_TRUE(story.TryStartNewQuest("A"));
    EXPECT_TRUE(story.TryCompleteTask(*quest.Tasks[0]));
    EXPECT_FALSE(story.TryCompleteTask(*quest.Tasks[0]));
    EXPECT_FALSE(story.TryCompleteQuest(quest));

    const JsonObject saved = std::exchange(story, {}).ToDict();
    story.LoadFromDict(saved);
    EXPECT_THAT(story.GetActiveTaskIDsForQuest("A"), ElementsAre("A_T2"));
    story.TryCompleteTask(*quest.Tasks[1]);
    EXPECT_TRUE(story.TryCompleteQuest(quest));
    EXPECT_FALSE(story.ToDict().contains("ActiveQuestIDs"));
    EXPECT_FALSE(story.TryStartNewQuest("A"));
    EXPECT_EQ(story.GetNextQuest()->ID, "B");
    EXPECT_EQ(story.GetRemainingQuestsData().GetTotal(), 2);
    EXPECT_FALSE(story.CanCompleteArc("Arc"));
}

TEST_F(StoryProgressTest, TheBadgesCountWhatIsNewAndWhatCanBePaid) {
    EXPECT_EQ(CompendiumBadges::CountPayableQuests(), 0);
    Give("HardCurrency", 7);
    EXPECT_EQ(CompendiumBadges::CountPayableQuests(), 1) << "The first quest costs 7 in all.";
    Finish("Q_Story_1_1_T1");
    Give("HardCurrency", 2);
    EXPECT_EQ(CompendiumBadges::CountPayableQuests(), 1);

    ReceiveRoster({"CH_comet", "CH_oma"});
    EXPECT_EQ(CompendiumBadges::CountNewFriends(), 2);
    CompendiumBadges::MarkFriendsSeen({"Poster_oma"});
    EXPECT_EQ(CompendiumBadges::CountNewFriends(), 1);

    for (const char* id : {"SQ_Biscuit", "SQ_Lamp"}) StoryProgress::Begin(*QuestDataManager::Instance().GetData(id));
    EXPECT_EQ(CompendiumBadges::CountNewSideQuests(), 2);
    CompendiumBadges::MarkQuestsSeen();
    EXPECT_EQ(CompendiumBadges::CountNewSideQuests(), 0);
    CompendiumBadges::Reset();
    EXPECT_EQ(CompendiumBadges::CountNewSideQuests(), 2);
    EXPECT_EQ(CompendiumBadges::CountNewFriends(), 2);
}

TEST_F(StoryProgressTest, ThePrizesAreWhatTheServerTellsOrElseThoseOfTheTables) {
    const QuestData& quest = *QuestDataManager::Instance().GetData("Q_Story_1_1");
    const auto read = [&](std::string_view told) {
        std::vector<std::string> prizes;
        const JsonArray rewards = ParseJson(told)->as_array();
        for (const RewardEntry& prize : StoryProgress::ReadPrizes(quest, {rewards.data(), rewards.size()}))
            prizes.push_back(fmt::format("{}:{}", prize.GetItemID(), prize.Amount));
        return prizes;
    };
    EXPECT_THAT(read(R"([{"item_id": "HardCurrency", "amount": 5}])"), ElementsAre("HardCurrency:5"));
    EXPECT_THAT(read(R"(["SoftCurrency:250"])"), ElementsAre("SoftCurrency:250"));
    EXPECT_THAT(read("[]"), ElementsAre("QuestGachaToken:1"));
}

TEST_F(StoryProgressTest, AnAnnouncementNamesTheQuestThatHasBegunLast) {
    Build(R"({"use": "ui/popups/toast"})");
    Build(R"({"class": "UiQuestNotification"})");
    GlobalEvent::Invoke("QUEST_SHOW");
    Finish("Q_Story_1_1_T1");
    GlobalEvent::Invoke("QUEST_SHOW");
    RunSeconds(1);
    Play("expect text Toast contains \"An Empty Hook\"");
}

TEST_F(StoryProgressTest, APostBelongsToTheEventAboveIt) {
    FeedDataManager& table = FeedDataManager::Instance();
    const LogCapture log;
    table.LoadText(R"([{"ID": "A", "PostID": "a1"}, {"a0": "Reply"}, {"ID": "Odd", "c0": "many"}, {"a0": "reply"},
                       {"ID": "B", "PostID": "b1", "b3": "x, UI/Photos/y"}])");
    EXPECT_EQ(log.errors.size(), 1u);
    ASSERT_EQ(table.GetEvent("A").size(), 2u) << "The odd event's reply is not its.";
    EXPECT_TRUE(table.GetEvent("A")[1]->IsReply);
    EXPECT_THAT(table.GetEvent("B")[0]->Images, ElementsAre("UI/Compendium/x_large", "UI/Photos/y"));
    EXPECT_TRUE(table.GetEvent("C").empty());
}

}  // namespace
