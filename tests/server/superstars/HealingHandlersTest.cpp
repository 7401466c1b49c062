#include "core/params/MiscParams.h"
#include "net/protocol/HealingRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/RosterRecords.h"
#include "server/HandlerTest.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// The player has a wrestler of 8,200 health and one of 3,540, and five packs that heal 8,000 each.
class HealingHandlersTest : public HandlerTest {
protected:
    HealingHandlersTest() {
        Give("CH_oma_5");
        Give("CH_yeti");
    }

    int GetPacks() { return Ask(GetAllCurrencyRequest{}).amounts.at("HealthPack"); }
    int GetHealth(std::string_view wrestlerId) {
        const AllWrestlersMessage roster = Ask(GetWrestlersRequest{});
        for (const JsonValue& record : roster.wrestlers) {
            const WrestlerItem wrestler(record.as_object(), nullptr);
            if (wrestler.Form->ID == wrestlerId) return wrestler.GetCurrentHP();
        }
        return -1;
    }
};

TEST_F(HealingHandlersTest, OnePackAddsItsHealthOnceEvenIfTheRequestComesTwice) {
    Give("Damage_CH_oma_5", 9999);
    const IncomingRequest request = Build(HealWrestlerRequest{"CH_oma_5"});
    Handle(request);
    Restart();
    Handle(request);
    EXPECT_EQ(GetHealth("CH_oma_5"), 8000);
    EXPECT_EQ(GetPacks(), 5 - 2) << "A knock-out costs one pack more.";
}

TEST_F(HealingHandlersTest, AFullHealCostsOnlyWhatTimeHasNotHealed) {
    Give("Damage_CH_oma_5", 8180);
    now += std::chrono::minutes(1);
    Ask(HealWrestlerMaxRequest{"CH_oma_5"});
    Ask(HealWrestlerMaxRequest{"CH_oma_5"});
    EXPECT_EQ(GetHealth("CH_oma_5"), 8200);
    EXPECT_EQ(GetPacks(), 5 - 1);
}

TEST_F(HealingHandlersTest, UnlimitedHeartsHealForNothing) {
    Give(MiscParams::InfiniteHeartsBoostID(), 60);
    for (const char* patient : {"CH_oma_5", "CH_yeti"}) Give("Damage_" + std::string(patient), 9999);
    Ask(HealWrestlerRequest{"CH_oma_5"});
    Ask(HealWrestlerMaxRequest{"CH_yeti"});
    EXPECT_EQ(GetHealth("CH_oma_5"), 8000);
    EXPECT_EQ(GetHealth("CH_yeti"), 3540);
    EXPECT_EQ(GetPacks(), 5);
}

TEST_F(HealingHandlersTest, ATeamIsHealedWholeOrNotAtAll) {
    Give("Damage_CH_yeti", 100);
    Ask(HealWrestlerMaxRequest{"CH_yeti"});
    Give("Damage_CH_oma_5", 9999);
    Give("Damage_CH_yeti", 9999);
    const HealWrestlerListMaxRequest team{{"CH_oma_5", "CH_yeti", "CH_yeti"}};
    EXPECT_EQ(Post(team).GetErrorCode(), ErrorCode::TooLittleCurrency);
    EXPECT_EQ(Post(HealWrestlerListMaxRequest{{"CH_oma_5", "CH_owl"}}).GetErrorCode(), ErrorCode::NotOwned);
    const HealWrestlerListMaxRequest endless{std::vector<std::string>(1000, "CH_yeti")};
    EXPECT_EQ(Post(endless).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_EQ(GetHealth("CH_oma_5"), 0);
    EXPECT_EQ(GetPacks(), 4);

    Give("HealthPack");
    Ask(team);
    EXPECT_EQ(GetHealth("CH_oma_5"), 8200);
    EXPECT_EQ(GetHealth("CH_yeti"), 3540);
    EXPECT_EQ(GetPacks(), 0);
}

}  // namespace
