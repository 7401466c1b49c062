/*
 * Fills two toggles from the current settings and acts on them only when the player presses OK.
 * The frame rate is saved first and without a question, then the quality is compared with what is
 * in force, and only a difference leads to a popup.
 */
#include "engine/templates/Fields.h"
#include "engine/widgets/Toggle.h"
#include "frontend/settings/FrameRateSetting.h"
#include "resources/quality/QelLODManager.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Lets the player save power. The frame rate changes at once; another quality reloads the app, so it asks first.
class PowerOptionsScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, lowFrameRate, lowQuality);
        ACTIONS(f, OnClickOK);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // Both toggles are set before the base class brings the screen in, so it never appears
        // with stale values.
        lowFrameRate->SetOn(FrameRateSetting::IsLow());
        lowQuality->SetOn(QelLODManager::IsLowEndForced());
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void OnClickOK() {
        FrameRateSetting::SetLow(lowFrameRate->IsOn());
        const bool wantsLow = lowQuality->IsOn();
        // An unchanged quality needs no reload, so the screen just closes.
        if (wantsLow == QelLODManager::IsLowEndForced()) return CloseScreen();

        SimplePopupController& popups = *SimplePopupController::Instance();
        const Callback<> close(this, &PowerOptionsScreen::CloseScreen);
        // A weak device uses low quality even when it is not forced, so switching the force off
        // would change nothing. The player is told so, and the setting stays as it was.
        if (!wantsLow && QelLODManager::IsDeviceLowEnd()) {
            popups.ShowMessage("!!POWER_NO_EFFECT", "!!POWER_NO_EFFECT_DESC", close);
        } else {
            // Refusing closes the screen too, but the new frame rate stays.
            popups.ShowPrompt("!!POWER_RELOAD_TITLE", wantsLow ? "!!POWER_RELOAD_LOW" : "!!POWER_RELOAD_HIGH",
                              Callback<>(this, &PowerOptionsScreen::ApplyQuality), close);
        }
    }

    void ApplyQuality() {
        // The choice has to be stored before the reload, which starts the game with it.
        QelLODManager::SetLowEndForced(lowQuality->IsOn());
        SceneFlowManager::ReloadGame();
    }

    Ref<Toggle> lowFrameRate;
    Ref<Toggle> lowQuality;
};

}  // namespace

SCREEN("frontEnd_powerOptions", PowerOptionsScreen);
