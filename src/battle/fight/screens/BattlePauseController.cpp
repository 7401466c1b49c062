#include "battle/controller/BattleEvents.h"
#include "battle/fight/MatchKind.h"
#include "battle/fight/controller/FightController.h"
#include "battle/fight/screens/FightScreens.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Slider.h"
#include "profile/PlayerInfoScript.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/QelSoundPlayer.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The pause menu of a fight: it sets the volumes, and asks before it gives the fight up. The fight goes on behind it
/// as far as the player's next turn.
class BattlePauseController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, mSliderMusic, mSliderSFX);
        ACTIONS(f, SetMusicVolume, SetSfxVolume, OnClickQuitBattle);
    }

    Routine PushRoutine(ScreenInfo info) override {
        mSliderMusic->SetValueWithoutNotify(QelMusicController::GetVolumeInSetting());
        mSliderSFX->SetValueWithoutNotify(QelSoundPlayer::GetVolumeInSetting());
        pauseStartTime = World::GetClock().GetRealTime();
        co_await PopupContentScreen::PushRoutine(info);
    }

    // The fight may end, and close the menu, while the question stands.
    Routine PopRoutine() override {
        SimplePopupController::Instance()->RemovePopup(question);
        Analytics::AddBattlePauseTime(static_cast<float>(World::GetClock().GetRealTime() - pauseStartTime));
        co_await PopupContentScreen::PopRoutine();
    }

private:
    void SetMusicVolume(float level) { QelMusicController::SetMusicVolume(level); }
    void SetSfxVolume(float level) { QelSoundPlayer::SetVolumeInSetting(level); }

    void OnClickQuitBattle() {
        if (IsClosing() || !question.expired()) return;
        question = SimplePopupController::Instance()->ShowPrompt(
            {.title = "!!GIVE_UP_TITLE",
             .body = GameStateData::Current().GetKind().GetGiveUpWarning(),
             .negativeCallback = Callback<>(this, &BattlePauseController::OnClickExit),
             .buttonText = "!!BUTTON_STAY",
             .noButtonText = "!!BUTTON_GIVE_UP"});
    }

    void OnClickExit() {
        CloseScreen();
        if (const Ref<FightController> fight = FightController::Instance()) fight->GiveUp();
    }

    Ref<Slider> mSliderMusic, mSliderSFX;

    SimplePopupController::Handle question;
    double pauseStartTime = 0;
};

}  // namespace

SCREEN("battle_pause_popup", BattlePauseController, FightScreens::MakeSample);
