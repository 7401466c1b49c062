#include "net/protocol/InventoryRecords.h"
#include "net/protocol/PromotionRecords.h"
#include "net/protocol/RosterRecords.h"
#include "server/HandlerTest.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// The player starts with Kid Comet, whose first promotion costs 15 shards and 1,000 coins.
class RecruitHandlersTest : public HandlerTest {
protected:
    int Held(const std::string& currencyId) { return Ask(GetAllCurrencyRequest{}).amounts[currencyId]; }
    void Change(const std::function<void(StoredPlayer&)>& change) {
        AsHandler([&](Call& call) { change(StoredPlayer::Of(call)); });
    }
    void SetCoins(int coins) {
        Change([&](StoredPlayer& state) { state.Charge("SoftCurrency", state.GetCurrencyAmount("SoftCurrency")); });
        Give("SoftCurrency", coins);
    }
};

TEST_F(RecruitHandlersTest, APromotionIsPaidOnceAndKeepsWhatTheWrestlerHasLearned) {
    const std::vector<std::string> loadout{"Move_comet_3", "Move_comet_1", "Move_comet_5", "", ""};
    Change([&](StoredPlayer& state) {
        WrestlerItem& comet = state.RequireWrestler("CH_comet");
        comet.SetLevel(12);
        comet.GearSlotState.set(2);
        comet.moves.SetAbilityLevel("Move_comet_2", 4);
        comet.moves.Equip(*comet.Form, loadout);
    });
    Give("Shard_comet", 100);
    SetCoins(9000);
    const IncomingRequest request = Build(EvoWrestlerRequest{"CH_comet"});
    Handle(request);
    Restart();
    Handle(request);
    EXPECT_EQ(Post(EvoWrestlerRequest{"CH_comet"}).GetErrorCode(), ErrorCode::NotOwned) << "That form is gone.";
    EXPECT_EQ(Held("Shard_comet"), 85);
    EXPECT_EQ(Held("SoftCurrency"), 8000);

    const WrestlerItem comet(Ask(GetWrestlersRequest{}).wrestlers.at(0).as_object(), nullptr);
    EXPECT_EQ(comet.Form->ID, "CH_comet_2");
    EXPECT_EQ(comet.StartedRarity, 1);
    EXPECT_EQ(comet.Level(), 12);
    EXPECT_TRUE(comet.GearSlotState[2]);
    EXPECT_EQ(comet.moves.GetAbilityLevel("Move_comet_2"), 4);
    EXPECT_EQ(comet.moves.Loadout(), loadout);
    EXPECT_EQ(comet.GetCurrentHP(), comet.HP());
}

TEST_F(RecruitHandlersTest, ARefusedPromotionCostsNothing) {
    const auto promote = [&](const char* id) { return Post(EvoWrestlerRequest{id}).GetErrorCode(); };
    Give("Shard_comet", 14);
    EXPECT_EQ(promote("CH_comet"), ErrorCode::TooLittleCurrency);
    Give("Shard_comet", 1);
    SetCoins(999);
    EXPECT_EQ(promote("CH_comet"), ErrorCode::TooLittleCurrency);
    SetCoins(1000);
    Change([](StoredPlayer& state) { state.RequireWrestler("CH_comet").InFightCard = true; });
    EXPECT_EQ(promote("CH_comet"), ErrorCode::NotNow);
    Give("CH_oma_5");
    EXPECT_EQ(promote("CH_oma_5"), ErrorCode::LimitReached);
    EXPECT_EQ(Held("Shard_comet"), 15);
    EXPECT_EQ(Held("SoftCurrency"), 1000);
}

TEST_F(RecruitHandlersTest, APosterRecruitsOnlyWithItsFee) {
    Give("Poster_lobster");
    SetCoins(1499);
    EXPECT_EQ(Post(RecruitWrestlerRequest{"Poster_lobster"}).GetErrorCode(), ErrorCode::TooLittleCurrency);
    Give("SoftCurrency", 2);
    Ask(RecruitWrestlerRequest{"Poster_lobster"});
    EXPECT_EQ(Held("SoftCurrency"), 1);
}

TEST_F(RecruitHandlersTest, CompleteShardsBecomeOnePosterUnlessTheSuperstarTakesAFeeOrIsOwned) {
    const auto posters = [&](const char* id) { return Ask(GetAllPostersRequest{}).counts[id]; };
    Give("Shard_diva", 19);
    EXPECT_EQ(posters("Poster_diva"), 0);
    for (const char* shard : {"Shard_diva", "Shard_diva", "Shard_lobster", "Shard_comet"}) Give(shard, 30);
    EXPECT_EQ(posters("Poster_diva"), 1);
    EXPECT_EQ(Held("Shard_diva"), 59);
    EXPECT_EQ(Held("Shard_lobster"), 30);
    EXPECT_EQ(Held("Shard_comet"), 30);

    SetCoins(0);
    EXPECT_EQ(Ask(RecruitWrestlerRequest{"Poster_diva"}).wrestler.at("ID"), "CH_diva");
}

}  // namespace
