/*
 * Plays levels from start to report and checks hearts, boosters, rewards and progress. `Start`
 * opens an attempt and returns the report of its loss, `AsWin` makes a win of a copy, and the test
 * sends either. A player has one open attempt: the next start gives up the one before, and its
 * heart is lost. A report that was already answered can be sent again and pays nothing more.
 */
#include "battle/board/tables/LevelSequenceData.h"
#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LevelRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/HandlerTest.h"

using testing::Contains;
using testing::IsEmpty;
using testing::Not;

namespace {

constexpr char mallet[] = "Consumable_InMatch_TileDestroy";
constexpr char moreMoves[] = "Consumable_PreMatch_Moves3";
constexpr char shardCapture[] = "Consumable_PreMatch_ShardCapture";

/// The player begins with five hearts and 50 diamonds.
class LevelHandlersTest : public HandlerTest {
protected:
    // An id that the reply does not list reads as 0.
    int Holds(const std::string& id) { return Ask(GetAllCurrencyRequest{}).amounts[id]; }
    int GetLevel() { return Ask(GetLevelProgressRequest{}).currentLevel; }
    int GetStars() { return Ask(GetRankXPRequest{}).xp; }

    /// Starts that level, and gives the report of its loss.
    EndLevelRequest Start(const std::string& levelId, std::vector<std::string> boosters = {}) {
        // The attempt id comes from the server, and a report without it is refused. The other
        // fields keep their defaults, which make the report a loss.
        const int attemptId = Ask(StartLevelRequest{.levelId = levelId, .autoConsumableIds = boosters}).attemptId;
        return {.attemptId = attemptId, .levelId = levelId};
    }
    // Works on a copy, so a test can send the loss and then the same attempt as a win.
    static EndLevelRequest AsWin(EndLevelRequest report, int stars = 2) {
        report.win = 1;
        report.stars = stars;
        return report;
    }
    /// The items of the rewards that have this value under this key.
    static std::vector<std::string> ListItems(const LevelEndedMessage& answer, const char* key,
                                              std::string_view value) {
        std::vector<std::string> items;
        for (const std::string& text : answer.rewards) {
            // Each reward is a JSON text of its own and must be parsed before its fields can be
            // compared.
            const JsonObject reward = ParseJson(text)->as_object();
            if (QZUtils::LoadString(reward, key, "") == value) items.push_back(QZUtils::LoadString(reward, "item_id"));
        }
        return items;
    }
};

TEST_F(LevelHandlersTest, AWinGivesTheHeartBackWithStarsAndTheRewardsOfLevelAndRankOnce) {
    const int coins = Holds("SoftCurrency");
    const EndLevelRequest report = AsWin(Start("Level1"));
    EXPECT_EQ(Holds("HealthPack"), 4);

    // The open attempt must be stored, since the report reaches a server that has not seen the
    // start.
    Restart();
    const LevelEndedMessage answer = Ask(report);
    const int coinsWon = Holds("SoftCurrency") - coins;
    EXPECT_GT(coinsWon, 250) << "The first rank alone gives 250.";

    // A client that has died before the answer sends the report anew, also after it has begun the next level.
    Start("Level2");
    EXPECT_EQ(Ask(report).rewards, answer.rewards);
    EXPECT_EQ(Holds("SoftCurrency"), coins + coinsWon);
    // The heart of Level1 came back once and Level2 holds another: 5 - 1 + 1 - 1 = 4.
    EXPECT_EQ(Holds("HealthPack"), 4);
    EXPECT_EQ(GetStars(), 2);
    EXPECT_EQ(GetLevel(), 1);
}

TEST_F(LevelHandlersTest, ALossOrAnAbandonedLevelCostsTheHeart) {
    Ask(AsWin(Start("Level1")));
    const EndLevelRequest abandoned = Start("Level2");
    // This start closes the attempt before it, so a late win with the old attempt id is refused.
    Start("Level2");
    EXPECT_EQ(Post(AsWin(abandoned)).GetErrorCode(), ErrorCode::NotNow);

    const EndLevelRequest lost = Start("Level2");
    EXPECT_THAT(Ask(lost).rewards, IsEmpty());
    EXPECT_FALSE(Ask(AsWin(lost)).won) << "A loss cannot be reported again as a win.";
    // The win of Level1 left five hearts, and each of the three starts of Level2 has cost one.
    EXPECT_EQ(Holds("HealthPack"), 2);
    EXPECT_EQ(GetLevel(), 1);
}

TEST_F(LevelHandlersTest, AStreakCountsWinsInARowWhileItsEventRuns) {
    // The streak is read from the last part of the profile, so this depends on the order of the
    // parts.
    const auto countWins = [this] {
        return QZUtils::LoadString(Ask(GetPlayerProfileRequest{}).parts.back().as_object(), "current_streak");
    };
    Ask(AsWin(Start("Level1")));
    EXPECT_EQ(countWins(), "0") << "The event is not for beginners.";

    // A given level replaces the old one. After one won level, 10 leads to Level11, where a sum
    // would lead to Level12.
    Give("Level", 10);
    Ask(AsWin(Start("Level11")));
    const EndLevelRequest report = AsWin(Start("Level12"));
    EXPECT_EQ(QZUtils::LoadString(Ask(report).streak, "current_streak"), "2");
    Start("Level13");
    EXPECT_EQ(QZUtils::LoadString(Ask(report).streak, "current_streak"), "2") << "A repeated report counts once.";
    // The earlier start of Level13 was never reported. It counts as lost only now that another
    // start replaces it.
    Start("Level13");
    EXPECT_EQ(countWins(), "0") << "An abandoned level is a lost one.";

    // Brings the streak up from 0 again, so that the zero below can come only from the new week.
    Ask(AsWin(Start("Level13")));
    now += std::chrono::weeks(1);
    EXPECT_EQ(countWins(), "0") << "The next week begins anew.";
}

TEST_F(LevelHandlersTest, UnlimitedHeartsSpareTheHeartOfTheStart) {
    Give(MiscParams::InfiniteHeartsBoostID(), 60);
    const EndLevelRequest report = AsWin(Start("Level1"));
    // The unlimited hearts have run out by now. The answer must go by what the start took, not by
    // the state at the report.
    now += std::chrono::minutes(2);
    EXPECT_FALSE(Ask(report).returnsHeart) << "What was not taken does not come back, whatever the time of the report.";
    EXPECT_EQ(Holds("HealthPack"), 5);
    EXPECT_TRUE(Ask(AsWin(Start("Level2"))).returnsHeart);
    EXPECT_EQ(Holds("HealthPack"), 5);
}

TEST_F(LevelHandlersTest, AStartThatIsRefusedCostsNothing) {
    // The client's own data claims level 20, yet Level21 is refused below: such a claim opens
    // nothing.
    Ask(SetClientDataRequest{R"({"PlayerData": {"currentLevel": 20}})", 1});
    Give("Level", 4);
    Give(shardCapture);
    Give(mallet);
    // At level 4 only Level5 is open: Level21 lies ahead, Level4 is already won and the tournament
    // comes later. Of the boosters, the first is not owned, the second is owned but still locked,
    // and the third is not one to start a level with.
    const std::pair<StartLevelRequest, int> cases[] = {
        {{.levelId = "Level21"}, ErrorCode::LevelTooLow},
        {{.levelId = "Level4"}, ErrorCode::LevelTooLow},
        {{.levelId = "ToC1"}, ErrorCode::LevelTooLow},
        {{.levelId = "Nowhere"}, ErrorCode::UnknownId},
        {{.levelId = "Level5", .autoConsumableIds = {moreMoves}}, ErrorCode::TooLittleCurrency},
        {{.levelId = "Level5", .autoConsumableIds = {shardCapture}}, ErrorCode::NotNow},
        {{.levelId = "Level5", .autoConsumableIds = {mallet}}, ErrorCode::BadRequest},
        {{.levelId = "Level5", .trialOffers = {"Offer"}}, ErrorCode::TrialRefused},
    };
    for (const auto& [request, code] : cases)
        EXPECT_EQ(Post(request).GetErrorCode(), code) << WriteJson(ToWire(request));
    EXPECT_EQ(Holds("HealthPack"), 5);

    // Each start abandons the one before, so five starts use up five hearts and the sixth finds
    // none.
    for (int heart = 0; heart < 5; ++heart) Start("Level5");
    EXPECT_EQ(Post(StartLevelRequest{.levelId = "Level5"}).GetErrorCode(), ErrorCode::TooLittleCurrency);
}

TEST_F(LevelHandlersTest, AWithdrawnStartGivesBackOnceWhatItTookAndCannotBeWon) {
    // A withdrawal names the start by the client's own id, so it needs no attempt id from an
    // answer.
    const auto withdraw = [this](const char* startId) {
        Ask(EndLevelRequest{.levelId = "Level5", .withdrawnStartId = startId});
    };
    Give("Level", 4);
    Give(moreMoves);
    StartLevelRequest start{.levelId = "Level5", .autoConsumableIds = {moreMoves}, .startId = "first"};
    const int attemptId = Ask(start).attemptId;
    // An id that fits no start leaves the open attempt and its heart alone.
    withdraw("another");
    EXPECT_EQ(Holds("HealthPack"), 4);

    withdraw("first");
    // The repetition is accepted but gives nothing more, or the counts at the end would be too
    // high.
    withdraw("first");
    EXPECT_EQ(Post(AsWin({.attemptId = attemptId, .levelId = "Level5"})).GetErrorCode(), ErrorCode::NotNow);

    // A withdrawal may overtake its start.
    withdraw("second");
    start.startId = "second";
    // The server has remembered the withdrawn id, so the late start is refused and takes neither
    // heart nor booster.
    EXPECT_EQ(Post(start).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(Holds("HealthPack"), 5);
    EXPECT_EQ(Holds(moreMoves), 1);
}

TEST_F(LevelHandlersTest, AReportMustBeThatOfTheOpenAttempt) {
    EXPECT_EQ(Post(AsWin({.levelId = "Level1"})).GetErrorCode(), ErrorCode::NotNow);
    EndLevelRequest report = AsWin(Start("Level1"));
    // Three stars are accepted elsewhere, four are out of range.
    EXPECT_EQ(Post(AsWin(report, 4)).GetErrorCode(), ErrorCode::BadRequest);
    report.levelId = "Level5";
    // The attempt id is right here, but the level must match the attempt as well.
    EXPECT_EQ(Post(report).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(GetLevel(), 0);
}

TEST_F(LevelHandlersTest, EachDropCountsOnceAndALossKeepsOnlyCapturedShards) {
    Give("Level", 11);
    Give(shardCapture);
    const SpawnItemsData::Groups groups = LevelDataManager::Instance().GetData("Level12")->LevelSpawnItems;
    // An index that the level does not have. It must neither add a drop nor spoil the report.
    std::vector<int> claimed{999};
    std::vector<std::string> all, shards;
    for (int index = 0; index < SpawnItemsData::GetSpawnItemsCount(groups); ++index) {
        const RewardEntry& drop = SpawnItemsData::GetSpawnItemAtIndex(groups, index)->reward;
        // Bags are opened at once and the answer lists their content, so their tokens are neither
        // claimed nor expected.
        if (drop.IsCurrencyType(CurrencyCategoryEnum::BagToken)) continue;
        // Each index is reported twice but expected once.
        claimed.insert(claimed.end(), 2, index);
        all.push_back(drop.GetItemID());
        if (drop.IsCharacterShard()) shards.push_back(drop.GetItemID());
    }
    // Without shards, the check of the captured ones would compare two empty lists and prove
    // nothing.
    ASSERT_THAT(shards, Not(IsEmpty()));
    const auto getDrops = [&](EndLevelRequest report) {
        report.collectedSpawns = claimed;
        return ListItems(Ask(report), "obtain_method", "SpawnedItem");
    };

    EXPECT_THAT(getDrops(Start("Level12")), IsEmpty());
    EXPECT_EQ(getDrops(Start("Level12", {shardCapture})), shards);
    // The win comes last because it moves the player on to Level13. The losses before it keep
    // Level12 open.
    EXPECT_EQ(getDrops(AsWin(Start("Level12"))), all);
}

TEST_F(LevelHandlersTest, AChestIsOpenedAtOnceAndEveryTenthLevelGivesAKey) {
    Give("Level", 8);
    Ask(AsWin(Start("Level9")));
    EXPECT_EQ(Holds("LevelChestKey"), 0);
    const LevelEndedMessage answer = Ask(AsWin(Start("Level10")));
    EXPECT_EQ(Holds("LevelChestKey"), 1);

    EXPECT_LT(ListItems(answer, "bag_id", "").size(), answer.rewards.size());
    // An opened chest leaves no token behind in the balance.
    for (const char* token : {"BagToken_Common", "BagToken_Rare", "BagToken_Premium"}) EXPECT_EQ(Holds(token), 0);
}

TEST_F(LevelHandlersTest, TheTournamentFollowsTheLastLevelAndPaysTrophies) {
    const int levelCount = LevelDataManager::Instance().GetLevelCount();
    // Sets all ordinary levels as won, which is what opens the tournament.
    Give("Level", levelCount);
    EXPECT_THAT(ListItems(Ask(AsWin(Start("ToC1"), 3)), "bag_id", ""), Contains("TrophyStar"));
    EXPECT_EQ(Holds("TrophyStar"), 3);
    // Tournament stars become trophies and do not count towards the rank.
    EXPECT_EQ(GetStars(), 0);
    EXPECT_EQ(GetLevel(), levelCount);

    for (int i = 0; i < 5; ++i) Ask(AsWin(Start("ToC2"), 3));
    EXPECT_EQ(Holds("LevelChestKey"), 0);
    Ask(AsWin(Start("ToC2"), 3));
    // Seven wins of three stars make 21 trophies. The key comes with the seventh win, the sixth
    // has not given one.
    EXPECT_EQ(std::pair(Holds("TrophyStar"), Holds("LevelChestKey")), std::pair(21, 1));
}

TEST_F(LevelHandlersTest, MovesGetDearerWithinAnAttempt) {
    EXPECT_EQ(Post(BuyLevelMovesRequest{}).GetErrorCode(), ErrorCode::NotNow);
    Start("Level1");
    EXPECT_EQ(Ask(BuyLevelMovesRequest{}).moves, 5);
    Ask(BuyLevelMovesRequest{});
    EXPECT_EQ(Holds("HardCurrency"), 50 - 10 - 20);

    // The price stays at 20 for the third purchase, which uses up the 20 diamonds that are left.
    Ask(BuyLevelMovesRequest{});
    EXPECT_EQ(Post(BuyLevelMovesRequest{}).GetErrorCode(), ErrorCode::TooLittleCurrency);
    Give("HardCurrency", 10);
    // A new attempt starts again at the price of 10, so the 10 diamonds just given are enough.
    Start("Level1");
    Ask(BuyLevelMovesRequest{});
    EXPECT_EQ(Holds("HardCurrency"), 0);
}

TEST_F(LevelHandlersTest, ABoosterIsSpentOnlyDuringALevelAndOnceItIsUnlocked) {
    Give(mallet);
    // Read instead of assumed to be 1, since the player may own some from the beginning.
    const int held = Holds(mallet);
    Start("Level1");
    EXPECT_EQ(Post(UseConsumableRequest{mallet}).GetErrorCode(), ErrorCode::NotNow);

    Give("Level", 4);
    // Reports the loss at once. The booster is unlocked now, but no level is open.
    Ask(Start("Level5"));
    EXPECT_EQ(Post(UseConsumableRequest{mallet}).GetErrorCode(), ErrorCode::NotNow);
    Start("Level5");
    // Exactly `held` uses succeed, so each one takes a single booster.
    for (int use = 0; use < held; ++use) Ask(UseConsumableRequest{mallet});
    EXPECT_EQ(Post(UseConsumableRequest{mallet}).GetErrorCode(), ErrorCode::TooLittleCurrency);
}

}  // namespace
