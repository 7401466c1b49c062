#include "loot/rules/RewardRecords.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/StoryRecords.h"
#include "server/HandlerTest.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class StoryHandlersTest : public HandlerTest {
protected:
    int Held(const std::string& id) { return Ask(GetAllCurrencyRequest{}).amounts[id]; }

    void FinishTasksOf(const std::string& questId) {
        for (const TaskData* task : QuestDataManager::Instance().GetData(questId)->Tasks)
            Ask(FinishStoryActionRequest{task->ID});
    }
};

TEST_F(StoryHandlersTest, ATaskCostsItsPriceOnceAlsoAcrossARestart) {
    const int before = Held("HardCurrency");
    Ask(FinishStoryActionRequest{"Q_Story_1_1_T1"});
    Restart();
    Ask(FinishStoryActionRequest{"Q_Story_1_1_T1"});
    EXPECT_EQ(Held("HardCurrency"), before - 2);
    EXPECT_THAT(Ask(GetFinishedStoryTasksRequest()).taskIds, ElementsAre("Q_Story_1_1_T1"));
}

TEST_F(StoryHandlersTest, WhoCannotPayKeepsTheTaskAndHisDiamonds) {
    Give("Spend_HardCurrency", Held("HardCurrency") - 1);
    EXPECT_EQ(Post(FinishStoryActionRequest{"Q_Story_1_1_T1"}).GetErrorCode(), ErrorCode::TooLittleCurrency);
    EXPECT_EQ(Held("HardCurrency"), 1);
    EXPECT_THAT(Ask(GetFinishedStoryTasksRequest()).taskIds, IsEmpty());
}

TEST_F(StoryHandlersTest, AQuestGivesItsPrizeOnceAndTheLastOneThatOfTheArc) {
    EXPECT_EQ(Post(FinishStoryActionRequest{"Q_Story_1_1"}).GetErrorCode(), ErrorCode::NotNow);
    FinishTasksOf("Q_Story_1_1");
    EXPECT_THAT(Ask(FinishStoryActionRequest{"Q_Story_1_1"}).rewards, SizeIs(1));
    EXPECT_THAT(Ask(FinishStoryActionRequest{"Q_Story_1_1"}).rewards, SizeIs(1));
    EXPECT_EQ(Held("QuestGachaToken"), 1);

    for (const char* questId : {"Q_Story_1_2", "Q_Story_1_3"}) FinishTasksOf(questId);
    Ask(FinishStoryActionRequest{"Q_Story_1_2"});
    const int tokens = Held("PremiumGachaToken");
    const auto prizes = RewardRecords::ReadAll(Ask(FinishStoryActionRequest{"Q_Story_1_3"}).rewards);
    ASSERT_THAT(prizes, SizeIs(2));
    EXPECT_EQ(prizes[1].GetItemID(), "PremiumGachaToken");
    EXPECT_EQ(Held("PremiumGachaToken"), tokens + 1);
}

TEST_F(StoryHandlersTest, AFightOfTheCampaignIsNoStory) {
    for (const char* id : {"Q_Book_1_A_001", "Q_PVP_Nap", "Q_Nobody"})
        EXPECT_EQ(Post(FinishStoryActionRequest{id}).GetErrorCode(), ErrorCode::UnknownId) << id;
}

TEST_F(StoryHandlersTest, ALikePaysOneHeart) {
    Give("Spend_HealthPack", Held("HealthPack"));
    Ask(LikeSocialPostRequest{"Post_Hook"});
    EXPECT_EQ(Post(LikeSocialPostRequest{"Post_Hook"}).GetErrorCode(), ErrorCode::AlreadyLiked);
    EXPECT_EQ(Post(LikeSocialPostRequest{"Post_Owl"}).GetErrorCode(), ErrorCode::UnknownId) << "Nobody can like it.";
    EXPECT_EQ(Held("HealthPack"), 1);
}

}  // namespace
