/*
 * Plays the reveal of pulled rewards over a simple screen and checks that everything is given back
 * afterwards: the input lock, the music volume, the toasts and the screen below. Show starts a
 * sequence and waits until it is active, Leave brings the player out of it, and ExpectAllAsBefore
 * compares the state with that before the show. The completion's outcomes are collected in a list,
 * so a second report would be noticed as well as a missing one. One test replaces the usual end
 * with a scene change.
 */
#include "core/language/Language.h"
#include "engine/sound/AudioSource.h"
#include "loot/gacha/GachaSequenceController.h"
#include "resources/audio/QelMusicController.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"
#include "support/ScreenTemplate.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

class PullScreen : public UIScreen {};
// Ties the template's name to the class; the template added in the fixture must use both names.
SCREEN("test_pull", PullScreen);

RewardEntry MakeReward(std::string_view id, PosterUsageType usage, const char* convertedTo = nullptr) {
    RewardEntry reward(id, 1, {.posterUsage = usage});
    if (convertedTo) reward.ConvertedToItem = std::make_shared<RewardEntry>(convertedTo);
    return reward;
}

// One reward for each way of being shown, including duplicates that turn into shards or tokens.
// Comet is in the fixture's roster and owl is not. The full pull expects the text 8/8, so that has
// to change along with this list.
std::vector<RewardEntry> GetKinds() {
    return {RewardEntry("SoftCurrency:500"),
            RewardEntry("Weapon_Chair_1"),
            RewardEntry("Shard_comet:20"),
            RewardEntry("Shard_owl:5"),
            MakeReward("Poster_owl", PosterUsageType::New),
            MakeReward("Poster_comet", PosterUsageType::Dupe, "Shard_comet:10"),
            MakeReward("Skin_comet_Gala", PosterUsageType::None),
            MakeReward("Skin_comet_Gala", PosterUsageType::None, "SkinShardToken:25")};
}

/// Shows pulls over a screen with a plate, which must afterwards be as it was.
class GachaRevealTest : public ProfileTest, public Object {
protected:
    GachaRevealTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"children": [{"use": "ui/services"}, {"use": "audio/Music"}]})");
        ReceiveRoster({"CH_comet"});
        Give("Shard_comet", 24);
        AddScreenTemplate("test_pull",
                          R"({"canvas": 0, "class": "PullScreen", "children": [{"name": "Pull", "button": "Pull"}]})");
        UIManager::Instance()->QueuePush("test_pull");
        // The plate must be reachable before a show starts, as that is the state ExpectAllAsBefore
        // looks for again.
        Play("wait reachable Pull");
    }

    void Show(std::vector<RewardEntry> rewards) {
        outcomes.clear();
        const GachaEventStatus event{machine};
        GachaSequenceController::Show(std::move(rewards), event,
                                      Completion(this, [this](Outcome outcome) { outcomes.push_back(outcome); }));
        // A failed ASSERT returns from Show alone; the calling test would carry on.
        ASSERT_TRUE(RunUntil([] { return GachaSequenceController::IsSequenceActive(); }));
    }

    /// Taps, or uses the plates, until the player is back, also through the list of a pull's results.
    void Leave(bool usesPlates) {
        // Runs again and again until an outcome arrives, and each time acts on whatever screen is
        // on top at that moment. It therefore needs no knowledge of how far the show has come.
        const auto isBack = [&] {
            const Ref<UIManager> screens = UIManager::Instance();
            const Ref<UIScreen> top = screens->TopScreen();
            if (screens->IsScreenTransitionIdle() && top->GetTemplateShortName() == "frontEnd_gacha_result")
                top->CloseScreen();
            for (const char* name : {"Advance", "skipPlate", "nextPlate"}) {
                const bool isPlate = name != std::string_view("Advance");
                const Ref<SceneObject> target = top->GetObject().FindByName(name);
                // Uses either the plates or Advance, never both in one call, and passes over a
                // control that is absent or not visible yet.
                if (isPlate != usesPlates || !target || !target->IsActiveInHierarchy()) continue;
                Play(fmt::format("call {} {}", name, isPlate ? "OnClickSkipTraySequence" : "OnClickAdvance"));
            }
            return !outcomes.empty();
        };
        EXPECT_TRUE(RunUntil(isBack, 20));
    }

    // The single Done is required at once, while the lock and the volume get some time to recover.
    // The toast proves that messages appear again, and it is stopped at the end so that the next
    // round cannot mistake it for its own.
    void ExpectAllAsBefore() {
        EXPECT_THAT(outcomes, testing::ElementsAre(Outcome::Done));
        EXPECT_FALSE(GachaSequenceController::IsSequenceActive());
        EXPECT_TRUE(RunUntil([] { return !InputLock::IsLocked(); }, 2));
        EXPECT_TRUE(RunUntil([] { return QelMusicController::Instance()->GetMusicSource()->GetVolume() == 1; }, 3));
        ToastController::ShowSimpleText("Toast");
        Play("wait reachable Pull \n wait exists text:Toast");
        ToastController::Instance()->Stop();
    }

    // The table's own row, made writable so that a test can give it another box template.
    GachaEventData* machine = const_cast<GachaEventData*>(GachaEventDataManager::Instance().GetData("PremiumGacha"));
    std::vector<Outcome> outcomes;
};

// A template path that leads nowhere must still bring a box that can be opened and a show that
// ends normally.
TEST_F(GachaRevealTest, AnUnknownBoxIsTheUsualOne) {
    const LogCapture log;
    machine->GachaBoxTemplate = "Props/GachaBox/Nowhere";
    Show(GetKinds());
    Play("wait exists openPrompt \n tap Advance");
    Leave(true);
    ExpectAllAsBefore();
}

TEST_F(GachaRevealTest, ASkipAtAnyMomentOfAnyRewardLeavesAllAsItWas) {
    for (const RewardEntry& reward : GetKinds()) {
        // The longest show ends after some six seconds.
        for (double moment = 0; moment < 6; moment += 0.43) {
            SCOPED_TRACE(fmt::format("{} after {} s", reward.GetItemID(), moment));
            // The second reward makes sure that something still follows the one being skipped.
            Show({reward, RewardEntry("HardCurrency:5")});
            RunSeconds(0.8);
            Play("tap Advance");
            RunSeconds(moment);
            // Mixes both ways of leaving: moment 0 leaves a remainder of 0 and uses the plates,
            // moment 0.43 leaves 0.43 and taps.
            Leave(std::fmod(moment, 0.86) < 0.4);
            ExpectAllAsBefore();
            // After a failure the screen may not be as it was, so further rounds would only repeat
            // the trouble.
            if (HasFailure()) return;
        }
    }
}

// The back key is pressed at the closed box and again at the end of the pull, and neither press
// may cut the show short. The last press, with the show gone, closes the screen below and so
// proves that the key works again.
TEST_F(GachaRevealTest, APullIsWatchedToItsEndAndTheBackKeyWaitsForIt) {
    Show(GetKinds());
    Play("wait exists openPrompt \n key Back \n tap Advance");
    Play("wait exists nextPlate within 30 \n key Back \n expect text count 8/8 \n tap nextPlate");
    Leave(false);
    ExpectAllAsBefore();
    Play("key Back \n wait gone Pull");
}

// A show cut off by a scene change reports Dropped instead of Done, again exactly once. By then
// the input lock must already be free, without a further wait, while the music may take a moment
// to return to full volume. The plate's screen is cleared too, so ExpectAllAsBefore would not fit
// here.
TEST_F(GachaRevealTest, ASceneChangeInTheMiddleLetsGoOfEverything) {
    Show(GetKinds());
    RunSeconds(3);
    UIManager::Instance()->ClearStackImmediate(UIManager::NextScene::Other);
    EXPECT_TRUE(RunUntil([&] { return !outcomes.empty(); }));
    EXPECT_THAT(outcomes, testing::ElementsAre(Outcome::Dropped));
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_TRUE(RunUntil([] { return QelMusicController::Instance()->GetMusicSource()->GetVolume() == 1; }, 3));
}

}  // namespace
