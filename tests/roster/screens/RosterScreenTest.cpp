/*
 * Opens the roster screen in its different modes, as a picker for a fight, an attack or a defence
 * and as the plain inventory, and checks whom it admits and what a pick changes. A picker hands
 * its choice to the lineup screen that opened it, which keeps the lineup and notes what it heard.
 * Tests therefore open that host and set its slots or requirement before the roster, except where
 * its absence is the point. The last tests turn to the poster of a single wrestler.
 */
#include <gmock/gmock.h>

#include "loot/tables/GachaEventData.h"
#include "roster/IRosterHub.h"
#include "roster/RosterContext.h"
#include "roster/rules/TrainerChanges.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "support/LineupTest.h"

using testing::ElementsAre;

namespace {

using Wrestlers = std::vector<WrestlerPtr>;

class RosterScreenTest : public LineupTest {
protected:
    // The parameters are taken by value, so adding the mode does not touch the caller's copy. The
    // mode travels as the name of its enum value.
    static void Open(RosterMenuMode mode, ScreenInfo info = {}) {
        UIManager::Instance()->QueuePush("frontEnd_roster_default", info.Add("Mode", GetEnumName(mode)));
        Settle();
    }

    // Settles first, so that a screen that is closing after a pick has finished before the
    // question is asked.
    static bool IsOpen() {
        Settle();
        return UIManager::Instance()->IsOpen("frontEnd_roster_default");
    }
};

// Comet is booked and Diva does not meet the requirement, so neither tap may close the picker or
// reach the host. Oma fits, takes slot 1 and is reported once.
TEST_F(RosterScreenTest, ThePickerStaysOpenUntilTheSlotAdmitsTheChoice) {
    TestLineupScreen& host = OpenLineup();
    host.requirement = "Color_Purple";
    Get("comet")->InFightCard = true;
    player.StateData.OpponentWrestlers[0] = std::make_shared<WrestlerItem>("CH_owl");
    Open(
        RosterMenuMode::WrestlerSelect,
        ScreenInfo().Add("PlayerWrestlerCount", 2).Add("Current", "CH_chef").Add("AssignedSS", Wrestlers{Get("chef")}));
    Play(R"(expect exists ownCards/Card[1]
            expect exists opponentCards/Card
            expect exists SS_chef/selectedFrame
            expect exists SS_chef/checkMark
            expect exists SS_comet/padlock
            tap SS_comet
            tap SS_diva)");
    ASSERT_TRUE(IsOpen());
    EXPECT_EQ(UIManager::Instance()->TopScreen()->screenTitle, "!!PVP_SELECT_SUPERSTAR");
    EXPECT_THAT(host.heard, ElementsAre());

    Play("tap SS_oma");
    EXPECT_FALSE(IsOpen());
    EXPECT_THAT(host.heard, ElementsAre("changed"));
    EXPECT_EQ(player.StateData.PlayerWrestlers[1], Get("oma"));
    // The mark is kept in the wrestler's own item, which outlives the picker, so it has to be
    // taken back when someone else is chosen.
    EXPECT_FALSE(Get("chef")->IsChecked);
}

// Answering no leaves the picker open for another try, and answering yes leads to the hub.
TEST_F(RosterScreenTest, WhoeverLacksATrainerGetsOneOnTheWayAndThenFits) {
    OpenLineup();
    Open(RosterMenuMode::WrestlerSelect, ScreenInfo().Add("RequiredSS", "Trainer:1"));
    Play("tap SS_oma \n tap Modal/buttonNo \n wait gone Modal \n tap SS_oma \n tap Modal/buttonYes");
    Settle();
    ASSERT_TRUE(UIManager::Instance()->IsOpen(std::string(IRosterHub::screenName)));
    // Sets Diva as the first trainer directly in the inventory instead of playing the hub's own
    // screens. Back in the picker, the same tap on Oma must now be accepted.
    TrainerChanges{inventory, {{Get("oma")->Form->ID, {Get("diva")->Form->ID, "", ""}}}}.Apply();
    Play("key Back \n tap SS_oma");
    EXPECT_FALSE(IsOpen());
}

// Oma moves from slot 0 to the selected slot 3. Slot 0 becomes null instead of being closed up, so
// Diva keeps slot 1.
TEST_F(RosterScreenTest, APickForPvpEmptiesTheWrestlersOldSlotAndLeavesTheOthersWhereTheyStand) {
    TestLineupScreen& host = OpenLineup();
    host.mode = MatchMode::PVP;
    host.selectedSlot = 3;
    host.lineup = {Get("oma"), Get("diva"), nullptr, nullptr, nullptr};
    Open(RosterMenuMode::PVP_OffenseSelect);
    Play("tap SS_oma");
    EXPECT_THAT(host.lineup, ElementsAre(nullptr, Get("diva"), nullptr, Get("oma"), nullptr));
    EXPECT_THAT(host.heard, ElementsAre("changed"));
}

// Chef has no health left and is booked, either of which might count against him in a fight. A
// defence shows no injury and takes him all the same.
TEST_F(RosterScreenTest, AnybodyMayDefend) {
    TestLineupScreen& host = OpenLineup();
    host.lineup.resize(5);
    Get("chef")->SetCurrentHP(0);
    Get("chef")->InFightCard = true;
    Open(RosterMenuMode::PVP_DefenseSelect);
    Play("expect gone SS_chef/injury \n tap SS_chef");
    EXPECT_EQ(host.lineup[1], Get("chef"));
}

// No lineup screen is opened here, so nobody is there to receive the pick, and slot 2 must stay
// empty.
TEST_F(RosterScreenTest, APickerWhoseOpenerHasGoneClosesWithoutAChange) {
    Open(RosterMenuMode::WrestlerSelect, ScreenInfo().Add("SlotIndex", 2));
    Play("tap SS_oma");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(player.StateData.PlayerWrestlers[2], nullptr);
}

// The slot on the blade asks for Color_Red. Oma is refused and the picker stays; Diva is accepted
// and goes to index 1, the slot number given to the blade.
TEST_F(RosterScreenTest, AFightCardsEmptySlotIsFilledThroughThePicker) {
    TestLineupScreen& host = OpenLineup();
    host.lineup.resize(2);
    Make<CharacterBladeScript>("frontEnd_characterBlade_hero", host.GetObject())
        ->Populate(nullptr, false, 1, false, {.EraGroupIDs = {"Color_Red"}});
    Play("tap Card \n tap list/SS_oma");
    ASSERT_TRUE(IsOpen());
    Play("tap list/SS_diva");
    EXPECT_FALSE(IsOpen());
    EXPECT_THAT(host.lineup, ElementsAre(nullptr, Get("diva")));
}

// The picker falls back to Stars and does not offer Number. The first Back closes the options and
// the second the picker; the inventory then still sorts by Number, so the saved setting was not
// overwritten.
TEST_F(RosterScreenTest, APickerDoesNotSortByNumberAndLeavesThatChoiceSaved) {
    account.Settings.rosterSortType = RosterSortType::CollectionID;
    Open(RosterMenuMode::WrestlerSelect);
    Play(
        "expect text Sort Stars \n tap Sort \n wait exists Option \n expect gone text:Number \n key Back \n wait 0.5 "
        "\n key Back");
    ASSERT_FALSE(IsOpen());
    Open(RosterMenuMode::Inventory);
    Play("expect text Sort Number");
}

// Diva is the current choice and would leave the slot, so only Oma counts as a team mate. That
// gives one crest and no second one.
TEST_F(RosterScreenTest, TheLinkTabShowsTheCrestOfATeamMatesEraButNotOfWhoeverLeavesTheSlot) {
    inventory.ProcessUnlockWrestler(MakeRecord("CH_yeti"));
    Open(RosterMenuMode::PVP_OffenseSelect, ScreenInfo()
                                                .Add("PlayerWrestlerCount", 2)
                                                .Add("AssignedSS", Wrestlers{Get("diva"), Get("oma")})
                                                .Add("Current", "CH_diva_2"));
    Play("tap Links \n tap crest \n wait exists TipText \n expect exists SS_oma/checkMark \n expect gone crest[1]");
}

// Diva and Comet change places while Oma stays in the middle. The team was set with three entries
// and comes back with five, the rest being null.
TEST_F(RosterScreenTest, ALookAtATeamMateMakesHimTheLeaderAndLosesNobody) {
    player.StateData.PlayerWrestlers = {Get("comet"), Get("oma"), Get("diva")};
    Open(RosterMenuMode::Inventory);
    Play("tap SS_diva");
    EXPECT_THAT(player.StateData.PlayerWrestlers, ElementsAre(Get("diva"), Get("oma"), Get("comet"), nullptr, nullptr));
}

// The list must shrink from four to the two wrestlers just received, without the screen being
// opened again.
TEST_F(RosterScreenTest, TheListFollowsTheRosterAndCanBeAskedForATile) {
    Open(RosterMenuMode::Inventory);
    RosterContext& roster = Neighbour<RosterContext>();
    EXPECT_EQ(roster.GetWrestlerList().size(), 4u);
    ReceiveRoster({"CH_comet", "CH_owl_5"});
    Play("wait gone SS_oma/border");
    EXPECT_THAT(roster.GetWrestlerList(), ElementsAre(Get("owl"), Get("comet")));
    for (const SSGroupData* group : SSGroupDataManager::Instance().GetDatabase()) {
        const WrestlerPtr owned = inventory.GetWrestlerBySSGroupID(group->ID);
        // An owned wrestler is asked for by his present form. For the others the ID is built from
        // the group, so that SS_oma becomes CH_oma, and they must have a tile too.
        const Ref<SceneObject> cell = roster.GetWrestlerCell(owned ? owned->Form->ID : "CH_" + group->ID.substr(3));
        ASSERT_TRUE(cell) << group->ID;
        EXPECT_EQ(cell->GetName(), group->ID);
    }
}

// Owl is raised to his highest form first, so there is nothing left to collect shards for and the
// banner is gone. The loot passed in must still be named.
TEST_F(RosterScreenTest, APosterOpensOnTheTabAskedForAndNamesTheLootAlsoOfAWrestlerAtHisBest) {
    const auto events = GachaEventDataManager::Instance().GetAvailableCharacterListInLoot(true);
    const WrestlerData* best = WrestlerDataManager::Instance().GetHighestForm("SS_owl");
    inventory.ProcessUnlockWrestler(MakeRecord(best->ID));
    ScreenInfo info;
    info.Add("wrestler", Get("owl")).Add("tab", 2).Add("loot_id", events.at("SS_owl"));
    UIManager::Instance()->QueuePush("frontEnd_poster_detail", info);
    Play("wait exists LinkRow \n expect gone shardBanner \n expect text lootPrompt contains Matinee");
}

// Waits for the back of the sheet, so that the key arrives while the poster is turning.
TEST_F(RosterScreenTest, APosterCanBeClosedWhileItTurnsOverByItself) {
    UIManager::Instance()->QueuePush("frontEnd_poster_detail", ScreenInfo().Add("wrestler", Get("oma")));
    Play("wait exists PosterSheet/back \n key Back \n wait gone PosterSheet");
}

}  // namespace
