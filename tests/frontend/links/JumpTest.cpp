/*
 * Sends links and jump requests to DeepLinkManager and checks where the player ends up, also when
 * a battle, a popup, a newer link or the player gets in the way. A link is first cached and then
 * turned into a jump, which locks input and moves through the screens until it reaches its place.
 * Requests made in code name their place with a JumpTo call and begin with StartDeepLinkJump.
 * ExpectArrivalAt closes most tests, because a jump must leave no cached link, lock or wait
 * indicator behind.
 */
#include "frontend/links/DeepLinkManager.h"

#include "app/scenes/GotoFrontEnd.h"
#include "engine/files/Assets.h"
#include "frontend/navigation/BottomMenuController.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "net/api/YKWaitIndicator.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// Begins at home, in the real scenes.
class JumpTest : public LaunchTest {
protected:
    /// They take the place of the launch test's empty ones.
    Hold realScenes = Assets::AddRoot(Assets::GetProjectFolder() / "assets");

    // Members are set up before this body runs, so the real scenes are already found when the
    // launch begins.
    JumpTest() {
        Launch();
        AwaitArrival();
        Play("wait at-home");
    }

    static void Request(std::string_view link) {
        DeepLinkManager::HandleOnDeepLinkRequested(fmt::format("grindle://dat.action.{}", link), true);
    }

    /// Expects that the jump comes to its end and that nothing is held any more.
    static void ExpectArrivalAt(std::string_view screen) {
        // An inactive jump alone proves nothing, since a link can still be cached and waiting for
        // its start. The transition and the lock are checked too, because the right screen may be
        // on top before it can be used.
        const auto hasArrived = [] {
            return DeepLinkManager::CachedTargetURI().empty() && !DeepLinkManager::JumpActive() &&
                   UIManager::Instance()->IsScreenTransitionIdle() && !InputLock::IsLocked();
        };
        EXPECT_TRUE(RunUntil(hasArrived, 14));
        EXPECT_FALSE(YKWaitIndicator::Instance()->IsShown());
        EXPECT_EQ(UIManager::Instance()->TopScreen()->GetTemplateShortName(), screen);
    }
};

TEST_F(JumpTest, ALinkLeadsToItsPlaceFromAnywhere) {
    // The cases share one session, so each link starts from where the last one ended. Names that
    // do not exist fall back to the place above them: an unknown character to the roster, an
    // unknown box to the gacha page, an unknown offer to the store. The second store link follows
    // such a fallback and so asks for the screen that is already open.
    const std::pair<const char*, const char*> cases[] = {
        {"store", "frontEnd_store"},
        {"fight", "frontEnd_battle"},
        {"road", "frontEnd_battle_pve"},
        {"quests/quest=Q_Book_1_A_001", "frontEnd_cylinder"},
        {"quests/League_Book_2_C", "frontEnd_battle_pve"},
        {"mission", "frontEnd_battle_pve"},
        {"book/League_Book_1_B", "frontEnd_battle_pve"},
        {"roster", "frontEnd_roster_default"},
        {"roster/CH_comet", "frontEnd_roster_ss"},
        {"roster/CH_comet_2", "frontEnd_roster_ss"},
        {"roster/CH_nobody", "frontEnd_roster_default"},
        {"settings", "general_settings_popup"},
        {"inventory", "frontEnd_inventory_grid"},
        {"gachamain", "frontEnd_gacha_main"},
        {"premgacha", "frontEnd_gacha_details"},
        {"gacha/No such box", "frontEnd_gacha_main"},
        {"offer/Rookie", "frontEnd_store_detail"},
        {"purchase/diamonds_80", "frontEnd_store_detail"},
        {"offer/NoSuchOffer", "frontEnd_store"},
        {"store", "frontEnd_store"},
        {"advert", "frontEnd_adsConsent"},
    };
    for (const auto& [link, screen] : cases) {
        SCOPED_TRACE(link);
        Request(link);
        ExpectArrivalAt(screen);
    }
}

TEST_F(JumpTest, AClosedPlaceSaysSoAndNonsenseIsIgnored) {
    // The exclamation mark closes the gate. The jump has to be over within two frames, while the
    // message may take longer to appear.
    GameSegmentationManager::Instance().SetFeatureGates({"!gate_faction"}, true);
    Request("alliance");
    RunFrames(2);
    EXPECT_FALSE(DeepLinkManager::JumpActive());
    Play("wait exists \"text:Coming soon\"");
    ExpectArrivalAt(UIManager::mainMenuRootName);
    // These name an unknown place, lack a needed part or, like the empty one, consist of the
    // prefix alone. The player stays at home.
    for (const char* link : {"survivorStoryLeague", "purchase", "quests/league=Nowhere", "appstore", ""}) {
        SCOPED_TRACE(link);
        Request(link);
        ExpectArrivalAt(UIManager::mainMenuRootName);
    }
    const LogCapture log;
    // A text that is no link must not even be cached, or it would be tried again later.
    DeepLinkManager::HandleOnDeepLinkRequested("no link", true);
    EXPECT_EQ(DeepLinkManager::CachedTargetURI(), "");
}

TEST_F(JumpTest, OfTwoLinksTheNewerCounts) {
    // No frame runs between the two requests, so the second replaces the first before a jump has
    // begun. The count of two, home and the roster, shows that the store was not opened
    // underneath.
    Request("store");
    Request("roster");
    ExpectArrivalAt("frontEnd_roster_default");
    EXPECT_EQ(UIManager::Instance()->GetScreenCount(), 2);
}

TEST_F(JumpTest, ALinkWaitsForTheEndOfABattle) {
    SceneFlowManager::Instance()->LoadBattleScene(true, false);
    RunFrames(3);
    // This also covers the other scheme and the capital letter in Action, both of which have to be
    // accepted.
    DeepLinkManager::HandleOnDeepLinkRequested("tidewell://dat.Action.fight", false);
    RunSeconds(1);
    // After a second in the battle the link is still kept. It is used only when the front end is
    // back.
    EXPECT_NE(DeepLinkManager::CachedTargetURI(), "");
    SceneFlowManager::Instance()->LoadFrontEndScene();
    AwaitFrontEnd();
    Play("wait exists frontEnd_battle");
    ExpectArrivalAt("frontEnd_battle");
}

TEST_F(JumpTest, TheWayBackFromAFightLeadsToItsLeague) {
    Campaign::Progress().LastActiveQuest = "Q_Book_1_A_001";
    GotoFrontEnd::To(ReturnLocation::FightMenu);
    // GotoFrontEnd is an object in the scene that vanishes when its work is done, so its absence
    // marks the end of the way back. The last active quest decides which league opens.
    ASSERT_TRUE(RunUntil([] { return !FindFirst<GotoFrontEnd>(); }, 20));
    ExpectArrivalAt("frontEnd_cylinder");
}

TEST_F(JumpTest, AScreenCanNameAPlaceAndGoThere) {
    const LeagueData& league = *LeagueDataManager::Instance().GetData("League_Book_1_A");
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] { DeepLinkManager::JumpToRosterCharacter("CH_comet"); }, "frontEnd_roster_ss"},
        {[] { DeepLinkManager::JumpToStoreProduct("diamonds_80"); }, "frontEnd_store_detail"},
        {[] { DeepLinkManager::JumpToBoostsStore(); }, "frontEnd_store"},
        {[] { DeepLinkManager::JumpToSpecialOfferProduct("Rookie"); }, "frontEnd_store_detail"},
        {[] { DeepLinkManager::JumpToMonsterStore(); }, "frontEnd_store"},
        {[&] { DeepLinkManager::JumpToPvELeague(league.ID, {}, 0, false); }, "frontEnd_cylinder"},
        {[&] { DeepLinkManager::BackToAboveMenuFromMap(MenuType::PVECircuitSelect, league); }, "frontEnd_battle_pve"},
        {[&] { DeepLinkManager::BackToAboveMenuFromMap(MenuType::FightModal, league); }, "frontEnd_battle"},
    };
    // The first call only names the place, and StartDeepLinkJump sets the jump going. The cases
    // follow one another without a return to home, so each also has to leave the screen of the one
    // before.
    for (const auto& [ask, screen] : cases) {
        SCOPED_TRACE(screen);
        ask();
        DeepLinkManager::StartDeepLinkJump(true);
        ExpectArrivalAt(screen);
    }
}

TEST_F(JumpTest, AScreenCanAskForTheChoiceOfATeam) {
    // With a quest and true as the last argument the jump goes on to the choice of a team, while
    // the same league without them ends at frontEnd_cylinder.
    DeepLinkManager::JumpToPvELeague("League_Book_1_A", "Q_Book_1_A_001", -1, true);
    DeepLinkManager::StartDeepLinkJump(false);
    ExpectArrivalAt("frontEnd_event");
}

TEST_F(JumpTest, AJumpThatABattleAsksForIsMadeAtHome) {
    SceneFlowManager::Instance()->LoadBattleScene(true, false);
    RunFrames(3);
    // The battle leaves both a return location and a jump. The jump has to survive the change of
    // scene and decide where the player ends up, not the map.
    Homecoming::Set({ReturnLocation::Map});
    DeepLinkManager::JumpToPvELeague("League_Book_1_A", "Q_Book_1_A_001", -1, true);
    DeepLinkManager::StartDeepLinkJump(true);
    SceneFlowManager::Instance()->LoadFrontEndScene();
    AwaitFrontEnd();
    Play("wait exists frontEnd_event");
    ExpectArrivalAt("frontEnd_event");
}

TEST_F(JumpTest, PopupsMakeWay) {
    UIManager::Instance()->QueuePush("general_settings_popup");
    RunSeconds(1);
    Request("roster");
    ExpectArrivalAt("frontEnd_roster_default");
    // Home and the roster are the two screens; the popup was closed and not left in between.
    EXPECT_EQ(UIManager::Instance()->GetScreenCount(), 2);
}

TEST_F(JumpTest, AJumpEndsWhenThePlayerGoesElsewhereOrTheSceneDoes) {
    Request("quests/quest=Q_Book_1_A_001");
    // The link leads on to frontEnd_cylinder, so this screen is only a stop on the way. Choosing
    // the roster here must end the jump, which would otherwise pull the player back.
    Play("wait exists frontEnd_battle");
    BottomMenuController::Instance()->DoChangeMenuRout(MenuType::Roster, {});
    ExpectArrivalAt("frontEnd_roster_default");

    Request("road");
    RunFrames(10);
    // Makes sure that the scene changes in the middle of a jump; without this the last check could
    // pass with nothing to release.
    ASSERT_TRUE(DeepLinkManager::JumpActive());
    SceneFlowManager::Instance()->LoadBattleScene(true, false);
    RunSeconds(1);
    // The jump cannot finish in the battle scene, so its lock and wait indicator have to be
    // released when the scene goes.
    EXPECT_FALSE(InputLock::IsLocked() || YKWaitIndicator::Instance()->IsShown());
}

TEST_F(JumpTest, AJumpThatCannotGoOnIsGivenUpAndSaysWhatItWaitedFor) {
    const LogCapture log;
    {
        // The foreign lock keeps the jump from going on. It is held until the end of this block,
        // beyond the time limit.
        const InputLock::Hold stuck;
        Request("road");
        // Half a second before the limit the jump must still be trying. One more second takes it
        // half a second past the limit.
        RunSeconds(DeepLinkManager::DEEPLINK_TIMEOUT_TIME - 0.5);
        EXPECT_TRUE(DeepLinkManager::JumpActive());
        RunSeconds(1);
    }
    EXPECT_THAT(log.warnings, testing::Contains(testing::HasSubstr("the screens to stand still")));
    ExpectArrivalAt(UIManager::mainMenuRootName);
    // A second attempt succeeds, so giving up has left nothing behind that would block later
    // jumps.
    Request("road");
    ExpectArrivalAt("frontEnd_battle_pve");
}

}  // namespace
