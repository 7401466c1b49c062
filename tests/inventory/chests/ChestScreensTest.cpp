/*
 * Plays the chest shows from start to end, for bags, opened chests, daily rewards and the star
 * chest from the server. Two promises run through the tests: each caller gets its answer, even if
 * there is nothing to show, and afterwards no screen, input lock or changed time scale is left
 * behind. The scripts passed to Play wait for texts and buttons, since the shows run over time.
 */
#include "core/language/Language.h"
#include "engine/scene/World.h"
#include "inventory/chests/ChestManager.h"
#include "support/OnlineTest.h"
#include "support/ProfileTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

class ChestScreensTest : public ProfileTest {
protected:
    ChestScreensTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"use": "audio/Sound"})");
        Build(R"({"use": "ui/services"})");
        inventory.TrackCurrentShardAmounts();
    }

    static GrabBagOpenData Draw(std::string bagId, int bagIndex, std::string itemId, int amount) {
        return {.bagID = std::move(bagId), .bagIndex = bagIndex, .itemID = std::move(itemId), .amount = amount};
    }

    /// Counts the answers "done".
    Completion Count() {
        // Any other outcome adds 0, so a show that ends differently makes the count fall short.
        return Completion(&player, [this](Outcome outcome) { answers += outcome == Outcome::Done; });
    }

    void ExpectAllRestored() {
        // Gives the last screen time to close before the checks.
        Play("wait 0.5");
        EXPECT_EQ(UIManager::Instance()->GetScreenCount(), 0);
        EXPECT_FALSE(InputLock::IsLocked());
        EXPECT_EQ(World::GetClock().GetTimeScale(), 1);
    }

    int answers = 0;
};

TEST_F(ChestScreensTest, BagsOpenInTurnAndTheSummaryAddsThemUp) {
    // The two draws for bag 0 of the steel chest are not adjacent but still open together, x300
    // and then x5. Bag 1 holds nothing and is passed over. The summary adds up by item: 300 + 600
    // = 900 coins, and no third holder.
    const std::vector items{
        Draw("Consumables_Chest_Rare", 0, "SoftCurrency", 300), Draw("Consumables_Chest_Rare", 1, "Nothing", 1),
        Draw("Consumables_Chest_Rare", 0, "HardCurrency", 5), Draw("Chest_Star", 0, "SoftCurrency", 600)};
    ChestManager::Instance()->PushBags(items);
    ChestManager::Instance()->OpenChestUi(Count());
    // Called while the first show is still due. No second show follows, but this caller is
    // answered too, which makes two.
    ChestManager::Instance()->OpenChestUi(Count());
    Play(R"(wait text chestName "Steel chest"
            wait text rewardAmount x300
            wait text rewardAmount x5
            wait text chestName "Star chest"
            wait text rewardAmount x600
            wait reachable Claim
            expect text Summary/Holder[0] x900
            expect text Summary/Holder[1] x5
            expect gone Summary/Holder[2]
            tap Claim)");
    ExpectAllRestored();
    EXPECT_EQ(answers, 2);
}

TEST_F(ChestScreensTest, NothingToShowKeepsNobodyWaiting) {
    // Four calls with nothing to play: no bags at all, a bag of nothing, a chest without rewards
    // and an unknown chest id. Each must still answer, hence the 4 below.
    ChestManager::Instance()->OpenChestUi(Count());
    ChestManager::Instance()->PushBags(std::vector{Draw("Chest_Star", 0, "Nothing", 1)});
    ChestManager::Instance()->OpenChestUi(Count());
    RunSeconds(2);
    ChestManager::ShowOpenedChest("GACHAEVENT_DROPCHEST", {}, Count());
    RunSeconds(2);
    ChestManager::ShowOpenedChest("Unheard-of", {RewardEntry("SoftCurrency", 1)}, Count());
    RunSeconds(2);
    ExpectAllRestored();
    EXPECT_EQ(answers, 4);
}

TEST_F(ChestScreensTest, ADailyRewardWaitsForThePlayerAndAFullPageMakesWay) {
    // A page has six places. Eight gifts fill Place[0] to Place[5], and the remaining two are left
    // for the next page, where Place[2] is gone.
    const std::vector<std::string> gifts(8, "SoftCurrency:10");
    UIManager::Instance()->QueuePush(
        "frontEnd_starchest_details",
        ScreenInfo().Add("GachaEventID", "GACHAEVENT_DAILYREWARD").Add("DailyReward", gifts).Add("DailyRewardDay", 6));
    // The two seconds show that this chest does not open by itself: the places are there, but no
    // Skip button until the tap.
    Play(R"(wait text Claim Open
            wait 2
            expect exists Place[5]
            expect gone Skip
            tap Claim
            wait reachable Claim within 30
            expect text Place[1] x10
            expect gone Place[2]
            tap Claim)");
    ExpectAllRestored();
}

TEST_F(ChestScreensTest, ADailyRewardBeforeTheFirstDayLiesInTheFirstChest) {
    UIManager::Instance()->QueuePush(
        "frontEnd_daily_reward",
        ScreenInfo().Add("DailyRewardDay", -1).Add("DailyReward", std::vector<std::string>{"SoftCurrency:10"}));
    Play("tap Open \n wait exists frontEnd_starchest_details");
}

// The player loses patience at each step of the show, and then only presses the back key.
TEST_F(ChestScreensTest, ASkipAtAnyStepLeavesAllAsItWas) {
    const std::vector rewards{RewardEntry("SoftCurrency", 300), RewardEntry("Shard_diva", 30),
                              RewardEntry("Weapon_Chair_1", 1)};
    const std::vector items{Draw("Chest_Star", 0, "SoftCurrency", 5), Draw("Chest_Star", 1, "Shard_diva", 30)};
    int shows = 0;
    // Ten moments from 0.2 to 5.6 seconds, each tried with an opened chest and with bags, so
    // twenty shows in all.
    for (double time = 0.2; time < 6; time += 0.6) {
        for (const bool isBag : {false, true}) {
            // Puts the shard count back, so that each round starts from the same amount.
            inventory.LastShardCurrencies["Shard_diva"] = 0;
            if (isBag) ChestManager::Instance()->PushBags(items);
            isBag ? ChestManager::Instance()->OpenChestUi(Count())
                  : ChestManager::ShowOpenedChest("GACHAEVENT_DROPCHEST", rewards, Count());
            RunSeconds(time);
            // The limit of 40 keeps a screen that never closes from hanging the test;
            // ExpectAllRestored then reports it.
            for (int tries = 0; tries < 40 && UIManager::Instance()->GetScreenCount() > 0; ++tries)
                Play("key Back \n wait 0.3");
            SCOPED_TRACE(time);
            ExpectAllRestored();
            // Exactly one more answer per show: a skip may neither swallow the answer nor give it
            // twice.
            EXPECT_EQ(answers, ++shows);
        }
    }
    // After all those skips a new toast still has to appear.
    ToastController::ShowSimpleText("All clear");
    Play("wait exists \"text:All clear\"");
}

/// The star chest against the server.
class StarChestTest : WantedDemoTables, public OnlineTest {
protected:
    // The services and managers are built before the login, so they are in place when the player's
    // data arrives.
    StarChestTest() {
        Build(R"({"use": "ui/services"})");
        Build(ProfileTest::managers);
        LogIn();
    }

    // AutoOpenChest spares the tap on the chest, so the scripts can wait for the rewards at once.
    static void OpenStarChest() {
        UIManager::Instance()->QueuePush(
            "frontEnd_starchest_details",
            ScreenInfo().Add("GachaEventID", "GACHAEVENT_STARCHEST").Add("AutoOpenChest", true));
    }
};

TEST_F(StarChestTest, ShowsWhatTheServerSentAndGoesBackWhenItRefuses) {
    // The "Nothing:3" in the middle gets no step of its own: x100 is followed by x5.
    Play(
        R"(server pretend "[[3087, 0, [0, \"SoftCurrency:100\", \"Nothing:3\", \"HardCurrency:5\"]]]" at get_star_chest)");
    OpenStarChest();
    Play(R"(wait text rewardAmount x100
            wait text rewardAmount x5
            wait reachable Claim
            tap Claim
            wait gone frontEnd_starchest_details
            server refuse -3 at get_star_chest)");
    OpenStarChest();
    // After the refusal nobody taps anything; the screen has to leave by itself once the message
    // is up.
    Play("wait exists Modal \n wait gone frontEnd_starchest_details");
}

}  // namespace
