/*
 * Checks the age gate against an age limit and a table of locked menus that the fixture sets up
 * for each test: what a missing or too low age locks, how the question about ads can end, and how
 * an age is typed in. The tests reach the gate through its interface and drive its popups with
 * scripts of taps and keys. Outcomes come back through the completion that Ask makes.
 */
#include "services/platform/IAgeGate.h"

#include "engine/storage/Preferences.h"
#include "engine/templates/Templates.h"
#include "services/age/AgeFeaturesData.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "support/ProfileTest.h"
#include "ui/framework/menus/MenuType.h"

namespace {

class AgeGateTest : public ProfileTest {
protected:
    AgeGateTest() {
        Instantiate("ui/services");
        Build(R"({"class": "AgeGate"})");
        // One row gives the menu by name and the other by number, so both ways of writing
        // LockedMenuType are read.
        AgeFeaturesDataManager::Instance().LoadText(
            R"([{"LockedMenuType": "Social_Connect"}, {"LockedMenuType": "6"}])");  // Alliance
        GameSegmentationManager::Instance().AgeGate = 13;
        GameSegmentationManager::Instance().AdsConsentRequired = true;
    }

    static IAgeGate& Gate() { return Neighbour<IAgeGate>(); }

    // Clears the last answer first, so that an outcome seen afterwards belongs to the question
    // just asked. The completion writes into the fixture and must not outlive it.
    Completion Ask() {
        answer.reset();
        return Completion([this](Outcome outcome) { answer = outcome; });
    }

    std::optional<Outcome> answer;
};

TEST_F(AgeGateTest, WhoHasNotAnsweredIsProtectedLikeAChild) {
    // The pass without an age has to come first, because marking the player with 12 sets the
    // status for good in this test.
    for (const std::optional<int> age : {std::optional<int>(), {12}}) {
        if (age) Gate().MarkPlayerByAge(*age);
        EXPECT_EQ(Gate().PlayerAgeStatusSetYet(), age.has_value());
        EXPECT_TRUE(Gate().IsPlayerUnderage());
        EXPECT_TRUE(Gate().IsSocialNetworkLocked());
        EXPECT_TRUE(Gate().IsMenuAgeLocked(MenuType::Alliance));
        EXPECT_FALSE(Gate().IsMenuAgeLocked(MenuType::Store));
        EXPECT_FALSE(Gate().MayOfferAds());
        Gate().AskAdsConsent(Ask());
        EXPECT_EQ(answer, Outcome::Failed);
    }
    Gate().MarkPlayerByAge(13);
    EXPECT_FALSE(Gate().IsPlayerUnderage() || Gate().IsSocialNetworkLocked());
    EXPECT_FALSE(Gate().IsMenuAgeLocked(MenuType::Alliance));
}

TEST_F(AgeGateTest, VideosWaitForAYesAndANoCanBeTakenBack) {
    Gate().MarkPlayerByAge(30);
    EXPECT_TRUE(Gate().MayOfferAds());
    EXPECT_FALSE(Gate().PlayerAllowedToSeeAds());

    Gate().AskAdsConsent(Ask());
    // Back closes the popup without an answer. That gives Dropped and leaves the question open,
    // while Decline below gives Failed and ends the offer.
    Play("wait reachable Agree \n key Back \n wait gone frontEnd_adsConsent \n wait 0.5");
    EXPECT_EQ(answer, Outcome::Dropped);
    EXPECT_TRUE(Gate().MayOfferAds()) << "the question is still open";

    Gate().AskAdsConsent(Ask());
    Play("tap Decline \n wait gone frontEnd_adsConsent");
    EXPECT_EQ(answer, Outcome::Failed);
    EXPECT_FALSE(Gate().MayOfferAds());

    Gate().ShowAdsConsentPopup(Ask());
    Play("tap Agree \n wait gone frontEnd_adsConsent");
    EXPECT_EQ(answer, Outcome::Done);
    // No script runs after this call, so the answer has to come at once, without a popup.
    Gate().AskAdsConsent(Ask());
    EXPECT_EQ(answer, Outcome::Done) << "who has agreed is not asked again";
}

TEST_F(AgeGateTest, AnAgeIsGivenOnPlatesOrTheKeyboardWithoutZerosInFront) {
    Gate().ShowAgeGatePopup(false);
    // The 0 in front is refused and OK stays disabled. Of 8, 3, 3 the third digit is ignored,
    // which leaves 83. Two Backspaces empty the field, then 1 from a plate and 2 from the keyboard
    // make 12, one below the limit of 13.
    Play(R"(tap Digit0
            expect value OK interactable false
            tap Digit8
            tap Digit3
            tap Digit3
            expect text ageInputField 83
            tap Backspace
            tap Backspace
            tap Digit1
            type 2
            expect text ageInputField 12
            key Enter
            wait gone frontEnd_ageGate)");
    EXPECT_TRUE(Gate().IsPlayerUnderage());
    EXPECT_EQ(Preferences::GetInt("UnderagePlayer"), 1);
}

}  // namespace
