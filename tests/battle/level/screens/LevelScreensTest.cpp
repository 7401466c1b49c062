/*
 * Drives the screens before and after a level the way a player does, with short scripts of taps,
 * waits and expectations, and then compares the account, the inventory and the listed prizes. The
 * fixture supplies a small roster and makes the row at index 20 the current level, which tests
 * alter in place before they open a screen. Results and rewards are handed over through static
 * calls and shared state, so most tests set them before the screen opens, and some send them late
 * on purpose. Tests that loop wait until a screen is gone before they open it again.
 */
#include <gmock/gmock.h>

#include "battle/board/rules/level/LevelBoardDef.h"
#include "battle/board/tables/LevelData.h"
#include "battle/fight/screens/PostMatchUtils.h"
#include "battle/level/LevelBoards.h"
#include "battle/level/PracticeBoard.h"
#include "battle/level/controller/TempPlayer.h"
#include "battle/level/hud/goals/BattleGoalIcon.h"
#include "battle/level/screens/PiggyBankNotice.h"
#include "battle/level/screens/PostMatchSimpleVictoryController.h"
#include "battle/level/tiles/GoalRow.h"
#include "devtools/screens/TempPowerupPopup.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "loot/RewardManager.h"
#include "loot/rules/RewardRecords.h"
#include "loot/tables/GrabBagData.h"
#include "loot/tiles/RewardList.h"
#include "modes/events/IWinStreak.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/save/Saved.h"
#include "social/feud/FeudMatch.h"
#include "store/SampleStore.h"
#include "store/rules/StoreSaveData.h"
#include "superstars/tables/SSGroupData.h"
#include "support/ItemTables.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Stands in for the features that the screens ask.
class Surroundings : public Component, public IWinStreak {
public:
    // Empty means that no streak is running, so giving up costs nothing. A test fills it to put
    // something at stake.
    std::optional<WinStreak> streak;

    std::optional<WinStreak> GetRunningWinStreak() const override { return streak; }
};
COMPONENT(Surroundings);

class LevelScreensTest : public ProfileTest {
protected:
    // Of the two suggested places, CH_comet is met by CH_comet_3 from the roster, while nobody
    // there meets SS_diva. Tests that need her owned receive another roster.
    LevelScreensTest() {
        for (const char* service : {"audio/Sound", "ui/services"}) Instantiate(service);
        ReceiveRoster({"CH_comet_3", "CH_chef", "CH_oma"});
        account.currentLevel = 20;
        player.StateData.SetCurrentLevelData(account.currentLevel);
        level.CharacterSlots = {{{"CH_comet"}, {"SS_diva"}}};
    }

    // An ASSERT leaves only this helper, not the test that called it, so after a screen fails to
    // open the test still runs on.
    static void Open(std::string_view name, ScreenInfo info = {}) {
        UIManager::Instance()->QueuePush(name, info);
        ASSERT_TRUE(RunUntil([&] { return UIManager::Instance()->IsOpen(name); }));
        RunSeconds(0.4);
    }

    static void OpenVictory() {
        Open(PostMatchSimpleVictoryController::name, ScreenInfo().Add("Score", 900).Add("Level", 20).Add("Stars", 2));
    }

    // The ID is borrowed from the first bag of the table, because only the contents matter to the
    // tests. The table must not be empty.
    static GrabBagReassembled MakeChest(std::string itemId, int amount) {
        const std::string bagId = GrabBagDataManager::Instance().GetDatabase().front()->ID;
        return {.bagID = bagId,
                .grabBagOpenDataList = {{.bagID = bagId, .itemID = std::move(itemId), .amount = amount}}};
    }

    // Gives each prize as ID and amount, such as "SoftCurrency:100", in the order of the list. A
    // RewardList must exist in the scene.
    static std::vector<std::string> GetListedPrizes() {
        std::vector<std::string> prizes;
        for (const Ref<RewardListItem> item : FindFirst<RewardList>()->items)
            prizes.push_back(fmt::format("{}:{}", item->GetReward().GetItemID(), item->GetReward().Amount));
        return prizes;
    }

    Surroundings& surroundings = *Build(R"({"class": "Surroundings"})")->GetComponent<Surroundings>();
    // This is the table's own row and not a copy, so whatever a test changes here is seen by
    // everything that reads the row from the table.
    LevelData& level = const_cast<LevelData&>(*LevelDataManager::Instance().GetDatabase().at(20));
};

TEST_F(LevelScreensTest, ASuggestedSuperstarIsOwnedAtAnyRarityAndOneWhoIsNotCannotPlay) {
    inventory.SetCurrentWrestler("CH_comet_3");
    Open("battle_prebattle_popup");
    // The first place is chosen on opening, though the level asks for CH_comet and the player owns
    // CH_comet_3. Tapping the second place shows someone he lacks: that blocks Play, but the
    // account keeps its earlier choice.
    Play(R"(expect exists Slot[0]/selection
            expect value Play interactable true
            tap Slot[1]
            expect value Play interactable false
            expect exists unlockTips
            expect gone Boosters)");
    EXPECT_EQ(account.SelectedWrestlerID, "CH_comet_3");
}

TEST_F(LevelScreensTest, WhoeverPlayedLastStandsBackWhereNoPieceChargesHisPower) {
    ReceiveRoster({"CH_comet_3", "CH_chef", "CH_diva"});
    // The choice is checked before any tap, so it is made while the popup opens. CH_diva is owned
    // and even suggested here, yet she gives way to CH_comet_3, whereas CH_chef, who is not
    // suggested, stays.
    for (const auto& [last, next] : {std::pair("CH_chef", "CH_chef"), {"CH_diva", "CH_comet_3"}}) {
        inventory.SetCurrentWrestler(last);
        Open("battle_prebattle_popup");
        EXPECT_EQ(account.SelectedWrestlerID, next);
        Play("key Back \n wait gone battle_prebattle_popup");
    }
}

TEST_F(LevelScreensTest, TheDrawerOffersWhoIsNotSuggestedAndRefusesWhoIsBlocked) {
    level.BlockedCharactersList = {SSGroupDataManager::Instance().GetData("SS_oma")};
    inventory.SetCurrentWrestler("CH_oma");
    Open("battle_prebattle_popup");
    EXPECT_EQ(account.SelectedWrestlerID, "CH_comet_3");
    // Slot[2] comes after the two suggested places and opens the drawer, which leaves out SS_comet
    // because he is suggested already. The tap on the blocked SS_oma must neither choose her nor
    // close the drawer, or the next tap would find no SS_chef.
    Play(R"(tap Slot[2]
            wait exists Drawer/SS_chef
            expect gone Drawer/SS_comet
            tap Drawer/SS_oma
            tap Drawer/SS_chef
            expect exists Slot[2]/selection)");
    EXPECT_EQ(player.StateData.PlayerWrestlers[0], inventory.GetWrestler("CH_chef"));
    Play("tap Change \n tap removeButton \n expect value Play interactable false");
}

TEST_F(LevelScreensTest, OnlyBoostersThatThePlayerHoldsStayChosen) {
    Give("Consumable_PreMatch_Moves3", 1);
    // Chosen earlier but no longer in stock, so opening the popup has to drop it.
    inventory.SelectedPreMatchConsumabelIDs = {"Consumable_PreMatch_StarBoost"};
    Open("battle_prebattle_popup");
    EXPECT_THAT(inventory.SelectedPreMatchConsumabelIDs, IsEmpty());
    // The tap on the booster out of stock leads to an offer to buy it. Backing out of that must
    // neither choose it nor disturb the one chosen before.
    Play(
        "tap Consumable_PreMatch_Moves3 \n tap Consumable_PreMatch_StarBoost \n wait reachable Buy \n key Back \n wait "
        "1");
    EXPECT_THAT(inventory.SelectedPreMatchConsumabelIDs, ElementsAre("Consumable_PreMatch_Moves3"));
}

TEST_F(LevelScreensTest, TheShardNetStaysBehindWhereNoShardsDropThatThePlayerNeeds) {
    const std::string net = "Consumable_PreMatch_ShardCapture";
    Give(net, 1);
    // The net is dropped on opening where only Drops_chef fall, and kept for Drops_yeti.
    for (const auto& [drops, isTaken] : {std::pair("Drops_chef", false), {"Drops_yeti", true}}) {
        level.LevelSpawnItems = {SpawnItemsDataManager::Instance().GetData(drops)};
        inventory.SelectedPreMatchConsumabelIDs = {net};
        Open("battle_prebattle_popup");
        EXPECT_EQ(inventory.SelectedPreMatchConsumabelIDs.empty(), !isTaken) << drops;
        // Both rounds end with nothing chosen, but for opposite reasons: the first tap is refused,
        // while the second takes back a net that was still chosen.
        Play("tap " + net);
        EXPECT_THAT(inventory.SelectedPreMatchConsumabelIDs, IsEmpty()) << drops;
        Play("key Back \n wait gone battle_prebattle_popup");
    }
}

TEST_F(LevelScreensTest, AnyNumberOfGoalsFitsTheirRow) {
    const Ref<GoalRow> row = Build(R"({"use": "battle/goal-row", "box": [360, 80]})")->GetComponent<GoalRow>();
    // The object stays open here: each goal adds its fields with a leading comma, and the closing
    // brace comes only when the board is handed over.
    std::string board =
        R"({"gridWidth": 3, "gridHeight": 3, "hiddenRowCount": 0, "topRow": 0, "maxMoves": 9, "useGoals": true, "goalCount": 32)";
    for (int goal = 0; goal < 32; ++goal)
        board += fmt::format(R"(, "goal{0}_goalType": "ClearPieces", "goal{0}_gemType": "Red", "goal{0}_gemCount": 9)",
                             goal);
    // The board stands in for the level's own only until End, so the row has to read its goals in
    // between.
    PracticeBoard::Try({.level = &level, .board = board + "}"});
    row->ShowTargets(&level);
    PracticeBoard::End();
    RunFrames(3);

    const auto cards = row->GetObject().GetComponentsInChildren<BattleGoalIcon>();
    EXPECT_EQ(cards.size(), 32u);
    const Rect room = row->GetRect().GetWorldRect();
    for (const auto card : cards) {
        const Rect box = card->GetRect().GetWorldRect();
        // Both corners are moved inwards by one unit, so that a card which merely touches the edge
        // of the row, or passes it by a rounding error, still counts as inside.
        EXPECT_TRUE(room.Contains(box.min + Vec2(1)) && room.Contains(box.GetMax() - Vec2(1)));
        // Side by side in a width of 360, 32 cards would get 11.25 each, so shrinking them all
        // into one line is not enough.
        EXPECT_GT(box.size.x, 20);
    }
}

TEST_F(LevelScreensTest, APlayerWhoDeclinesTheMissingHeartStays) {
    Open("battle_prebattle_popup");
    // This player has no heart to spend, so Play brings up an offer instead of the level. Play
    // being reachable again proves that closing the offer leaves the popup open and usable.
    Play("tap Play \n wait reachable Buy \n key Back \n wait reachable Play");
}

TEST_F(LevelScreensTest, GivingUpAsksAgainOnlyWhenSomethingIsAtStake) {
    Open("OutOfMoves");
    Play("tap GiveUp \n wait gone OutOfMoves");
    surroundings.streak = {.totalWins = 3, .tierIcon = "currency/cup"};
    Open("OutOfMoves");
    // The pause shows that OutOfMoves does not close behind the question. It goes only after Back
    // has been pressed there.
    Play("tap GiveUp \n wait exists Stakes \n wait 1 \n expect exists OutOfMoves \n key Back \n wait gone OutOfMoves");
}

TEST_F(LevelScreensTest, ALevelWithoutABoardIsPlayedOnThatOfItsNeighbour) {
    const LevelDataManager& levels = LevelDataManager::Instance();
    // A copy, so the table keeps its good row. The neighbour is found through LevelIndex: row 3
    // falls back on row 2, and an index of 0, which has nothing before it, on row 1.
    LevelData lost = *levels.GetData(3);
    lost.LevelFile = "levels/lost.json";
    EXPECT_EQ(LevelBoards::Load(lost)->keys, LevelBoards::Load(*levels.GetData(2))->keys);
    lost.LevelIndex = 0;
    EXPECT_EQ(LevelBoards::Load(lost)->keys, LevelBoards::Load(*levels.GetData(1))->keys);
}

TEST_F(LevelScreensTest, NoTapLeadsPastTheVictoryBeforeItsPrizesAndAPendingReportLetsThePlayerGo) {
    OpenVictory();
    // No rewards have been set yet, so even after the show is skipped and three seconds have
    // passed there is no way on. Stars are named from zero: two of them are Star0 and Star1.
    Play("tap SkipShow \n wait 3 \n expect gone Next \n expect exists Star1 \n expect gone Star2");
    PostMatchSimpleVictoryController::ShowPending();
    Play("wait reachable Next \n expect exists rewardsText");

    // The answer may still arrive after the pending text was shown. It then takes the place of
    // that text, and the way on must stay open.
    PostMatchSimpleVictoryController::SetRewardInfo({.coins = {RewardEntry("SoftCurrency", 100)}});
    Play("wait gone rewardsText \n wait reachable Next");
    EXPECT_THAT(GetListedPrizes(), ElementsAre("SoftCurrency:100")) << "The answer has come after all.";
}

TEST_F(LevelScreensTest, AVictoryWhosePrizesCannotBeShownLetsThePlayerGo) {
    // Everything that either screen may show is filled in beforehand, as the loop opens both in
    // turn.
    PostMatchUtils::Result() = {.resultReceived = true, .resultWin = true, .starCount = 2};
    PostMatchSimpleVictoryController::SetRewardInfo({.coins = {RewardEntry("SoftCurrency", 100)}});
    RewardManager::Current() = {.ItemLooted = {RewardEntry("SoftCurrency", 5)}, .BaseRewardsCount = 1};
    for (const auto& [screen, button] : {std::pair(PostMatchSimpleVictoryController::name, "Next"),
                                         {std::string_view("battle_postmatch_victory"), "Continue"}}) {
        // Made anew in each round, so that each screen has to report exactly one error of its own.
        const LogCapture log;
        Open(screen, ScreenInfo().Add("Score", 900).Add("Level", 20).Add("Stars", 2));
        // Takes away the object that lists the prizes, after the screen has opened and before its
        // show is skipped. The button must become reachable all the same.
        Destroy(FindFirst<RewardList>()->GetObject());
        Play(
            fmt::format("tap SkipShow \n wait reachable {} \n expect gone Unlock \n expect gone StarLoot/box", button));
        EXPECT_THAT(log.errors, testing::SizeIs(1)) << screen;
        UIManager::Instance()->QueuePopToClearStack();
        Play(fmt::format("wait gone {}", screen));
    }
}

TEST_F(LevelScreensTest, ChestsOpenTogetherOnTheFirstTapAndThenTheScreenLeadsOn) {
    const LevelRewards rewards{.coins = {RewardEntry("SoftCurrency", 100), RewardEntry("SoftCurrency", 20)},
                               .chests = {MakeChest("HealthPack", 2),
                                          MakeChest("HealthPack", 1),
                                          MakeChest("SoftCurrency", 5),
                                          {.bagID = "GearBag"}}};
    PostMatchSimpleVictoryController::SetRewardInfo(rewards);
    OpenVictory();
    // A bag that is sold for coins adds none to those that were won.
    Play(R"(tap SkipShow
            wait reachable Next
            expect exists text:x120
            tap Next
            wait text rewardAmount x3
            wait text rewardAmount x5
            tap Claim
            wait gone battle_postmatch_simple_victory)");
}

TEST_F(LevelScreensTest, AFullPiggyBankSpeaksUpTheFirstTimeAndThenEveryFifth) {
    SampleStore::Ensure();
    // The count is stored before the victory opens: 0 and 5 are multiples of five and make it
    // speak, 3 does not.
    for (const auto& [timesFull, speaks] : {std::pair{0, true}, {3, false}, {5, true}}) {
        Saved<PiggyBankSaveData>().TimesHasBeenFull = timesFull;
        // An empty set of rewards still counts as an answer, without which Next would not appear.
        PostMatchSimpleVictoryController::SetRewardInfo({});
        OpenVictory();
        Play("tap SkipShow \n wait exists Bank");
        const Label& prompt = *FindFirst<PiggyBankNotice>()->GetObject().FindByName("prompt")->GetComponent<Label>();
        // The notice is there in each round. Only its text is left empty when it has nothing to
        // say.
        EXPECT_EQ(!prompt.GetText().empty(), speaks) << timesFull;
        Play("tap Next \n wait gone battle_postmatch_simple_victory");
    }
}

TEST_F(LevelScreensTest, OnlyAWonQuestCountsForTheCampaignAndItsRewardsAreTheServers) {
    const QuestData* quest = Campaign::FindQuest("Q_Book_1_A_002");
    Campaign::StageQuest(*quest);
    const std::shared_ptr<MatchKind> campaign = player.StateData.Kind;
    EXPECT_EQ(campaign->GetTitles(), (MatchKind::Titles{"1-2  -  Keep Off the Grass", "Small Beginnings"}));

    // Holds the list of rewards, then the faction experience of 5, then the number of base
    // rewards. The list mixes good records with ones that cannot be read, which must not spoil the
    // good ones.
    const JsonArray results{JsonArray{RewardRecords::Write(RewardEntry("HealthPack", 2)), "OfANewerVersion",
                                      RewardRecords::Write(RewardEntry("SoftCurrency", 9)),
                                      JsonObject{{"item_id", "HealthPack"}, {"amount", "many"}}, 12, ""},
                            5, 1};
    const std::shared_ptr<MatchKind> feud = std::make_shared<FeudMatch>(FeudMatch::Rival{});
    for (const bool win : {false, true}) {
        // The feud reports three stars just before the campaign reports two. Exactly 2 after the
        // win, and not after the loss, shows that the quest heeds only its own match.
        feud->Record({.winorlose = win, .starCount = 3}, {}, {});
        campaign->Record({.winorlose = win, .starCount = 2}, {results.data(), results.size()}, {});
        EXPECT_EQ(Campaign::Progress().GetQuestStarCount(0, quest) == 2, win);
    }
    EXPECT_EQ(RewardManager::Current().XP, 12);
    EXPECT_EQ(Campaign::Progress().EarnedFactionXP, 5);
    EXPECT_THAT(DescribeRewards(RewardManager::Current().GetBaseRewardsOnly()), ElementsAre("HealthPack:2"));
    // With one base reward, the boxes begin at the second record. That one is unreadable but keeps
    // its place, so the coins remain at index 1.
    EXPECT_EQ(RewardManager::Current().GetLootBoxRewardsOnly().at(1).GetItemID(), "SoftCurrency") << "the second box";
}

TEST_F(LevelScreensTest, LossesInARowAreCountedForOneQuest) {
    GameStateData& battle = player.StateData;
    // Naming Q_1 again keeps its count, which goes from 1 to 2. Changing to Q_2 starts afresh at
    // 1, a win sets 0, and the next loss gives 1.
    for (const auto& [questId, win, count] :
         {std::tuple{"Q_1", false, 1}, {"Q_1", false, 2}, {"Q_2", false, 1}, {"Q_2", true, 0}, {"Q_2", false, 1}}) {
        battle.SetActiveQuest(BattleQuest{.ID = questId});
        PostMatchUtils::HandleAnalytics(win);
        EXPECT_EQ(battle.FailedQuestCount, count) << questId;
    }
}

TEST_F(LevelScreensTest, ThePrototypePopupAnswersOnceWithThePowerupsThatAreInStock) {
    const std::vector<std::string> ids = TempPlayer::Instance().GetPreGamePowerupIDs();
    TempPlayer::Instance().SetPowerupCount(ids.at(0), 0);
    TempPlayer::Instance().SetPowerupCount(ids.at(1), 2);
    TempPowerupPopup& popup = *TempPowerupPopup::Instance();
    std::vector<int> answers;
    popup.Setup(true);
    popup.ShowPopup("Select powerups:", {"OK", "Cancel"}, {&popup, [&](int answer) { answers.push_back(answer); }});
    // Both powerups are tapped, but the one with a stock of 0 cannot be selected. Cancel is the
    // second button and so answers 1, and the selection can still be read after the popup has
    // closed.
    Play("tap powerupButtons[0] \n tap powerupButtons[1] \n tap text:Cancel \n expect gone text:Cancel");
    EXPECT_THAT(answers, ElementsAre(1));
    EXPECT_THAT(popup.GetSelectedPowerupIDs(), ElementsAre(ids[1]));
}

}  // namespace
