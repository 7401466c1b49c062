#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LevelUpRecords.h"
#include "net/protocol/RosterRecords.h"
#include "server/HandlerTest.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// The player has 1,000 coins, and experience costs half a coin a point in the first levels.
class LevelUpHandlerTest : public HandlerTest {
protected:
    LevelUpHandlerTest() {
        Give("XP_Small", 4);
        Give("XP_Large", 9);
    }

    int GetAmount(const std::string& currencyId) { return Ask(GetAllCurrencyRequest{}).amounts[currencyId]; }
    int GetXp() { return WrestlerItem(Ask(GetWrestlersRequest{}).wrestlers.at(0).as_object(), nullptr).Xp; }
};

TEST_F(LevelUpHandlerTest, ItemsAndCoinsAreTakenOnceEvenIfTheRequestComesTwice) {
    const IncomingRequest request = Build(LevelUpWrestlerRequest{"CH_comet", {{"XP_Small", 3}}});
    Handle(request);
    Restart();
    Handle(request);
    EXPECT_EQ(GetXp(), 150);
    EXPECT_EQ(GetAmount("XP_Small"), 1);
    EXPECT_EQ(GetAmount("SoftCurrency"), 1000 - 75);
}

TEST_F(LevelUpHandlerTest, ARefusedLevelUpTakesNothing) {
    const std::pair<LevelUpWrestlerRequest, int> cases[] = {
        {{"CH_oma", {{"XP_Small", 1}}}, ErrorCode::NotOwned},
        {{"CH_comet", {}}, ErrorCode::BadRequest},
        {{"CH_comet", {{"XP_Large", 1}, {"XP_Small", 0}}}, ErrorCode::BadRequest},
        {{"CH_comet", {{"XP_Large", 1}, {"XP_Small", -4}}}, ErrorCode::BadRequest},
        {{"CH_comet", {{"HardCurrency", 1}}}, ErrorCode::UnknownId},
        {{"CH_comet", {{"XP_Large", 1}, {"XP_Small", 1'000'000'000}}}, ErrorCode::TooLittleCurrency},
        {{"CH_comet", {{"XP_Small", 5}}}, ErrorCode::TooLittleCurrency},
        {{"CH_comet", {{"XP_Large", 5}}}, ErrorCode::TooLittleCurrency},
    };
    for (const auto& [request, code] : cases) EXPECT_EQ(Post(request).GetErrorCode(), code);
    EXPECT_EQ(GetXp(), 0);
    EXPECT_EQ(GetAmount("XP_Large"), 9);
    EXPECT_EQ(GetAmount("SoftCurrency"), 1000);
}

TEST_F(LevelUpHandlerTest, ASnackDoesNotReplaceAHealthPack) {
    Give("Damage_CH_comet", 1000);
    WrestlerItem comet(Ask(LevelUpWrestlerRequest{"CH_comet", {{"XP_Small", 1}}}).wrestler, nullptr);
    EXPECT_EQ(comet.Level(), 2);
    EXPECT_LT(comet.GetCurrentHP(), comet.HP() - 900);
}

TEST_F(LevelUpHandlerTest, AWrestlerAtHisCapIsFedNoMore) {
    Give("SoftCurrency", 100'000);
    Give("XP_Large", 20);
    Ask(LevelUpWrestlerRequest{"CH_comet", {{"XP_Large", 20}}});
    EXPECT_EQ(Post(LevelUpWrestlerRequest{"CH_comet", {{"XP_Small", 1}}}).GetErrorCode(), ErrorCode::LimitReached);
}

}  // namespace
