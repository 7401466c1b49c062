/*
 * Serves two places with one screen: the scene at the moment of opening decides which group of
 * controls is shown and filled. In the front end the list of plates is worked out again whenever
 * the screen regains focus, because the popups opened from it can change what applies. Most
 * buttons only queue another screen or open a page, while the volume sliders act at once. Closing
 * saves the preferences and, if the home menu exists, refreshes what depends on the player's
 * answers.
 */
#include "battle/IBattle.h"
#include "core/gates/FeatureSwitches.h"
#include "core/platform/Platform.h"
#include "core/text/FillText.h"
#include "engine/network/Browser.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Slider.h"
#include "frontend/home/MainMenuController.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/QelSoundPlayer.h"
#include "services/platform/IAgeGate.h"
#include "services/platform/ISupport.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "tutorial/TutorialController.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

const GameSegmentationManager& Segment() {
    return GameSegmentationManager::Instance();
}

/// The game's settings: the volumes, and in the front end the ways to all other options and to the legal pages. In a
/// battle it is the pause menu, which offers to restart or give up the level.
class UIGeneralSettingsScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, musicSlider, soundSlider, frontEndGroup, battleGroup, userName, userId, version, helpBadge);
        FIELDS(f, language, powerOptions, blockedUsers, dailyReward, help, showWarnings, skipLessons, resetAge);
        FIELDS(f, childPrivacy, adsPolicy, videos);
        ACTIONS(f, SetMusicVolume, SetSfxVolume, OnClickCard, OnClickLanguage, OnClickPowerOptions, OnClickCredits);
        ACTIONS(f, OnClickNotifications, OnClickBlockedUsers, OnClickDailyReward, OnClickHelp, OnClickShowWarnings);
        ACTIONS(f, OnClickSkipLessons, OnClickResetAge, OnClickPrivacy, OnClickChildPrivacy, OnClickTerms,
                OnClickAdsPolicy, OnClickVideos);
        ACTIONS(f, OnClickQuitLevel, OnClickRestartLevel);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // Setting the sliders without notice keeps them from calling SetMusicVolume and
        // SetSfxVolume with the values that were just read.
        musicSlider->SetValueWithoutNotify(QelMusicController::GetVolumeInSetting());
        soundSlider->SetValueWithoutNotify(QelSoundPlayer::GetVolumeInSetting());
        const bool isInBattle = SceneFlowManager::InBattleScene();
        // Exactly one of the two groups is active, and OnFocus relies on this to tell where the
        // screen was opened.
        frontEndGroup->SetActive(!isInBattle);
        battleGroup->SetActive(isInBattle);
        if (isInBattle) {
            ShowLevelTitle();
        } else {
            ShowPlayer();
            ShowOptions();
        }
        // The base class brings the screen in last, when all labels and plates are already right.
        co_await PopupContentScreen::PushRoutine(info);
    }

    // An answer about the age or videos changes what is offered.
    void OnFocus() override {
        PopupContentScreen::OnFocus();
        // In a battle the front-end group is off, and its plates need no update.
        if (frontEndGroup->IsActiveSelf()) ShowOptions();
    }

    Routine PopRoutine() override {
        Preferences::Save();
        // A new age or a new account may change the player's tabs and offers.
        if (const Ref<MainMenuController> home = MainMenuController::Instance()) {
            // The tabs and offers are refreshed only where a home menu exists, which spares a
            // battle the work.
            Neighbour<IBottomBar>().RefreshMenuUnlockStatus();
            home->UpdateOffers();
        }
        co_await PopupContentScreen::PopRoutine();
    }

private:
    void ShowLevelTitle() {
        // In this mode the screen keeps the title that it came with, as no level number is put in.
        if (GameStateData::Current().CurrentPuzzleMode == PuzzleMode::ToC) return;
        // The index counts from zero, so index 0 is shown as level 1.
        SetTitle(FillText("!!HUD_LEVEL", {Neighbour<IBattle>().GetLevelIndex() + 1}));
    }

    void ShowPlayer() {
        const GRPlayerData& player = GRPlayerData::Current();
        // Until a player has chosen a name, his id stands in for it.
        userName->SetText(player.ID == player.Name ? "" : player.Name);
        userId->SetText(FillText("!!SETTINGS_PLAYER_NUMBER", {player.ID}));
        version->SetText(FillText("!!SETTINGS_VERSION", {Platform::GetClientReleaseVersion()}));
    }

    void ShowOptions() {
        // Each plate is set to shown or hidden on every call, never just switched on, since a
        // later answer can take an option away as well as add one.
        const IAgeGate& ageGate = Neighbour<IAgeGate>();
        language->SetActive(FeatureSwitches::NewOptions());
        powerOptions->SetActive(FeatureSwitches::NewOptions());
        // Whoever is too young for the chat meets nobody to block.
        blockedUsers->SetActive(!ageGate.IsSocialNetworkLocked());
        // A negative progress hides the plate; zero already counts as something to show.
        dailyReward->SetActive(GRPlayerData::Current().DailyRewardNotificationProgress >= 0);
        help->SetActive(Neighbour<ISupport>().IsOffered());
        helpBadge->SetCount(Neighbour<ISupport>().GetUnreadAnswerCount(), true);
        // The plate offers to bring warnings back, so it has a use only if at least one has been
        // turned off.
        showWarnings->SetActive(!GRPlayerData::Current().Settings.DisableWarnings.empty());
        // The controller may not exist, and then there are no lessons to skip.
        skipLessons->SetActive(TutorialController::Instance() && TutorialController::Instance()->AreLessonsLeft());
        resetAge->SetActive(ageGate.IsPlayerUnderage());
        childPrivacy->SetActive(ageGate.IsPlayerUnderage());
        // The choice about videos needs all three: the feature, a segment that requires consent,
        // and a player who is not underage. For an underage player this plate goes, while those
        // for resetting the age and for the children's privacy page appear.
        videos->SetActive(FeatureSwitches::AdVideo_Active() && Segment().AdsConsentRequired &&
                          !ageGate.IsPlayerUnderage());
        // This depends on whether ads may be shown, not on whether consent is required, so it can
        // be there without the videos plate.
        adsPolicy->SetActive(FeatureSwitches::AdVideo_Active() && ageGate.PlayerAllowedToSeeAds());
    }

    void SetMusicVolume(float level) { QelMusicController::SetMusicVolume(level); }
    void SetSfxVolume(float level) { QelSoundPlayer::SetVolumeInSetting(level); }

    void OnClickCard() { UIManager::Instance()->QueuePush("frontEnd_stats_panel"); }
    void OnClickLanguage() { UIManager::Instance()->QueuePush("frontEnd_switchLanguage"); }
    void OnClickPowerOptions() { UIManager::Instance()->QueuePush("frontEnd_powerOptions"); }
    void OnClickCredits() { UIManager::Instance()->QueuePush("frontEnd_credits"); }
    void OnClickNotifications() { UIManager::Instance()->QueuePush("frontEnd_notifications"); }
    void OnClickBlockedUsers() { UIManager::Instance()->QueuePush("frontEnd_blocked_user"); }

    void OnClickDailyReward() {
        // During a tutorial the tap does nothing, so that the reward screen does not cut into it.
        if (Neighbour<ITutorial>().IsAnyTutorialActive()) return;
        UIManager::Instance()->QueuePush("frontEnd_daily_reward");
    }

    void OnClickHelp() {
        const GRPlayerData& player = GRPlayerData::Current();
        // The player's id, name and segment labels go along, so that the support side knows who is
        // asking.
        Neighbour<ISupport>().ShowQuestions({player.ID, player.Name, Segment().CSLabels});
    }

    void OnClickShowWarnings() {
        // The profile is saved at once, as the Save in PopRoutine covers the preferences only.
        GRPlayerData::Current().Settings.DisableWarnings.clear();
        PlayerInfoScript::SaveGR();
        // The set is now empty, so the plate goes right away instead of waiting for the next
        // ShowOptions.
        showWarnings->SetActive(false);
        SimplePopupController::Instance()->ShowMessage("!!SHOW_WARNINGS_TITLE", "!!SHOW_WARNINGS_MESSAGE");
    }

    void OnClickSkipLessons() {
        // Nothing is completed until the player agrees; a refusal leaves the lessons and the plate
        // alone.
        const Callback<> skip(this, [this] {
            TutorialController::Instance()->CompleteAllTutorials();
            skipLessons->SetActive(false);
        });
        SimplePopupController::Instance()->ShowPrompt("!!TUT_SKIP_CONFIRM_TITLE", "!!TUT_SKIP_CONFIRM_BODY", skip);
    }

    // The handler does not wait for the answer. A changed age reaches the plates when this screen
    // gets the focus back.
    void OnClickResetAge() { Neighbour<IAgeGate>().ShowAgeGatePopup(true); }
    void OnClickVideos() { Neighbour<IAgeGate>().ShowAdsConsentPopup({}); }
    void OnClickPrivacy() { OpenInBrowser(Segment().PrivacyPolicy()); }
    void OnClickChildPrivacy() { OpenInBrowser(Segment().PrivacyPolicyChildren()); }
    void OnClickTerms() { OpenInBrowser(Segment().TermsOfService()); }
    void OnClickAdsPolicy() { OpenInBrowser(Segment().AdsPolicy()); }

    void OnClickQuitLevel() { AskToLeaveLevel("uimode1"); }
    void OnClickRestartLevel() { AskToLeaveLevel("uimode2"); }
    // Quitting and restarting share one popup and differ only in the mode that is passed to it.
    // This screen is closed first, so that the question does not end up stacked on the settings.
    void AskToLeaveLevel(std::string_view mode) {
        CloseScreen();
        UIManager::Instance()->QueuePush("battle_quit_popup", ScreenInfo().Add("uimode", mode));
    }

    Ref<Slider> musicSlider;
    Ref<Slider> soundSlider;
    Ref<SceneObject> frontEndGroup;
    Ref<SceneObject> battleGroup;
    Ref<Label> userName;
    Ref<Label> userId;
    Ref<Label> version;
    Ref<StackBubbleSpawner> helpBadge;

    // These plates are shown only where they lead somewhere.
    Ref<SceneObject> language;
    Ref<SceneObject> powerOptions;
    Ref<SceneObject> blockedUsers;
    Ref<SceneObject> dailyReward;
    Ref<SceneObject> help;
    Ref<SceneObject> showWarnings;
    Ref<SceneObject> skipLessons;
    Ref<SceneObject> resetAge;
    Ref<SceneObject> videos;
    Ref<SceneObject> childPrivacy;
    Ref<SceneObject> adsPolicy;
};

// Prepares a player for whom the optional parts have something to show: a name for the label, and
// one disabled warning so that the plate for warnings appears. The sample player is made first and
// then adjusted. An empty info is enough, because PushRoutine only passes it on to the base class.
ScreenInfo MakeGeneralSettingsSample() {
    MakeSamplePlayer();
    GRPlayerData& player = GRPlayerData::Current();
    player.Name = "Front Row Frieda";
    player.Settings.DisableWarnings.insert(DisableWarningType::Health);
    return {};
}

}  // namespace

SCREEN("general_settings_popup", UIGeneralSettingsScreen, MakeGeneralSettingsSample);
