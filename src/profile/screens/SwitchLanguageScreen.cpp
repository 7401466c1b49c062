/*
 * Offers one toggle for each language and restarts the game in the chosen one. Setup builds the
 * toggles, and PushRoutine marks the current language before the popup opens. OK closes the screen
 * if nothing has changed, and otherwise asks first. A yes starts the reload routine, and a no puts
 * the mark back on the current language.
 */
#include "app/session/SessionManager.h"
#include "core/language/Language.h"
#include "core/text/FillText.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

// The switch waits until the old session has gone, because its scene's labels would look for texts that are not
// downloaded yet.
Routine ReloadIn(LanguageCode language) {
    // The reference is taken before the reload starts, so it still means the old session. It turns
    // empty when that session is destroyed, which is what the wait below looks for.
    const Ref<SessionManager> oldSession = SessionManager::Instance();
    SceneFlowManager::ReloadGame();
    co_await Until([oldSession] { return !oldSession; });
    Language::ChooseLanguage(language);
}

/// Lets the player pick the game's language. Screens keep the texts that they were built with, so a switch reloads
/// the app.
class SwitchLanguageScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, toggleGroup, toggleTemplate);
        ACTIONS(f, OnClickOK);
    }

    void Setup() override {
        for (const LanguageCode code : Language::GetLanguages()) {
            const Ref<Toggle> toggle = toggleTemplate.Instantiate(toggleGroup->GetObject());
            toggle->GetObject().GetComponentInChildren<Label>()->SetText(Language::GetLanguageName(code));
            toggles[code] = toggle;
        }
    }

    Routine PushRoutine(ScreenInfo info) override {
        SelectCurrentLanguage();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    // This serves both the opening of the screen and the refusal of the prompt. The current
    // language must be among those that Setup went through, because `at` throws for a missing one.
    void SelectCurrentLanguage() { toggles.at(Language::CurrentLanguage())->SetOn(true); }

    LanguageCode GetSelectedLanguage() const {
        for (const auto& [code, toggle] : toggles) {
            if (toggle->IsOn()) return code;
        }
        // With no toggle on, the current language counts as selected, so OK just closes the
        // screen.
        return Language::CurrentLanguage();
    }

    void OnClickOK() {
        const LanguageCode selected = GetSelectedLanguage();
        if (selected == Language::CurrentLanguage()) return CloseScreen();
        SimplePopupController::Instance()->ShowPrompt(
            "!!LANGUAGE_RELOAD_TITLE", FillText("!!LANGUAGE_RELOAD_BODY", {Language::GetLanguageName(selected)}),
            Callback<>(this, &SwitchLanguageScreen::ApplyNewLanguage),
            Callback<>(this, &SwitchLanguageScreen::SelectCurrentLanguage));
    }

    // The selection is read again when the player agrees. The routine takes it by value and runs
    // from World, as it has to go on while the old session is taken down.
    void ApplyNewLanguage() { World::StartRoutine(ReloadIn(GetSelectedLanguage())); }

    Ref<ToggleGroup> toggleGroup;
    TemplateRef<Toggle> toggleTemplate;

    std::map<LanguageCode, Ref<Toggle>> toggles;
};

}  // namespace

SCREEN("frontEnd_switchLanguage", SwitchLanguageScreen);
