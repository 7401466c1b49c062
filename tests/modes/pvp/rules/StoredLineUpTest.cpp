#include "modes/pvp/rules/StoredLineUp.h"

#include <gtest/gtest.h>

#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"

namespace {

TEST(StoredLineUpTest, AWrestlerIsAsStrongForTheOtherPlayerAsForHisOwner) {
    const DemoTables tables;
    WrestlerItem wrestler("CH_comet_3");
    wrestler.SetMaxTalentOnWrestler(24);
    wrestler.GearLevel = 2;
    wrestler.GearSlotState = 0b101;
    wrestler.Trainers = {std::nullopt, Trainer{"CH_oma", 900}};
    wrestler.WeaponSet = {std::make_shared<WeaponItem>("Weapon_Guitar_1", 500, 1)};

    const JsonValue sent = ToWire(StoredLineUp::Write(wrestler));
    const WrestlerPtr built = StoredLineUp::Build(FromWire<GROpponentWrestlerData>(sent));
    EXPECT_EQ(built->Form, wrestler.Form);
    EXPECT_EQ(built->Talent(), wrestler.Talent());
    EXPECT_EQ(built->moves.Loadout(), wrestler.moves.Loadout());
    EXPECT_EQ(built->Trainers.at(0)->talent(), 900);
    EXPECT_EQ(built->GetCurrentHP(), built->HP());
    EXPECT_FALSE(StoredLineUp::Build({.ID = "CH_nobody"}));
    EXPECT_TRUE(StoredLineUp::Build({.ID = "CH_oma", .cards = {"Move_oma_1", "x"}})) << "The odd move is left out";
    const WrestlerPtr withGap = StoredLineUp::Build({.ID = "CH_oma", .cards = {"", 0, "Move_oma_1", 2}});
    EXPECT_EQ(withGap->moves.Loadout().front(), "Move_oma_1");
}

}  // namespace
