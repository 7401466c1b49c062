/*
 * Works straight on the audio mixer, which holds the only state that this menu reads or changes.
 * The two ways out each ask first, and hand the popup the function to run on a yes.
 */
#include "battle/level/controller/GRGame.h"
#include "engine/app/Application.h"
#include "engine/sound/AudioMixer.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Toggle.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr std::string_view masterVolume = "masterVol";
// At -80 decibels the amplitude is a ten-thousandth of the full one, which nobody hears.
constexpr float silentDecibels = -80;

/// The short pause menu of a level: it mutes the game for this run, leaves the level or ends the program.
class SettingsScreenController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, soundToggle);
        ACTIONS(f, OnSoundToggle, OnClickBackToMainMenu, OnClickQuit);
    }

    // The comparison is strict, so a volume of exactly -80 reads as muted and anything above it as
    // on.
    void Setup() override { soundToggle->SetOn(AudioMixer::Get().GetParameter(masterVolume) > silentDecibels); }

private:
    // Zero decibels leaves the sound unchanged. Switching on therefore goes to that level,
    // whatever the volume was before the mute.
    void OnSoundToggle(bool isOn) { AudioMixer::Get().SetParameter(masterVolume, isOn ? 0 : silentDecibels); }

    void OnClickBackToMainMenu() {
        SimplePopupController::Instance()->ShowPrompt("!!SETTINGS_QUIT_LEVEL", "!!SETTINGS_QUIT_LEVEL_DESC",
                                                      GRGame::LoadFrontEndScene);
    }

    void OnClickQuit() {
        SimplePopupController::Instance()->ShowPrompt("!!SETTINGS_QUIT_GAME", "!!SETTINGS_QUIT_GAME_DESC",
                                                      Application::Quit);
    }

    Ref<Toggle> soundToggle;
};

}  // namespace

SCREEN("battle_settings_popup", SettingsScreenController);
