/*
 * Plays the character hub, and a popup about classes, through scripts of taps and expectations,
 * and then checks what the profile holds. A typical test first grants items or edits wrestlers and
 * table rows, and only then opens the hub for one wrestler, so that the screen is built from the
 * prepared state. The fake roster supplies the list that the arrows walk, and the fake tutorial
 * stands in for the first-time flow in the test that needs one.
 */
#include "core/language/Language.h"
#include "engine/templates/Templates.h"
#include "modes/pve/ItemFinder.h"
#include "roster/IRosterHub.h"
#include "roster/RosterContext.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/XPTableData.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;

// Lets a test decide who comes next in the hub, since the list is handed out in exactly the order
// that was put in.
class FakeRoster : public Component, public RosterContext {
public:
    std::vector<WrestlerPtr> GetWrestlerList() const override { return list; }

    std::vector<WrestlerPtr> list;
};

/// A first-time flow, in which a level-up needs no server.
class FakeTutorial : public Component, public ITutorial {
public:
    bool IsFTUEComplete() const override { return false; }
    bool IsStateActiveAndNotPassed(std::string_view id) const override { return id == state; }
    // Each call is noted, even one that repeats a state, so a flow that is led on twice shows up
    // as an extra step.
    void AdvanceToState(std::string_view id) override { steps.push_back(state = id); }

    std::string state;
    std::vector<std::string> steps;
};

class HubTest : public ProfileTest {
protected:
    // English comes first because the scripts compare visible words. These four wrestlers are the
    // owned ones; CH_yeti and CH_chef, whom some tests name, are not among them.
    HubTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Instantiate("ui/services");
        ReceiveRoster({"CH_comet", "CH_diva", "CH_oma", "CH_owl_5"});
    }

    void Open(std::string_view wrestlerId) {
        IRosterHub::OpenCharacterHub(inventory.GetWrestler(wrestlerId));
        Play("wait reachable detailsTab");
    }
    // Makes fresh items instead of taking those of the inventory, so the list can also name
    // wrestlers whom the player does not own.
    void List(std::initializer_list<std::string_view> wrestlerIds) {
        roster.list.clear();
        for (const std::string_view id : wrestlerIds) roster.list.push_back(std::make_shared<WrestlerItem>(id));
    }
    std::string Browse(std::string_view arrow) {
        Play(fmt::format("tap arrows/{}", arrow));
        return Neighbour<IRosterHub>().GetCurrentWrestler()->Form->ID;
    }

    // Member initialisers run before the constructor body, so the roster is in the scene before
    // the services and the owned wrestlers arrive.
    FakeRoster& roster = *SceneObject::Create("Roster")->AddComponent<FakeRoster>();
};

// Of the four in the list only Comet and Diva are owned. Going back from outside starts at the end
// and passes over Chef to Diva; the next step passes over Chef again and wraps round to Comet; the
// one after passes over Yeti.
TEST_F(HubTest, TheArrowsGoRoundTheListAndSkipWhoIsNotOwned) {
    List({"CH_comet", "CH_yeti", "CH_diva", "CH_chef"});
    Open("CH_oma");
    EXPECT_EQ(Browse("previous"), "CH_diva") << "From outside the list, they start at its ends.";
    EXPECT_EQ(Browse("next"), "CH_comet");
    EXPECT_EQ(Browse("next"), "CH_diva");
    EXPECT_EQ(Browse("previous"), "CH_comet");
    Play("expect text wrestlerName \"Kid Comet\"");
}

TEST_F(HubTest, ThereAreNoArrowsWithoutAnotherWrestlerToGoTo) {
    List({"CH_comet", "CH_yeti"});
    Open("CH_comet");
    Play("expect gone arrows");
}

// The first level costs 25 coins and two levels 75. The slider's end reaches level 6; four steps
// down and one minus then empty the choice, which disables the button. No level-up is ever tapped,
// so the experience must still be 0.
TEST_F(HubTest, ChoosingItemsShowsTheGainAndThePriceButChangesNothing) {
    Give("XP_Small", 3);
    Give("XP_Medium", 1);
    Give("SoftCurrency", 1000);
    Open("CH_comet");
    Play(R"(expect text levelUpButton/purchaseCost 25
            expect text statTileGroup/updateValue contains +
            tap items
            tap higher
            expect text targetLevel "Level 3 / 6"
            expect text levelUpButton/purchaseCost 75
            drag slider at 0.4 0.5 to slider at 1 0.5
            expect text levelUpButton/buttonName "To level 6"
            tap lower
            tap lower
            tap lower
            tap lower
            tap Spinner/minus
            expect value levelUpButton interactable false
            expect gone chosenRow/icon)");
    EXPECT_EQ(inventory.GetWrestler("CH_comet")->Xp, 0);
}

// The script moves on with the next arrow, so its parts follow the order of the list: Comet has an
// item but was given no coins and is led to the store, Diva is at her top level, Oma needs more
// items, and Owl waits for the player to win more.
TEST_F(HubTest, ThePlateSaysWhyThereIsNoLevelUp) {
    List({"CH_comet", "CH_diva", "CH_oma", "CH_owl_5"});
    account.RankXPTable = XPTableDataManager::Instance().GetData(0);
    Give("XP_Small", 1);
    inventory.GetWrestler("CH_diva")->SetLevel(20);
    inventory.GetWrestler("CH_oma")->SetLevel(9);
    inventory.GetWrestler("CH_owl_5")->SetLevel(25);
    Open("CH_comet");
    Play(R"(tap levelUpButton
            wait reachable frontEnd_store_convert/Buy
            key Back
            tap arrows/next
            expect exists maxLevelButton
            expect gone levelUpButton
            tap arrows/next
            expect exists getMoreButton
            expect gone levelUpButton
            tap arrows/next
            expect text levelUpButton/buttonName contains "Win 400"
            expect exists maxRarityMark
            expect gone shardButton)");
}

// Cancel must keep the choice on the screen and Leave must drop it. The count of 0 at the end
// shows that the choice was never stored.
TEST_F(HubTest, AnUnconfirmedTrainerIsLeftOnlyAfterAQuestion) {
    Open("CH_comet");
    Play(R"(tap trainersTab
            tap emptySlotButton
            tap "list/text:Diva Dynamite"
            wait exists setButton
            tap gearTab
            tap Modal/text:Cancel
            wait gone Modal
            expect exists setButton
            tap gearTab
            tap Modal/text:Leave
            wait exists frontEnd_roster_gear)");
    EXPECT_EQ(inventory.GetWrestler("CH_comet")->GetTrainerCount(), 0);
}

// Items and coins are granted so that a lack of them cannot be the reason for the absent level-up
// button. The half second gives the gear page time to appear if the tap were to open it.
TEST_F(HubTest, AWrestlerWhoIsNotOwnedIsOnlyLookedAt) {
    Give("XP_Small", 3);
    Give("SoftCurrency", 1000);
    IRosterHub::OpenCharacterHub(std::make_shared<WrestlerItem>("CH_yeti"));
    Play(R"(wait text wrestlerName "Uncle Frost"
            tap gearTab
            wait 0.5
            expect gone frontEnd_roster_gear
            expect gone shards
            expect gone skins
            expect gone levelUpButton)");
}

// The shards are plentiful and the button already says Promote, so only the fight card can hold
// the promotion back.
TEST_F(HubTest, ABookedWrestlerIsNotPromoted) {
    Give("Shard_comet", 500);
    inventory.GetWrestler("CH_comet")->InFightCard = true;
    Open("CH_comet");
    Play(R"(expect text shardButton Promote
            tap shardButton
            wait text Modal contains "fight card")");
}

// Clears the shard type in the table row that the wrestler points to. This has to happen before
// the hub opens and reads it.
TEST_F(HubTest, WhoHasNoShardsOfHisOwnIsPromotedForCoinsAlone) {
    const_cast<WrestlerData&>(*inventory.GetWrestler("CH_comet")->Form).ShardType = nullptr;
    Open("CH_comet");
    Play(R"(expect gone shardMeter
            expect text shardButton Promote
            tap shardButton
            wait text frontEnd_activatePromote/actionButton contains 1,000
            expect gone tokenBar)");
}

// The first popup is still open for XP_Small when the hub comes up, so the second search must
// replace that answer with Comet's shards.
TEST_F(HubTest, FindAlsoAnswersAPlayerWhoCameFromWhereAnotherItemIsFound) {
    ItemFinder::OpenFindPopup("XP_Small");
    Play("wait reachable redirectList");
    Open("CH_comet");
    Play(R"(tap shardButton
            wait text frontEnd_find_item contains "Kid Comet shards")");
}

// In the last case Red, Green and Blue form a circle, but Pink and Black stand outside it, so
// there is no ring. The three classes with a bonus get rows 0 to 2, Green's 30 percent being row
// 1, and the two without a bonus get none.
TEST_F(HubTest, ClassesStandInARingOrElseEachHasARowWithItsBonus) {
    const std::pair<const char*, const char*> cases[] = {
        {R"([])", "expect gone ring \n expect gone AdvantageRow"},
        {R"([{"ID": "Color_Red", "StrongAgainst": "Color_Green", "DamageBonusPercent": 10},
             {"ID": "Color_Green", "StrongAgainst": "Color_Blue", "DamageBonusPercent": 30},
             {"ID": "Color_Blue", "StrongAgainst": "Color_Red", "DamageBonusPercent": 20},
             {"ID": "Color_Pink", "StrongAgainst": "Color_Red"}, {"ID": "Color_Black", "StrongAgainst": "Color_Pink"}])",
         "expect gone ring \n expect text AdvantageRow[1] \"+30%\" \n expect exists AdvantageRow[2] \n expect gone "
         "AdvantageRow[3]"},
    };
    // Closes the popup again and waits until it is gone, so that the next call builds a new one
    // from the table loaded in between.
    const auto open = [&](std::string_view expected) {
        UIManager::Instance()->QueuePush("all_rps_popup");
        Play(fmt::format("wait reachable all_rps_popup \n wait 0.5 \n {} \n key Back \n wait gone all_rps_popup",
                         expected));
    };
    open("expect text ring \"+20%\" \n expect gone AdvantageRow");
    for (const auto& [relation, expected] : cases) {
        RPSDataManager::Instance().LoadText(relation);
        open(expected);
    }
}

// One of the two items and 25 of the 100 coins are spent, which leaves 1 and 75, and the level-up
// also refills the health that was set to 10.
TEST_F(HubTest, TheTutorialIsLedOnOnceAndItsLevelUpIsPaidOnTheDevice) {
    FakeTutorial& tutorial = *SceneObject::Create("Tutorial")->AddComponent<FakeTutorial>();
    tutorial.state = "Backstage2_RaiseLevelCheck";
    Give("XP_Small", 2);
    Give("SoftCurrency", 100);
    const WrestlerPtr comet = inventory.GetWrestler("CH_comet");
    comet->SetCurrentHP(10);
    Open("CH_comet");
    Play("tap levelUpButton \n wait text level 2");
    // Puts the tutorial back to the state that the hub reacted to. If the hub led it on again
    // within the next second, a third step would be noted.
    tutorial.state = "Backstage2_RaiseLevelCheck";
    RunSeconds(1);

    EXPECT_THAT(tutorial.steps, ElementsAre("Backstage2_RaiseLevel", "Backstage2_Levelup"));
    EXPECT_EQ(inventory.GetCurrencyAmount("XP_Small"), 1);
    EXPECT_EQ(inventory.SoftCurrency(), 75);
    EXPECT_EQ(comet->GetCurrentHP(), comet->HP());
}

}  // namespace
