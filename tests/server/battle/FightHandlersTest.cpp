/*
 * Plays quest fights through the server and checks what they cost and pay in health, diamonds and
 * boxes. `Start` and `End` build records with the same wrestler and, by default, the same quest,
 * and `Look` reads the stored player between them. The order of calls matters: an end or a revival
 * needs an open fight, and a locked box is sold after the fight that left it.
 */
#include "core/params/MiscParams.h"
#include "loot/rules/RewardRecords.h"
#include "net/protocol/FightRecords.h"
#include "server/HandlerTest.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"

using namespace std::chrono_literals;

namespace {

constexpr char quest[] = "Q_Book_1_A_001";

class FightHandlersTest : public HandlerTest {
protected:
    FightHandlersTest() {
        AsHandler([](Call& call) {
            StoredPlayer& owner = StoredPlayer::Of(call);
            // The requests below all name this wrestler, so an empty roster gets it. A roster that
            // has somebody is left alone.
            if (owner.GetWrestlers().empty()) owner.AddWrestler(*WrestlerDataManager::Instance().GetData("CH_comet"));
            // Charging the whole balance brings the diamonds to zero, so a test knows the exact
            // sum after its own `Give`.
            owner.Charge("HardCurrency", owner.GetCurrencyAmount("HardCurrency"));
        });
    }

    static StartMatchRequest Start(std::string questId = quest) {
        return {.wrestlerIds = {{"CH_comet", {}}}, .questId = std::move(questId)};
    }
    // `damageList` runs parallel to `wrestlerIds`, so the single number is what CH_comet has
    // suffered.
    static EndMatchRequest End(int win, int stars, int damage = 0, std::string questId = quest) {
        return {.matchType = "pve",
                .wrestlerIds = {"CH_comet"},
                .damageList = {damage},
                .questId = std::move(questId),
                .stars = stars,
                .win = win};
    }

    // `AsHandler` returns nothing, so the value leaves through the capture. Health is read at the
    // held time and includes what has grown back by then.
    template <class Read>
    int Look(Read read) {
        int value = 0;
        AsHandler([&](Call& call) { value = read(StoredPlayer::Of(call)); });
        return value;
    }
    int GetDiamonds() {
        return Look([](StoredPlayer& owner) { return owner.GetCurrencyAmount("HardCurrency"); });
    }
    int GetHealth() {
        return Look([](StoredPlayer& owner) { return owner.RequireWrestler("CH_comet").GetCurrentHP(); });
    }
};

TEST_F(FightHandlersTest, OnlyAFightThatWasStartedCanEndAndOnlyOnce) {
    EXPECT_EQ(Post(End(1, 3)).GetErrorCode(), ErrorCode::NotNow);
    Ask(Start());
    EndMatchRequest other = End(1, 3);
    other.questId = "Q_Book_2_C_006";
    // The refused report leaves the fight open, or the right one below would fail too.
    EXPECT_EQ(Post(other).GetErrorCode(), ErrorCode::NotNow);

    const std::vector<JsonValue> results = Ask(End(1, 2)).results;
    const JsonArray& list = results.at(0).as_array();
    // Two stars open two boxes. With 3 base rewards the list has 3 + 2 + 2 = 7 entries, and the
    // prize is the last of them.
    EXPECT_EQ(list.size(), results.at(2).to_number<size_t>() + 2 + 2)
        << "the base rewards, two boxes, XP and the prize";
    EXPECT_TRUE(RewardRecords::Read(list.back()));
    EXPECT_EQ(Post(End(1, 3)).GetErrorCode(), ErrorCode::NotNow);
}

TEST_F(FightHandlersTest, AStartIsRefusedForWhatThePlayerMayNotFight) {
    const std::pair<void (*)(StartMatchRequest&), int> cases[] = {
        {[](StartMatchRequest& r) { r.questId = "Q_Book_2_C_006"; }, ErrorCode::QuestLocked},
        {[](StartMatchRequest& r) { r.questId = "Nowhere"; }, ErrorCode::UnknownId},
        {[](StartMatchRequest& r) {
             r.wrestlerIds = {{"CH_yeti", {}}};
         },
         ErrorCode::NotOwned},
        {[](StartMatchRequest& r) { r.matchType = "pvp"; }, ErrorCode::NotNow}};
    // Each case spoils one field of a valid request, so the code can come only from that field.
    for (const auto& [spoil, code] : cases) {
        StartMatchRequest request = Start();
        spoil(request);
        EXPECT_EQ(Post(request).GetErrorCode(), code);
        // A refused start must not leave a fight open that could then be reported as won.
        EXPECT_EQ(Post(End(1, 3)).GetErrorCode(), ErrorCode::NotNow);
    }
}

TEST_F(FightHandlersTest, AKnockOutStaysOneAlthoughHealthHasGrownBackDuringTheFight) {
    constexpr char laterQuest[] = "Q_Book_1_B_001";
    // The default quest would not do here, because a beginner who is knocked out there gets full
    // health back.
    Give(fmt::format("Quest_{}", laterQuest), 1);
    const int full = GetHealth();
    Ask(Start(laterQuest));
    Ask(End(0, 0, full / 2, laterQuest));
    const int left = GetHealth();
    // Not simply `full / 2`, because the division rounds down: 101 health less 50 damage leaves
    // 51.
    ASSERT_EQ(left, full - full / 2);

    Ask(Start(laterQuest));
    now += 2min;
    ASSERT_GT(GetHealth(), left);
    // The damage equals the health at the start. If 50 had grown to 53, plain subtraction would
    // leave 3, but the wrestler must be down at 0.
    Ask(End(-1, 0, left, laterQuest));
    EXPECT_EQ(GetHealth(), 0);
    EXPECT_EQ(Post(Start(laterQuest)).GetErrorCode(), ErrorCode::NotNow);
}

TEST_F(FightHandlersTest, ABeginnerWhoIsKnockedOutCanFightAgainAtOnce) {
    const int full = GetHealth();
    Ask(Start());
    Ask(End(0, 0, full));
    EXPECT_EQ(GetHealth(), full);
    Ask(Start());
}

TEST_F(FightHandlersTest, EachRevivalCostsMoreWhateverTheClientCounts) {
    // The same record is sent each time and carries no count, so the rising price must come from
    // the server.
    const ResurrectRequest first{.wrestlerId = "CH_comet"};
    Give("HardCurrency", 40);
    EXPECT_EQ(Post(first).GetErrorCode(), ErrorCode::NotNow);
    Ask(Start());
    Ask(first);
    Ask(first);
    EXPECT_EQ(GetDiamonds(), 40 - 10 - 15);
    // 15 diamonds are left, the price of the second revival, and the third already costs more.
    EXPECT_EQ(Post(first).GetErrorCode(), ErrorCode::TooLittleCurrency);
}

TEST_F(FightHandlersTest, OnlyABoxThatTheStarsHaveLeftLockedIsSoldAndOnlyOnce) {
    Ask(Start());
    Ask(End(1, 2));
    Give("HardCurrency", 100);
    // Boxes count from 0. Two stars have opened 0 and 1, so only 2 is for sale.
    EXPECT_EQ(Post(OpenLockedLootBoxRequest{1}).GetErrorCode(), ErrorCode::NotNow);
    const int before = GetDiamonds();
    const std::vector<RewardEntry> content = RewardRecords::ReadAll(Ask(OpenLockedLootBoxRequest{2}).rewards);
    ASSERT_EQ(content.size(), 1u);
    // The box may itself hold diamonds: from 100, a price of 20 and a content of 5 leave 85.
    EXPECT_EQ(GetDiamonds(), before - 20 + (content[0].GetItemID() == "HardCurrency" ? content[0].Amount : 0));
    EXPECT_EQ(Post(OpenLockedLootBoxRequest{2}).GetErrorCode(), ErrorCode::NotNow);
}

TEST_F(FightHandlersTest, LootGemsOpenABoxThatTheStarsHaveLeftLocked) {
    Ask(Start());
    EndMatchRequest report = End(1, 1);
    // One star and enough gems open as many boxes as two stars, hence the same sum below and the
    // same box 2 left for sale.
    report.lootGemsDestroyed = MiscParams::TwoLootDropReq();
    const std::vector<JsonValue> results = Ask(report).results;
    EXPECT_EQ(results.at(0).as_array().size(), results.at(2).to_number<size_t>() + 2 + 2);
    Give("HardCurrency", 100);
    EXPECT_EQ(Post(OpenLockedLootBoxRequest{1}).GetErrorCode(), ErrorCode::NotNow);
    Ask(OpenLockedLootBoxRequest{2});
}

}  // namespace
