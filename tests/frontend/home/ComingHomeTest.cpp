/*
 * Brings the player home after a launch, a battle or some gains, and checks what home then does
 * and in what order. The fixture launches the game, OpenFrontEnd builds the bars and the main
 * menu, and GoToBattleAndBack passes through the battle scene and leaves a return location in
 * Homecoming. HomeFeatures and UnfinishedTutorial record what home requests or starts, so they
 * must exist before OpenFrontEnd. The same holds for what home compares or consumes, such as the
 * last seen currencies, the last level and the tried offers.
 */
#include "battle/board/tables/LevelData.h"
#include "battle/level/controller/TrialCharacter.h"
#include "core/gates/FeatureGateData.h"
#include "frontend/home/LaterScreenList.h"
#include "frontend/home/MainMenuController.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/TopMenuController.h"
#include "modes/events/RBEManager.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/MailRecords.h"
#include "net/protocol/StoreRecords.h"
#include "profile/PlayerInfoScript.h"
#include "services/platform/IAgeGate.h"
#include "support/LaunchTest.h"
#include "support/ScreenTemplate.h"
#include "tutorial/TutorialController.h"
#include "ui/framework/notices/FunctionNoticeNode.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// An empty page that plays the part of whatever the player had open before a battle.
struct PageBeforeBattle : UIScreen {};
SCREEN("test_page_before_battle", PageBeforeBattle);

/// Notes the replies to home's requests.
struct HomeFeatures : Component {
    void OnCreate() override {
        const Ref<YKMultiplayer> dispatcher = YKMultiplayer::Instance();
        dispatcher->OnMessage(ContractInfoMessage::type).Connect(this, [this](const YKMessageResponse&) {
            steps.push_back("contracts");
        });
        dispatcher->OnMessage(OffersMessage::type).Connect(this, [this](const YKMessageResponse&) {
            steps.push_back("bank");
        });
        // Mail is noted by its mailbox, not by its type, because one refresh can bring several
        // mailboxes whose order matters.
        dispatcher->OnMessage(MailMessage::type).Connect(this, [this](const YKMessageResponse& message) {
            steps.push_back(message.Read<MailMessage>().mailbox);
        });
    }

    std::vector<std::string> steps;
};

/// A tutorial of which only the very first block is complete.
struct UnfinishedTutorial : Component, ITutorial {
    bool IsFTUEComplete() const override { return false; }
    bool IsBlockComplete(std::string_view id) const override { return id == "1_Tap_Goals"; }
    // Both ways to start a block end in the same list, so a test sees the order of the blocks
    // whichever way home takes.
    bool StartTutorialBlock(std::string_view id, bool) override { return StartTutorialIfPrevStateComplete(id); }
    bool StartTutorialIfPrevStateComplete(std::string_view id) override {
        started.emplace_back(id);
        return true;
    }

    std::vector<std::string> started;
};

class ComingHomeTest : public LaunchTest {
protected:
    ComingHomeTest() {
        AddScreenTemplate("test_page_before_battle", R"({"frame": "screen", "class": "PageBeforeBattle"})");
        Launch();
        AwaitArrival();
    }

    static void OpenFrontEnd() {
        // The main menu is built by hand here, so a test that returns from a battle has to call
        // this again after GoToBattleAndBack.
        Build(R"({"children": [{"use": "frontend/bars"}, {"class": "MainMenuController"}]})");
    }

    static void GoToBattleAndBack(ReturnLocation location) {
        const Ref<SceneFlowManager> flow = SceneFlowManager::Instance();
        // The frames let the battle scene take over before the way back begins. The location is
        // set before the front end loads, so that it is in place when home starts.
        flow->LoadBattleScene(true, false);
        RunFrames(3);
        Homecoming::Set({location});
        flow->LoadFrontEndScene();
        AwaitFrontEnd();
    }
};

TEST_F(ComingHomeTest, EveryReturnRefreshesInOrderAndOnlyOneTrialOfferComesPerVisit) {
    const auto features = SceneObject::Create("Features")->AddComponent<HomeFeatures>();
    // The first visit uses up Yeti. The second return belongs to the same visit, so no further
    // offer comes and Gala is still in the list at the end.
    TrialCharacter::GetTriedOffers() = {"Yeti", "Gala"};
    OpenFrontEnd();
    Play("wait reachable frontEnd_store_detail/Buy");
    // The exchange empties the list while comparing it. It is cleared once more after the offer is
    // closed, so that the second check sees only the return from the page.
    EXPECT_THAT(std::exchange(features->steps, {}), ElementsAre("contracts", "bank", "Inbox", "PVP", "FACTIONFEUD"));
    Play("key Back \n wait at-home");
    features->steps.clear();

    UIManager::Instance()->QueuePush("test_page_before_battle");
    Play("wait 1 \n key Back \n wait at-home");
    EXPECT_THAT(features->steps, ElementsAre("contracts", "bank")) << "There is no new mail.";
    EXPECT_THAT(TrialCharacter::GetTriedOffers(), ElementsAre("Gala"));
}

TEST_F(ComingHomeTest, GainsFlyFirstThenComesTheRankAndThenWhatWaitedForHome) {
    // Takes the present balance as already seen. The 300 coins given afterwards are then the
    // difference that home shows as +300.
    GRResourceData::Current().UpdateLastCurrencies(true);
    Play("server give SoftCurrency 300 \n server give Level 4 \n wait rank 4");
    bool hasRun = false;
    // This notice is tied to entering the main menu, so its flag shows when home counts as
    // entered: not while the gains fly or the rank screen is open, but by the time the trial offer
    // is closed.
    std::make_shared<FunctionNoticeNode>([&] { hasRun = true; }, false)
        ->PopulateAndContinue({.ID = "waiting", .triggerContext = GameNoticeTriggerContext::MainMenuEnter});
    TrialCharacter::GetTriedOffers() = {"Yeti"};
    OpenFrontEnd();

    // Once the rank screen exists the coins must have finished flying, and the waiting notice must
    // not have run yet.
    Play("wait exists text:+300 \n wait exists all_player_levelup");
    EXPECT_FALSE(TopMenuController::IsCurrencyUpdating());
    EXPECT_FALSE(hasRun);
    Play("wait exists all_player_levelup/text:Coins \n tap all_player_levelup/OK");
    Play("wait reachable frontEnd_store_detail/Buy \n key Back \n wait at-home");
    EXPECT_TRUE(hasRun);
}

TEST_F(ComingHomeTest, GainsWaitUntilNothingLiesOverThem) {
    GRResourceData::Current().UpdateLastCurrencies(true);
    Play("server give SoftCurrency 300 \n server give Level 4 \n wait rank 4");
    OpenFrontEnd();
    Play("wait exists frontEnd_main_menu_root");
    // The credits open as soon as home exists, before the gains can fly. Two seconds without +300
    // show that they are held back, and closing the credits lets them go.
    UIScreenNoticeNode::CreateUIScreenNotice("frontEnd_credits");
    Play("wait reachable frontEnd_credits/buttonClose \n wait 2 \n expect gone text:+300");
    Play("key Back \n wait exists text:+300");
}

TEST_F(ComingHomeTest, TheScreensFromBeforeABattleComeBackAndHomesNoticesFollowWhenTheyClose) {
    OpenFrontEnd();
    Play("wait at-home");
    UIManager::Instance()->QueuePush("test_page_before_battle");
    // The push is only queued, so the page needs this time to open before the battle; otherwise
    // there would be nothing to bring back.
    RunSeconds(1);
    GoToBattleAndBack(ReturnLocation::PVEPrep);
    const auto features = SceneObject::Create("Features")->AddComponent<HomeFeatures>();
    OpenFrontEnd();

    Play("wait exists test_page_before_battle \n wait 1");
    // While the restored page lies over home the homecoming is still open and no request has been
    // answered. Closing the page is what ends it.
    EXPECT_FALSE(Homecoming::IsOver());
    EXPECT_THAT(features->steps, IsEmpty());
    Play("key Back \n wait at-home");
    EXPECT_TRUE(Homecoming::IsOver());
}

TEST_F(ComingHomeTest, RanksShowAllTheirRewardsAndTheNewestMenu) {
    Neighbour<IAgeGate>().MarkPlayerByAge(30);
    Play("server give Level 4 \n wait rank 4");
    // Marks rank 4 as already shown. The rise to 7 then comes as one screen that covers ranks 5 to
    // 7 and names only the newest menu, the factions, and not the missions.
    GRPlayerData::Current().CacheLastLevel();
    Play("server give Level 7 \n wait rank 7");
    OpenFrontEnd();
    Play(R"(wait text all_player_levelup/rankText 7
            expect exists all_player_levelup/text:x1,000
            expect exists all_player_levelup/text:x10
            expect exists "text:Nobody lifts a piano alone. You can join a faction now."
            expect gone "text:The promoter has jobs for you. Missions are open.")");
}

TEST_F(ComingHomeTest, ARunOfBattlesEndsOnTheScreenFromWhichTheFirstWasStarted) {
    OpenFrontEnd();
    Play("wait at-home");
    UIManager::Instance()->QueuePush("test_page_before_battle");
    RunSeconds(1);
    BottomMenuController::ProcessPreBattleOpen(false, false);
    Play("wait reachable Play");
    SceneFlowManager::Instance()->LoadBattleScene(true, false);
    RunFrames(3);
    // This screen is opened during the first battle. It must not replace the remembered page when
    // the second battle starts.
    UIManager::Instance()->QueuePush("frontEnd_credits");
    RunSeconds(1);
    GoToBattleAndBack(ReturnLocation::PVEPrep);
    OpenFrontEnd();

    Play("wait exists test_page_before_battle \n wait 2");
    // The two screens are the main menu and the page. Neither the screen with Play nor the credits
    // from the battle have come back.
    EXPECT_EQ(UIManager::Instance()->GetScreenCount(), 2);
    Play("key Back \n wait at-home");
}

TEST_F(ComingHomeTest, AnUnfinishedTutorialGoesOnAndSparesTheRequestsForContractsAndMail) {
    GoToBattleAndBack(ReturnLocation::Map_FTUE_Backstage4);
    // The game's own tutorial has to go first, so that home finds the unfinished one in its place.
    Destroy(*TutorialController::Instance());
    const auto tutorial = SceneObject::Create("Tutorial")->AddComponent<UnfinishedTutorial>();
    const auto features = SceneObject::Create("Features")->AddComponent<HomeFeatures>();
    OpenFrontEnd();
    // Waiting for the answers makes the missing steps meaningful: contracts and mail were not
    // merely late, they were not asked for.
    Play("wait at-home \n wait answered");
    EXPECT_THAT(tutorial->started, ElementsAre("Meta2_v2", "Backstage4_StartWait"));
    EXPECT_THAT(features->steps, ElementsAre("bank"));
}

TEST_F(ComingHomeTest, AJumpToTheMapWithoutAQuestEndsAtHome) {
    GoToBattleAndBack(ReturnLocation::Map_FTUE_Backstage2);
    OpenFrontEnd();
    // No quest has been set for the map to open. That Fight is reachable shows that home is not
    // covered or locked after the jump is dropped.
    Play("wait at-home \n wait reachable Fight");
}

TEST_F(ComingHomeTest, TheEventsAreAskedForAnewWithTheDayAlsoWhenNoneHasEnded) {
    OpenFrontEnd();
    Play("wait at-home \n wait answered");
    const Ref<RBEManager> events = RBEManager::Instance();
    JsonObject row = RBEEventDataManager::Instance().GetDatabase().front()->columns;
    // The only event left in the list ends in 2100, so the change of day cannot be noticed through
    // an event that has ended.
    row["EndTime"] = "2100-01-01T00:00:00Z";
    events->ParseRBEEvents({{row}});
    Play("server clock 1 days");
    events->GetRBEEventProgress()->ExecuteQuietly();
    Play("wait answered \n wait 5 \n wait answered");
    EXPECT_FALSE(events->GetEvents(RBEEventType::Mission).empty());
}

class InvitationTest : LaterScreenList, public ComingHomeTest {};

TEST_F(InvitationTest, WhoHasWonAllLevelsIsInvitedToTheTournamentOnce) {
    FeatureGateDataManager::Instance().Unload();
    FeatureGateDataManager::Instance().LoadText(R"([{"id": "tournament_of_champions", "a": true}])");
    GRPlayerData::Current().currentLevel = LevelDataManager::Instance().GetLevelCount();
    // Counts the last level as already shown, so that no rank screen comes before the invitation.
    GRPlayerData::Current().CacheLastLevel();
    OpenFrontEnd();
    ASSERT_TRUE(RunUntil([] { return UIManager::Instance()->IsOpen("frontEnd_rbe_tocInvite"); }));
    Play("wait 1 \n key Back \n wait at-home \n wait 1");
    // Only the main menu is left a second after the invitation was closed, so it has not come
    // again.
    EXPECT_EQ(UIManager::Instance()->GetScreenCount(), 1);
}

}  // namespace
