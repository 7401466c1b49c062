#include "loot/rules/RewardRecords.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/FightRecords.h"
#include "server/HandlerTest.h"
#include "server/profile/StoredPlayer.h"
#include "server/pve/PlayerCampaign.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

using namespace std::chrono_literals;
using Ids = std::vector<std::string>;

constexpr char first[] = "Q_Book_1_A_001";
constexpr char boss[] = "Q_Book_1_A_006";

class CampaignHandlersTest : public HandlerTest {
protected:
    static const QuestData* Quest(std::string_view id, int difficulty = 0) {
        return QuestDataManager::Of(difficulty).GetData(id);
    }

    /// The progress as a client would hold it.
    CampaignProgress GetProgress() {
        CampaignProgress progress;
        progress.ReadRecord(Ask(GetPVEProgressRequest()).progress->current);
        return progress;
    }

    /// Gives the code of the refusal, or 0.
    int Start(std::string_view questId, const Ids& team = {"CH_comet"}, int difficulty = 0) {
        int code = 0;
        AsHandler([&](Call& call) {
            try {
                PlayerCampaign::Of(call).Start(PlayerCampaign::RequireQuest(questId, difficulty), team);
            } catch (const Refusal& refusal) {
                code = refusal.errorCode;
            }
        });
        return code;
    }

    QuestPrizes Win(std::string_view questId, int stars) {
        Ask(GetPVEProgressRequest());
        QuestPrizes prizes;
        AsHandler([&](Call& call) { prizes = PlayerCampaign::Of(call).Win(*Quest(questId), stars, stars); });
        return prizes;
    }

    int GetAmount(std::string_view currencyId) {
        int amount = 0;
        AsHandler([&](Call& call) { amount = StoredPlayer::Of(call).GetCurrencyAmount(currencyId); });
        return amount;
    }

    int Skip(std::string questId, int count) {
        return Post(SimulateMatchRequest{.questId = std::move(questId), .matchCount = count}).GetErrorCode();
    }

    void SetUp() override {
        AsHandler([](Call& call) {
            StoredPlayer& player = StoredPlayer::Of(call);
            if (player.GetWrestlers().empty()) player.AddWrestler(*WrestlerDataManager::Instance().GetData("CH_comet"));
            player.AddWrestler(*WrestlerDataManager::Instance().GetData("CH_diva"));
        });
    }
};

TEST_F(CampaignHandlersTest, AQuestStartsOnlyIfItIsOpenAndAdmitsTheTeam) {
    EXPECT_EQ(Start("Q_Book_1_A_002"), ErrorCode::QuestLocked);
    EXPECT_EQ(Start(first, {"CH_comet"}, 1), ErrorCode::QuestLocked);
    EXPECT_EQ(Start(first, {"CH_comet"}, 3), ErrorCode::UnknownId);
    EXPECT_EQ(Start(first, {}), ErrorCode::BadRequest);
    EXPECT_EQ(Start(first, {"CH_comet", "CH_diva"}), ErrorCode::BadRequest);
    EXPECT_EQ(Start(first, {"CH_owl"}), ErrorCode::NotOwned);
    EXPECT_EQ(GetProgress().GetQuestStarCount(0, Quest(first)), -1);
    EXPECT_EQ(Start(first), 0);
    EXPECT_EQ(GetProgress().GetQuestStarCount(0, Quest(first)), 0);
    EXPECT_THAT(Ask(GetPVEProgressRequest()).progress->lastActiveQuest, testing::ElementsAre(first));

    Give("Quest_Q_Book_1_B_004");
    EXPECT_EQ(Start("Q_Book_1_A_005_T1"), ErrorCode::UnknownId);
    EXPECT_EQ(Start(boss, {"CH_comet", "CH_comet"}), ErrorCode::BadRequest);
    EXPECT_EQ(Start("Q_Book_1_B_004"), ErrorCode::BadRequest);
    EXPECT_EQ(Start("Q_Book_1_B_004", {"CH_diva"}), 0);
}

TEST_F(CampaignHandlersTest, AWinGivesItsPrizeOnceAndABoxForEachStarAndOutlastsARestart) {
    const int coins = GetAmount("SoftCurrency");
    const int startXP = Ask(GetRankXPRequest()).xp;
    const QuestPrizes prizes = Win(first, 2);
    EXPECT_EQ(prizes.firstClearPrize.value().GetItemID(), "XP_Small");
    EXPECT_EQ(prizes.lootBoxes.size(), 2u);
    EXPECT_EQ(GetAmount("SoftCurrency"), coins + prizes.baseRewards.at(0).Amount);
    EXPECT_FALSE(Win(first, 1).firstClearPrize);
    EXPECT_EQ(Ask(GetRankXPRequest()).xp, startXP + 2 * prizes.rankXP);

    Restart();
    const CampaignProgress progress = GetProgress();
    EXPECT_EQ(progress.GetQuestStarCount(0, Quest(first)), 2);
    EXPECT_EQ(progress.FindFurthestQuest(0, Quest(first)->League), Quest("Q_Book_1_A_002"));
    EXPECT_FALSE(progress.IsQuestUnlocked(0, Quest("Q_Book_1_A_003")));
}

TEST_F(CampaignHandlersTest, ABossOpensTheNextLeagueAndOnlyAllQuestsTheNextDifficulty) {
    Give("Quest_Q_Book_1_B_003");
    Win("Q_Book_1_B_003", 1);
    EXPECT_EQ(GetProgress().FindFurthestQuest(0, Quest("Q_Book_1_B_001")->League), Quest("Q_Book_1_B_005"));
    Win("Q_Book_1_B_005", 1);
    Win("Q_Book_1_B_006", 1);
    EXPECT_EQ(GetProgress().FindFurthestLeague(0, first)->ID, "League_Book_1_C");
    EXPECT_EQ(Start("Q_Book_1_C_001"), 0);
    EXPECT_EQ(Start("Q_Book_1_B_001", {"CH_comet"}, 1), ErrorCode::QuestLocked);
    Win("Q_Book_1_B_004", 1);
    EXPECT_EQ(Start("Q_Book_1_B_001", {"CH_comet"}, 1), 0);
}

TEST_F(CampaignHandlersTest, ASkipNeedsAllStarsAndATicketForEachFight) {
    Win(first, 2);
    Give("SimTicket", 50);
    EXPECT_EQ(Skip(first, 1), ErrorCode::NotNow);
    Win(first, 3);
    EXPECT_EQ(Skip(first, 0), ErrorCode::BadRequest);
    EXPECT_EQ(Skip(first, 21), ErrorCode::BadRequest);

    int tickets = GetAmount("SimTicket") - 4;
    const auto reply = Ask(SimulateMatchRequest{.questId = first, .matchCount = 4});
    ASSERT_EQ(reply.rewards.size(), 4u);
    for (const JsonArray& match : reply.rewards) {
        const std::vector<RewardEntry> rewards = RewardRecords::ReadAll(std::span(match.data(), match.size()));
        EXPECT_EQ(rewards.size(), 7u);
        EXPECT_EQ(rewards.back().GetItemID(), "PlayerRankXP");
        for (const RewardEntry& reward : rewards) tickets += reward.GetItemID() == "SimTicket" ? reward.Amount : 0;
    }
    EXPECT_EQ(GetAmount("SimTicket"), tickets);

    AsHandler([&](Call& call) { StoredPlayer::Of(call).Charge("SimTicket", tickets - 1); });
    EXPECT_EQ(Skip(first, 2), ErrorCode::TooLittleCurrency);
}

TEST_F(CampaignHandlersTest, AReplayLimitComesBackWithTimeOrForDiamonds) {
    const RefreshPVELimitRequest refresh{.difficulty = "normal", .questId = boss};
    Give("Quest_Q_Book_1_B_001");
    Give("SimTicket", 20);
    Give("HardCurrency", 100);
    Win(boss, 3);
    now += 23h;
    EXPECT_EQ(Post(refresh).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(Skip(boss, 3), ErrorCode::LimitReached);
    EXPECT_EQ(Skip(boss, 2), 0);
    EXPECT_EQ(Start(boss), ErrorCode::LimitReached);
    EXPECT_EQ(GetProgress().GetLimitedPlayInfo(0, Quest(boss))->refreshTime, QZUtils::EpochTime(now + 1h));

    now += 1h;
    EXPECT_EQ(GetProgress().GetLimitedPlayInfo(0, Quest(boss))->remaining, 3);
    EXPECT_EQ(Skip(boss, 3), 0);
    const int diamonds = GetAmount("HardCurrency");
    Ask(refresh);
    EXPECT_EQ(Post(refresh).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(GetAmount("HardCurrency"), diamonds - Quest(boss)->RefreshCost);
    EXPECT_EQ(Start(boss), 0);

    EXPECT_EQ(Skip(boss, 3), 0);
    now -= 9000h;
    EXPECT_EQ(GetProgress().GetLimitedPlayInfo(0, Quest(boss))->refreshTime, QZUtils::EpochTime(now + 24h))
        << "The clock was ahead.";
}

TEST_F(CampaignHandlersTest, AFightThatIsHeldOpenWhileSkipsUseUpTheLimitPaysNothing) {
    Give("Quest_Q_Book_1_B_001");
    Give("SimTicket", 3);
    Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .matchType = "pve", .questId = boss});
    EXPECT_EQ(Skip(boss, 3), 0);
    EXPECT_EQ(Post(EndMatchRequest{.matchType = "pve", .questId = boss, .stars = 3, .win = 1}).GetErrorCode(),
              ErrorCode::LimitReached);
}

TEST_F(CampaignHandlersTest, TheStarsOfAnEarlierWindowSkipAnOpenQuestAndWinItsPrizeAgain) {
    Give("SimTicket", 3);
    now += std::chrono::days(5);
    for (const char* questId : {"Q_Moon_001", "Q_Moon_002"}) Win(questId, 3);
    now += std::chrono::days(3);
    EXPECT_EQ(Skip("Q_Moon_001", 1), ErrorCode::QuestLocked);
    now += std::chrono::days(4);
    EXPECT_EQ(Skip("Q_Moon_002", 1), ErrorCode::QuestLocked);
    const auto reply = Ask(SimulateMatchRequest{.questId = "Q_Moon_001", .matchCount = 2});
    EXPECT_EQ(reply.rewards.at(0).size(), reply.rewards.at(1).size() + 1);
    EXPECT_EQ(Skip("Q_Moon_002", 1), 0);
}

TEST_F(CampaignHandlersTest, AScheduledLeagueStartsAnewInEachWindowAndKeepsItsLifetimeStars) {
    constexpr char moon[] = "Q_Moon_001";
    EXPECT_EQ(Start(moon), ErrorCode::QuestLocked);
    now += std::chrono::days(5);
    EXPECT_EQ(Start(moon), 0);
    Win(moon, 2);
    now += std::chrono::days(2);
    EXPECT_EQ(Start("Q_Moon_002"), ErrorCode::QuestLocked);

    now += std::chrono::days(5);
    EXPECT_EQ(Start("Q_Moon_002"), ErrorCode::QuestLocked);
    EXPECT_TRUE(Win(moon, 1).firstClearPrize);
    CampaignProgress lifetime;
    lifetime.ReadRecord(Ask(GetPVEProgressRequest()).progress->lifetime);
    EXPECT_EQ(lifetime.GetQuestStarCount(0, Quest(moon)), 2);
    EXPECT_EQ(GetProgress().GetQuestStarCount(0, Quest(moon)), 1);
}

}  // namespace
