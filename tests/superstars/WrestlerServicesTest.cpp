/*
 * Plays healing, link bonuses and weapon display against the launched game, with scripts that
 * steer both the server and the screen. Most tests injure the two wrestlers, start a heal with
 * Note() as its completion, let a script wait for the reply or tap a popup, and then compare the
 * outcomes in heard with the packs, diamonds and health left. What a heal can afford depends on
 * the setup: five packs after one knockout, three after KnockBothOutTwice.
 */
#include <gmock/gmock.h>

#include "engine/text/Label.h"
#include "inventory/rules/BoostLists.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/loading/QelResourceManager.h"
#include "superstars/HealingManager.h"
#include "superstars/LinkBonusController.h"
#include "superstars/WeaponBundles.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"
#include "ui/framework/input/InputLock.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// The running game at its front end. The player has Kid Comet, Oma Avalanche and five packs, which cost 12 diamonds
/// each.
class WrestlerServicesTest : public LaunchTest {
protected:
    // Oma exists in the inventory only once the server has answered, so both pointers are fetched
    // last. The tests keep using these same pointers after later replies.
    WrestlerServicesTest() {
        Launch();
        AwaitArrival();
        Play("server give CH_oma_5 1 \n wait answered");
        comet = Inventory().GetWrestler("CH_comet");
        oma = Inventory().GetWrestler("CH_oma_5");
    }
    // Adds a check to every test of the fixture: nothing may have logged an error, from the launch
    // onwards. The log member is still alive while this body runs.
    ~WrestlerServicesTest() override { EXPECT_THAT(log.errors, IsEmpty()); }

    static GRResourceData& Inventory() { return GRResourceData::Current(); }
    static std::pair<int, int> GetPacksAndDiamonds() { return {Inventory().HealthPack(), Inventory().HardCurrency()}; }

    /// Oma then takes three packs, and Kid Comet two.
    void KnockBothOut() {
        Play("server give Damage_CH_oma_5 9999 \n server give Damage_CH_comet 9999 \n wait answered");
    }
    /// Uses up two packs.
    void KnockBothOutTwice() {
        KnockBothOut();
        HealingManager::HealWrestlerWithOnePack(*comet);
        Play("wait answered");
        KnockBothOut();
    }

    // Each finished request adds one entry to heard, true only for Outcome::Done. The completion
    // holds this fixture's address, so it must not be called after the test has ended.
    Completion Note() {
        return Completion([this](Outcome outcome) { heard.push_back(outcome == Outcome::Done); });
    }

    LogCapture log;
    WrestlerPtr comet;
    WrestlerPtr oma;
    std::vector<bool> heard;
};

TEST_F(WrestlerServicesTest, AHealWhoseReplyIsLostIsPaidOnceAndReachesTheLivingWrestler) {
    KnockBothOut();
    Play("server lose at heal_max");
    HealingManager::HealWrestlerWithHealthPacks(*oma, Note());
    Play("wait exists text:Retry");
    // With the reply lost, the heal is still open: Oma stays injured and the completion has not
    // been called.
    EXPECT_TRUE(oma->IsInjured());
    EXPECT_THAT(heard, IsEmpty());

    Play("tap text:Retry \n wait answered");
    EXPECT_THAT(heard, ElementsAre(true));
    EXPECT_EQ(oma->GetCurrentHP(), oma->HP());
    // Five packs less Oma's three leave 2, so the retry has not charged a second time.
    EXPECT_EQ(Inventory().HealthPack(), 2);
    EXPECT_FALSE(InputLock::IsLocked());
}

TEST_F(WrestlerServicesTest, ARefusedHealOrPurchaseIsToldAndChangesNothing) {
    KnockBothOutTwice();
    const auto before = GetPacksAndDiamonds();
    // Kid Comet needs two of the three packs left, so this request reaches heal_max and is refused
    // there. The team needs five, so the second heal has to buy first and is refused at convert
    // instead.
    Play("server refuse -3 at heal_max");
    HealingManager::HealWrestlerWithHealthPacks(*comet, Note());
    Play("wait answered \n tap text:OK \n server refuse -3 at convert");
    HealingManager::HealWrestlerListWithHealthPacksAndHardCurrency({comet, oma}, Note());
    Play("wait answered \n tap text:OK \n wait 1");

    EXPECT_THAT(heard, ElementsAre(false, false));
    EXPECT_TRUE(comet->IsInjured() && oma->IsInjured());
    EXPECT_EQ(GetPacksAndDiamonds(), before);
    EXPECT_FALSE(InputLock::IsLocked());
}

TEST_F(WrestlerServicesTest, ATeamThatLacksPacksBuysExactlyThose) {
    KnockBothOutTwice();
    const int diamonds = Inventory().HardCurrency();
    HealingManager::HealWrestlerListWithHealthPacks({comet, oma}, Note());
    // Nothing is played before this check, so the failure must be reported within the call itself.
    EXPECT_THAT(heard, ElementsAre(false)) << "The three packs would do for either of them, but not for both.";

    // The empty place in the team must be passed over. Five packs are needed and three are there,
    // so two are bought for 24 diamonds and none is left.
    HealingManager::HealWrestlerListWithHealthPacksAndHardCurrency({comet, nullptr, oma}, Note());
    Play("wait answered");
    EXPECT_THAT(heard, ElementsAre(false, true));
    EXPECT_FALSE(comet->IsInjured() || oma->IsInjured());
    EXPECT_EQ(GetPacksAndDiamonds(), std::pair(0, diamonds - 2 * 12));
}

TEST_F(WrestlerServicesTest, AHealGoesOnOnceThePlayerHasBoughtTheMissingDiamonds) {
    KnockBothOut();
    // Oma needs three packs. The missing one costs 12 diamonds and the player has 5, which is why
    // the popup must speak of 7.
    Inventory().CurrencyInventory["HealthPack"] = 2;
    Inventory().CurrencyInventory["HardCurrency"] = 5;
    HealingManager::HealWrestlerWithHealthPacksAndHardCurrency(oma, Note());
    Play(
        "wait text descLabel contains \" 7 \" \n tap Buy \n tap Till/Buy \n wait gone frontEnd_store_pack_popup \n "
        "wait 1");
    EXPECT_THAT(heard, ElementsAre(true));
    EXPECT_FALSE(oma->IsInjured());
}

TEST_F(WrestlerServicesTest, EachSideGetsItsForemostLinkExceptInASinglesMatch) {
    const std::vector own = {comet, std::make_shared<WrestlerItem>("CH_diva"), oma};
    const std::vector other = {std::make_shared<WrestlerItem>("CH_yeti"), oma};
    const Ref<LinkBonusController> links = LinkBonusController::Instance();
    links->UpdateLinkBonuses(own, other);
    EXPECT_EQ(links->GetLinkBoost(false).value().BoostBenefit, "Staying at Grandma's: +700 health.");
    EXPECT_EQ(links->p2_active_link.value().link_ID, "Era_Golden");
    EXPECT_TRUE(Sprite::Find(WrestlerDisplay::GetClassGemSpriteName(*oma)));

    // The same two teams had links a moment ago, so this also shows that an update clears what an
    // earlier one found.
    GameStateData::Current().SetActiveQuest(BattleQuest{.ID = "Singles"});
    links->UpdateLinkBonuses(own, other);
    EXPECT_FALSE(links->p1_active_link || links->p2_active_link);
}

TEST_F(WrestlerServicesTest, AWeaponShowsOneLabelForEachOfItsEffects) {
    // The middle label stays null, and the update has to step over it.
    std::vector<Ref<Label>> labels(3);
    labels[0] = SceneObject::Create("First")->AddComponent<Label>();
    labels[2] = SceneObject::Create("Third")->AddComponent<Label>();
    const WeaponItem weapon(oma->Form->SSGroup->StockWeapon, 0, 0);
    WrestlerDisplay::UpdateDescription(weapon, labels);
    EXPECT_THAT(labels[0]->GetText(), testing::ContainsRegex("[0-9]"));
    EXPECT_FALSE(labels[2]->GetObject().IsActiveSelf());

    // The first label has just shown a number, so it must be hidden again when a weapon without
    // effects takes its place.
    WrestlerDisplay::UpdateDescription(*oma->GetEquippedWeapon(true), labels);
    EXPECT_FALSE(labels[0]->GetObject().IsActiveSelf()) << "A stock weapon has no effects.";
}

TEST_F(WrestlerServicesTest, AWeaponsMissingPackageIsReportedAndNotWaitedFor) {
    QelResourceManager::Instance()->forceLoadODBSS = true;
    WeaponData weapon;
    weapon.ID = "Weapon_Ladder";
    weapon.WeaponPackageName = "Ladder";
    // The weapon is handed over by address and lives only in this test, so loading must be over
    // before the test returns. The fixture accepts no errors, so the missing package may be logged
    // only as a warning.
    Finish(WeaponBundles::Load(&weapon));
    EXPECT_THAT(log.warnings, testing::Contains(testing::HasSubstr("Weapon_Ladder")));
}

}  // namespace
