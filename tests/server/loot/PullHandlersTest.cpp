#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "loot/rules/RewardRecords.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GachaWeightTable.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LootRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/HandlerTest.h"
#include "server/profile/StoredPlayer.h"

using testing::SizeIs;

namespace {

/// A pull from the Main Event Box costs a token or 40 diamonds, and packs of 5 and 10 are 5 and 10 percent off.
class PullHandlersTest : public HandlerTest {
protected:
    PullHandlersTest() {
        AsHandler([](Call& call) {
            StoredPlayer& player = StoredPlayer::Of(call);
            player.Charge("HardCurrency", player.GetCurrencyAmount("HardCurrency"));
        });
    }

    int Held(const std::string& id) { return Ask(GetAllCurrencyRequest{}).amounts[id]; }

    std::vector<RewardEntry> Pull(const OpenGachaRequest& request) {
        std::vector<RewardEntry> rewards;
        for (const std::string& text : Ask(request).rewards)
            rewards.push_back(RewardRecords::Read(*ParseJson(text)).value());
        return rewards;
    }

    GachaDetailInfo GetDetails(std::string_view eventId) {
        const std::vector<GachaDetailInfo> events = Ask(GetGachaDetailsRequest()).events;
        return *std::ranges::find(events, eventId, &GachaDetailInfo::ID);
    }
};

TEST_F(PullHandlersTest, APackCostsItsPriceOnceHoweverOftenTheRequestComes) {
    Give("HardCurrency", 1000);
    const IncomingRequest request = Build(OpenGachaRequest{"PremiumGacha", false, 10});
    const OutgoingReply reply = Handle(request);
    Restart();
    EXPECT_EQ(Handle(request).body, reply.body);
    EXPECT_EQ(Held("HardCurrency"), 1000 - 360);
    EXPECT_THAT(Open(reply).Read<GachaOpenedMessage>().rewards, SizeIs(testing::Ge(10)));
}

TEST_F(PullHandlersTest, TokensPayForUpToFortyPulls) {
    Give("PremiumGachaToken", 83);
    EXPECT_THAT(Pull({"PremiumGacha", true, 3}), SizeIs(3));
    EXPECT_THAT(Pull({"MidnightMatinee", true, 4}), SizeIs(4)) << "These cost two each.";
    EXPECT_EQ(Post(OpenGachaRequest{"PremiumGacha", true, 41}).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_THAT(Pull({"PremiumGacha", true, 40}), SizeIs(testing::Ge(40)));
    EXPECT_EQ(Held("PremiumGachaToken"), 32);
}

TEST_F(PullHandlersTest, TheFirstFreeBoxBringsBananasForTheFirstTraining) {
    Give("DailyGachaToken", 2);
    EXPECT_THAT(Pull({"DailyGacha", true, 1}), SizeIs(2));
    EXPECT_EQ(Held("XP_Small"), 10);
    EXPECT_THAT(Pull({"DailyGacha", true, 1}), SizeIs(1));
}

TEST_F(PullHandlersTest, ARefusedPullCostsNothing) {
    const auto pull = [&](const char* eventId, bool useToken, int amount) {
        return Post(OpenGachaRequest{eventId, useToken, amount}).GetErrorCode();
    };
    Give("HardCurrency", 39);
    EXPECT_EQ(pull("PremiumGacha", false, 1), ErrorCode::TooLittleCurrency);
    EXPECT_EQ(pull("PremiumGacha", true, 1), ErrorCode::TooLittleCurrency);
    Give("HardCurrency", 1'000'000);
    EXPECT_EQ(pull("PremiumGacha", false, 7), ErrorCode::BadRequest) << "There is no such pack.";
    EXPECT_EQ(pull("PremiumGacha", false, 1'000'000'000), ErrorCode::BadRequest);
    EXPECT_EQ(pull("PremiumGacha", true, 0), ErrorCode::BadRequest);
    EXPECT_EQ(pull("DailyGacha", false, 1), ErrorCode::BadRequest) << "Its token is not for sale.";
    EXPECT_EQ(pull("GachaBase_Premium_00", false, 1), ErrorCode::NotNow) << "It belongs to the first tutorial.";
    EXPECT_EQ(pull("GACHAEVENT_STARCHEST", false, 1), ErrorCode::NotNow);
    EXPECT_EQ(pull("Nonsense", false, 1), ErrorCode::UnknownId);
    EXPECT_EQ(Held("HardCurrency"), 1'000'039);
}

TEST_F(PullHandlersTest, OnlyTheEventDecidesWhichPullIsGuaranteed) {
    const GachaEventData& event = *GachaEventDataManager::Instance().GetData("PremiumGacha");
    const auto isSure = [&](const RewardEntry& reward) {
        const auto& sure = event.GuaranteedDropWeightTable->AllPossibleRewards;
        return std::ranges::count(sure, reward.GetItemID(), &RewardEntry::GetItemID) > 0;
    };
    Give("HardCurrency", 100'000);
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(isSure(Pull({"PremiumGacha", false, 10})[9]));
    int sure = 0;
    for (int i = 0; i < 20; ++i) sure += isSure(Pull({"PremiumGacha", false, 1, 1})[0]);
    EXPECT_LT(sure, 20);
}

TEST_F(PullHandlersTest, ADuplicateIsTurnedIntoSomethingElse) {
    Give("PremiumGachaToken", 400);
    int converted = 0;
    std::set<std::string> seen;
    for (int i = 0; i < 10; ++i) {
        for (const RewardEntry& reward : Pull({"PremiumGacha", true, 40})) {
            if (!reward.ItemRewarded.Poster && !reward.ItemRewarded.Skin) continue;
            const bool isDuplicate = !seen.insert(reward.GetItemID()).second || reward.GetItemID() == "Poster_comet";
            EXPECT_TRUE(!isDuplicate || reward.ConvertedToItem) << reward.GetItemID();
            converted += isDuplicate;
        }
    }
    EXPECT_GT(converted, 50);
}

TEST_F(PullHandlersTest, AnEventGivesItsBonusOnceInEachOfItsRuns) {
    const GachaEventData& event = *GachaEventDataManager::Instance().GetData("MidnightMatinee");
    ASSERT_FALSE(event.BonusItemIDs.empty());
    const int needed = event.BonusPulls;
    EXPECT_TRUE(GetDetails(event.ID).isNew);
    Give("PremiumGachaToken", 1000);
    EXPECT_THAT(Pull({event.ID, true, needed - 1}), SizeIs(needed - 1));
    EXPECT_EQ(GetDetails(event.ID).claimed, needed - 1);
    EXPECT_TRUE(GetDetails(event.ID).isAvailable);

    const std::vector<RewardEntry> last = Pull({event.ID, true, 1});
    const GachaDetailInfo info = GetDetails(event.ID);
    ASSERT_THAT(last, SizeIs(1 + info.rewardList.size()));
    for (size_t i = 0; i < info.rewardList.size(); ++i) {
        EXPECT_EQ(last[i + 1].GetItemID(), info.rewardList[i].item);
        EXPECT_EQ(last[i + 1].Amount, info.rewardList[i].amount);
    }
    EXPECT_FALSE(info.isAvailable);
    EXPECT_THAT(Pull({event.ID, true, needed}), SizeIs(needed));

    now += std::chrono::weeks(1);
    EXPECT_TRUE(GetDetails(event.ID).isAvailable);
    EXPECT_EQ(GetDetails(event.ID).claimed, 0);
}

TEST_F(PullHandlersTest, TheHomeScreensChestsCostStarsAndKeys) {
    const int needed = MiscParams::StarChestOpenCount();
    Give("PlayerRankXP", needed - 1);
    EXPECT_EQ(Post(GetStarChestRequest()).GetErrorCode(), ErrorCode::TooLittleCurrency);
    Give("PlayerRankXP", needed);
    EXPECT_THAT(Ask(GetStarChestRequest()).contents, SizeIs(testing::Gt(1)));
    EXPECT_EQ(Post(GetStarChestRequest()).GetErrorCode(), ErrorCode::TooLittleCurrency) << "One star is missing.";
    EXPECT_EQ(Ask(GetRankXPRequest()).xp, 2 * needed - 1) << "The rank stays.";

    const std::string key = MiscParams::LevelChestReward();
    EXPECT_EQ(Post(GetLevelChestRequest()).GetErrorCode(), ErrorCode::TooLittleCurrency);
    Give(key, 2);
    const std::map<std::string, int> before = Ask(GetAllCurrencyRequest()).amounts;
    const JsonArray contents = Ask(GetLevelChestRequest()).contents;
    for (size_t i = 1; i < contents.size(); ++i) {
        const RewardEntry reward(std::string_view(contents[i].as_string()));
        EXPECT_GE(Held(reward.GetItemID()), reward.Amount);
    }
    EXPECT_EQ(Held(key), 1);
    Ask(OpenGachaRequest{"GACHAEVENT_LEVELCHEST", true, 1});
    EXPECT_EQ(Held(key), 0);
}

}  // namespace
