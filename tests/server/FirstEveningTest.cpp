/*
 * Plays a new player's first evening through requests alone, from the end of the tutorial to a
 * promotion. Each step lives on what the earlier ones brought in, so their order is part of the
 * test, and so are the amounts that the server's tables grant and charge.
 */
#include "net/protocol/FightRecords.h"
#include "net/protocol/HealingRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LevelRecords.h"
#include "net/protocol/LevelUpRecords.h"
#include "net/protocol/LootRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/PromotionRecords.h"
#include "net/protocol/RosterRecords.h"
#include "server/HandlerTest.h"

namespace {

/// A new player who buys nothing, wins, and spends what he is given. A refusal of any step fails the test.
class FirstEveningTest : public HandlerTest {
protected:
    int Held(const std::string& id) { return Ask(GetAllCurrencyRequest{}).amounts[id]; }

    // Both ends are included: 1 and 5 play five levels. The attempt id from the start has to be
    // handed back at the end.
    void WinLevels(int first, int last) {
        for (int number = first; number <= last; ++number) {
            const std::string id = fmt::format("Level{}", number);
            const int attemptId = Ask(StartLevelRequest{.levelId = id}).attemptId;
            Ask(EndLevelRequest{.attemptId = attemptId, .levelId = id, .stars = 2, .win = 1});
        }
    }

    void WinFight(const std::string& questId, const std::vector<std::string>& team) {
        StartMatchRequest start{.questId = questId};
        for (const std::string& wrestlerId : team) {
            // Everyone is healed before each fight, also when unhurt, so the fights draw on the
            // supply that is checked at the end.
            Ask(HealWrestlerMaxRequest{wrestlerId});
            start.wrestlerIds[wrestlerId] = {};
        }
        Ask(start);
        // The damage list has one entry for each member, in the team's order.
        const std::vector<int> damage(team.size(), 1500);
        Ask(EndMatchRequest{
            .matchType = "pve", .wrestlerIds = team, .damageList = damage, .questId = questId, .stars = 2, .win = 1});
    }
};

TEST_F(FirstEveningTest, BringsTrainingASecondWrestlerALeagueAPullAPromotionAndChests) {
    Ask(ResetUserFromTutorialRequest());
    WinLevels(1, 5);
    Ask(LevelUpWrestlerRequest{"CH_comet", {{"XP_Small", 10}}});
    WinFight("Q_Book_1_A_001", {"CH_comet"});
    WinFight("Q_Book_1_A_002", {"CH_comet"});
    // Diva joins here, so only later fights can name her in a team.
    Ask(RecruitWrestlerRequest{"Poster_diva"});
    Ask(OpenGachaRequest{"PremiumGacha", true, 1});

    WinFight("Q_Book_1_A_003", {"CH_comet"});
    WinFight("Q_Book_1_A_004", {"CH_comet", "CH_diva"});
    WinFight("Q_Book_1_A_005", {"CH_comet"});
    WinLevels(6, 10);
    Ask(GetStarChestRequest());
    Ask(GetLevelChestRequest());
    WinFight("Q_Book_1_A_006", {"CH_comet", "CH_diva"});
    Ask(EvoWrestlerRequest{"CH_comet"});
    Ask(OpenGachaRequest{"PremiumGacha", false, 5});
    EXPECT_GE(Held("HealthPack"), 2) << "Hearts for the next levels must be left.";
    EXPECT_GE(Held("SoftCurrency"), 3000) << "So must the price of the next promotion.";
}

}  // namespace
