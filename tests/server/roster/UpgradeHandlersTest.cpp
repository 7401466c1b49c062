#include "net/protocol/InventoryRecords.h"
#include "net/protocol/UpgradeRecords.h"
#include "net/protocol/WeaponRecords.h"
#include "server/HandlerTest.h"
#include "server/frame/Call.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

using Ids = std::vector<std::string>;

/// The player has Kid Comet, Doctor Boogie of the same class, Diva Dynamite, 1,000 coins and 50 diamonds.
class UpgradeHandlersTest : public HandlerTest {
protected:
    UpgradeHandlersTest() {
        Give("CH_boogie");
        Give("CH_diva");
    }

    int GetAmount(const std::string& currencyId) { return Ask(GetAllCurrencyRequest{}).amounts[currencyId]; }

    JsonObject GetRecord(std::string_view wrestlerId) {
        JsonObject record;
        AsHandler([&](Call& call) { record = StoredPlayer::Of(call).RequireWrestler(wrestlerId).ToServerRecord(); });
        return record;
    }

    /// Returns the new weapon's unique id.
    std::string GiveWeapon(std::string weaponId) {
        Give(std::move(weaponId));
        return QZUtils::LoadString(Ask(GetAllWeaponsRequest{}).weapons.back().as_object(), "UniqueID");
    }

    void FillFirstGearTier() {
        Give("Level_CH_comet", 5);
        for (int slot = 0; const char* piece : {"Tape", "Boots", "Pads", "Trunks", "Mask", "Cape"}) {
            Give(fmt::format("Gear_{}_1", piece));
            Ask(EquipGearRequest{"CH_comet", slot++});
        }
    }

    template <class Request>
    int GetRefusal(const Request& request) {
        return Post(request).GetErrorCode();
    }

    int SetTrainers(std::map<std::string, Ids> changes) { return GetRefusal(UpdateTrainersRequest{changes}); }
};

TEST_F(UpgradeHandlersTest, AGearSlotTakesItsItemOnceAndOnlyWhenItIsOpen) {
    EXPECT_EQ(GetRefusal(EquipGearRequest{"CH_comet", 0}), ErrorCode::TooLittleCurrency);
    Give("Gear_Tape_1", 2);
    Give("Gear_Cape_1");
    Ask(EquipGearRequest{"CH_comet", 0});
    EXPECT_EQ(GetRefusal(EquipGearRequest{"CH_comet", 0}), ErrorCode::LimitReached);
    EXPECT_EQ(GetRefusal(EquipGearRequest{"CH_comet", 5}), ErrorCode::NotNow);
    EXPECT_EQ(GetRefusal(EquipGearRequest{"CH_comet", 99}), ErrorCode::BadRequest);
    EXPECT_EQ(GetRefusal(EquipGearRequest{"CH_oma", 0}), ErrorCode::NotOwned);
    EXPECT_EQ(GetRefusal(UpgradeGearRequest{"CH_comet"}), ErrorCode::NotNow);
    EXPECT_EQ(GetAmount("Gear_Tape_1"), 1);
}

TEST_F(UpgradeHandlersTest, ACompleteTierLeadsToAnEmptyOneForThePriceOfTheTierThatIsLeft) {
    FillFirstGearTier();
    Ask(UpgradeGearRequest{"CH_comet"});
    Restart();
    const WrestlerItem comet(GetRecord("CH_comet"), nullptr);
    EXPECT_EQ(comet.GearLevel, 2);
    EXPECT_TRUE(comet.GearSlotState.none());
    EXPECT_EQ(GetAmount("SoftCurrency"), 1000 - 300);
}

TEST_F(UpgradeHandlersTest, ALoadoutHoldsOnlyKnownMovesAndEachOnce) {
    for (const Ids& ids : {Ids{}, Ids{"Move_diva_1"}, Ids{"Move_comet_1", "Move_comet_1"}, Ids{"Move_comet_4"},
                           Ids{"Move_comet_1", "Move_comet_2", "Move_comet_3", "Move_comet_5"}})
        EXPECT_EQ(GetRefusal(AssignMovesRequest{"CH_comet", ids}), ErrorCode::BadRequest) << ids.size();

    Ask(AssignMovesRequest{"CH_comet", {"Move_comet_1", "Move_comet_3", "Move_comet_5"}});
    EXPECT_EQ(WrestlerItem(GetRecord("CH_comet"), nullptr).moves.Loadout()[1], "Move_comet_3");
}

TEST_F(UpgradeHandlersTest, AMoveLevelNeedsItsConditionTokensAndCoins) {
    const UpgradeMoveRequest upgrade{"CH_comet", "Move_comet_1"};
    Ask(upgrade);
    EXPECT_EQ(GetRefusal(upgrade), ErrorCode::NotNow);
    Give("Level_CH_comet", 6);
    EXPECT_EQ(GetRefusal(upgrade), ErrorCode::TooLittleCurrency);
    Give("AbilityUpgrade_Token_01", 3);
    Ask(upgrade);
    EXPECT_EQ(GetRefusal(UpgradeMoveRequest{"CH_comet", "Move_diva_1"}), ErrorCode::NotOwned);
    EXPECT_EQ(GetRefusal(UpgradeMoveRequest{"CH_comet", "Move_comet_4"}), ErrorCode::NotOwned) << "It is locked.";

    EXPECT_EQ(WrestlerItem(GetRecord("CH_comet"), nullptr).moves.GetAbilityLevel("Move_comet_1"), 3);
    EXPECT_EQ(GetAmount("SoftCurrency"), 1000 - 200 - 450);
    EXPECT_EQ(GetAmount("AbilityUpgrade_Token_01"), 1);
}

TEST_F(UpgradeHandlersTest, OnlyABrokenContractCosts) {
    EXPECT_EQ(SetTrainers({{"CH_comet", {"CH_diva", "", ""}}}), 0);
    EXPECT_EQ(SetTrainers({{"CH_comet", {"", "CH_diva", ""}}}), 0);
    EXPECT_EQ(GetAmount("SoftCurrency"), 1000);

    EXPECT_EQ(SetTrainers({{"CH_comet", {"", "", ""}}, {"CH_boogie", {"CH_diva", "", ""}}}), 0);
    EXPECT_EQ(GetAmount("SoftCurrency"), 900);
    EXPECT_EQ(GetRecord("CH_diva").at("TrainingID"), "CH_boogie");

    EXPECT_EQ(SetTrainers({{"CH_boogie", {"", "", ""}}}), 0);
    EXPECT_EQ(GetAmount("SoftCurrency"), 800);
    EXPECT_EQ(GetRecord("CH_diva").at("TrainingID"), "");
}

TEST_F(UpgradeHandlersTest, ATrainerIsOwnedAndWorksInOneSlotForSomebodyElse) {
    SetTrainers({{"CH_boogie", {"CH_diva", "", ""}}});
    for (const Ids& ids : {Ids{"CH_diva", "", ""}, Ids{"CH_comet", "", ""}, Ids{"CH_oma", "", ""},
                           Ids{"CH_boogie", "CH_boogie", ""}, Ids{"", "", "", "CH_boogie"}})
        EXPECT_EQ(SetTrainers({{"CH_comet", ids}}), ErrorCode::BadRequest) << ids[0];
    EXPECT_EQ(SetTrainers({{"CH_oma", {"CH_comet", "", ""}}}), ErrorCode::BadRequest);
}

TEST_F(UpgradeHandlersTest, ASkinIsBoughtOnceAtTheTablesPriceAndWornOnlyByItsWrestler) {
    const SetSkinRequest wear{"CH_comet", "Skin_comet_Gala"};
    const PurchaseItemRequest buy{"SkinShardToken", 400, "Skin_comet_Gala"};
    Give("SkinShardToken", 550);
    EXPECT_EQ(GetRefusal(wear), ErrorCode::NotOwned);
    EXPECT_EQ(GetRefusal(PurchaseItemRequest{"SkinShardToken", 1, "Skin_comet_Gala"}), ErrorCode::BadRequest);
    EXPECT_EQ(GetRefusal(PurchaseItemRequest{"SoftCurrency", 400, "Skin_comet_Gala"}), ErrorCode::BadRequest);
    Ask(buy);
    EXPECT_EQ(GetRefusal(buy), ErrorCode::LimitReached);
    EXPECT_EQ(GetAmount("SkinShardToken"), 150);

    EXPECT_EQ(GetRefusal(SetSkinRequest{"CH_diva", "Skin_comet_Gala"}), ErrorCode::NotOwned);
    Ask(wear);
    EXPECT_EQ(GetRecord("CH_comet").at("SkinID"), "Skin_comet_Gala");
    Ask(SetSkinRequest{"CH_comet", ""});
    EXPECT_EQ(GetRecord("CH_comet").at("SkinID"), "");
}

TEST_F(UpgradeHandlersTest, AWeaponHasOneCarrierOfItsClass) {
    const std::string guitar = GiveWeapon("Weapon_Guitar_1");
    EXPECT_EQ(GetRefusal(EquipWeaponRequest{"CH_diva", guitar}), ErrorCode::BadRequest);
    Ask(EquipWeaponRequest{"CH_comet", guitar});
    EXPECT_EQ(Ask(EquipWeaponRequest{"CH_boogie", guitar}).wrestlers.size(), 2);
    EXPECT_TRUE(GetRecord("CH_comet").at("Weapons").as_array().empty());

    EXPECT_EQ(Ask(DropWeaponRequest{guitar}).wrestlers.size(), 1);
    EXPECT_TRUE(GetRecord("CH_boogie").at("Weapons").as_array().empty());
    EXPECT_EQ(GetRefusal(DropWeaponRequest{guitar}), ErrorCode::NotOwned);
}

TEST_F(UpgradeHandlersTest, AWeaponConsumesOthersButNeverItselfAndNoneTwice) {
    const std::string guitar = GiveWeapon("Weapon_Guitar_1");
    const std::string twin = GiveWeapon("Weapon_Guitar_1");
    const std::string chair = GiveWeapon("Weapon_Chair_1");
    for (const Ids& ids : {Ids{}, Ids{guitar}, Ids{twin, twin}})
        EXPECT_EQ(GetRefusal(UpgradeWeaponRequest{guitar, ids}), ErrorCode::BadRequest) << ids.size();

    EXPECT_EQ(Ask(UpgradeWeaponRequest{guitar, {twin, chair}}).weapon.at("Xp"), 150 + 100);
    EXPECT_EQ(GetAmount("SoftCurrency"), 1000 - 250);
    EXPECT_EQ(Ask(GetAllWeaponsRequest{}).weapons.size(), 1);
    EXPECT_EQ(GetRefusal(EquipWeaponRequest{"CH_comet", guitar}), ErrorCode::NotNow) << "It has outgrown him.";
}

TEST_F(UpgradeHandlersTest, TheCacheGrowsStepByStepUpToItsLargestSize) {
    EXPECT_EQ(Ask(IncreaseWeaponLimitRequest{}).limit, 60);
    EXPECT_EQ(GetAmount("HardCurrency"), 50 - 20);
    EXPECT_EQ(GetRefusal(IncreaseWeaponLimitRequest{}), ErrorCode::TooLittleCurrency);
    Give("HardCurrency", 1000);
    for (const int limit : {75, 100, 150}) EXPECT_EQ(Ask(IncreaseWeaponLimitRequest{}).limit, limit);
    EXPECT_EQ(GetRefusal(IncreaseWeaponLimitRequest{}), ErrorCode::LimitReached);
}

}  // namespace
