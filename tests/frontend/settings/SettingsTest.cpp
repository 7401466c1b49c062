/*
 * Opens the settings screens as a player would and checks what their buttons leave behind in the
 * preferences, the account and the layout. Each test sets up the account first, pushes one screen
 * by its name and then taps through it with Play. FakeIdentity stands in for the platform's social
 * network.
 */
#include "engine/scene/RectTransform.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "resources/quality/QelLODManager.h"
#include "services/platform/IPlatformIdentity.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

namespace {

// The alias doubles as the token, so linking fills it and unlinking clears it. Unlink answers at
// once, before it returns.
class FakeIdentity : public Component, public IPlatformIdentity {
public:
    bool HasSocialNetwork() const override { return true; }
    std::string GetSocialIdToken() const override { return alias; }
    void Link() override { alias = "frieda"; }
    void Unlink(Completion unlinked) override {
        alias.clear();
        unlinked.Done();
    }

    std::string alias;
};

class SettingsTest : public ProfileTest {
protected:
    SettingsTest() { Instantiate("ui/services"); }

    static void Open(std::string_view name) { UIManager::Instance()->QueuePush(name); }
};

TEST_F(SettingsTest, SayingNoToAnotherQualityKeepsItButNotTheFrameRate) {
    Open("frontEnd_powerOptions");
    // OK brings up a question about the quality. Answering No drops that choice, but the frame
    // rate picked on the same page is stored all the same.
    Play(R"(tap lowFrameRate
            tap lowQuality
            tap frontEnd_powerOptions/OK
            tap Modal/buttonNo
            wait gone frontEnd_powerOptions)");
    EXPECT_EQ(Preferences::GetInt("forceLowFPS"), 1);
    EXPECT_FALSE(QelLODManager::IsLowEndForced());
}

TEST_F(SettingsTest, HiddenWarningsComeBack) {
    account.Settings.DisableWarnings = {DisableWarningType::Talent};
    Open("general_settings_popup");
    // The plate has nothing more to bring back once the list is empty, so it goes too.
    Play("tap showWarnings \n wait exists Modal \n expect gone showWarnings");
    EXPECT_TRUE(account.Settings.DisableWarnings.empty());
}

TEST_F(SettingsTest, ThePlatesFollowTheSocialAccountAndUnlinkingAsksFirst) {
    SceneObject::Create("Platform")->AddComponent<FakeIdentity>();
    account.UsingSocial = true;
    Open("general_settings_popup");
    // Logging out asks first, and No must leave the account linked. Only the second round,
    // answered with Yes, ends it.
    Play("tap socialLogin \n tap socialLogout \n tap Modal/buttonNo \n wait gone Modal \n expect gone gamesSignIn");
    EXPECT_TRUE(account.UsingSocial);
    Play("tap socialLogout \n tap Modal/buttonYes \n wait exists socialLogin");
    EXPECT_FALSE(account.UsingSocial);
}

TEST_F(SettingsTest, ThereIsRoomForEveryPlateAtOnce) {
    account.Name = "Front Row Frieda";
    Open("general_settings_popup");
    Play("wait exists version");
    SceneObject& screen = UIManager::Instance()->TopScreen()->GetObject();
    // Plates that are switched off are turned on as well, to get the fullest layout possible.
    for (const Ref<Button>& plate : screen.FindByName("frontEndGroup")->GetComponentsInChildren<Button>())
        plate->GetObject().SetActive(true);
    Play("wait 0.5");
    // A label that is lower than its preferred height would have its text cut off or spilling
    // over. Inactive ones are skipped because nobody sees them.
    for (const Ref<Label>& line : screen.FindByName("frontEndGroup")->GetComponentsInChildren<Label>(Inactive::Skip))
        EXPECT_GE(line->GetRect().GetSize().y, line->GetPreferredHeight()) << line->GetObject().GetPath();
}

TEST_F(SettingsTest, TheCreditsStartOverOnceTheLastLineHasLeft) {
    Open("frontEnd_credits");
    Play("wait exists text:Starring");
    const Ref<RectTransform> roll = UIManager::Instance()->TopScreen()->GetObject().FindByName("roll")->GetRect();
    // Starts at 0, so the roll must not begin below that, or it would seem to have started over at
    // once.
    float highest = 0;
    const auto hasStartedOver = [&] {
        // The exchange stores the new maximum but returns the one before. While the roll climbs
        // from 900 to 905, 900 > 905 is false; when it drops back to 0, 905 > 0 is true and
        // highest keeps 905.
        return std::exchange(highest, std::max(highest, roll->GetAnchoredPosition().y)) > roll->GetAnchoredPosition().y;
    };
    ASSERT_TRUE(RunUntil(hasStartedOver, 60));
    // The roll has to climb by its own height and more than 500 units beyond before it may start
    // over.
    EXPECT_GT(highest, roll->GetSize().y + 500);
}

}  // namespace
