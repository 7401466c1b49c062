#include "core/json/TextValues.h"
#include "engine/network/Browser.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "services/analytics/CommonEvents.h"
#include "services/platform/IAgeGate.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr int highestAge = 120;

/// Refuses a digit that would make an age that nobody has.
char32_t KeepAge(std::string_view written, size_t place, char32_t typed) {
    if (typed < U'0' || typed > U'9') return 0;
    std::string age(written);
    age.insert(place, 1, static_cast<char>(typed));
    return age.front() != '0' && QZUtils::ParseInvariantDefault<int>(age) <= highestAge ? typed : 0;
}

/// Asks for the player's age, on plates or the keyboard. Unless its parameter "showCloseButton" is true, it stays until
/// he has answered.
class AgeGateController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, ageInputField, okButton);
        ACTIONS(f, OnClickNumber, OnClickBackspace, OnClickOkay, OnClickPrivacyPolicy, OnClickTOS);
    }

    void Setup() override {
        ageInputField->validator = KeepAge;
        ageInputField->onSubmit.Connect(this, [this](const std::string&) { OnClickOkay(); });
    }

    Routine PushRoutine(ScreenInfo info) override {
        showCloseButton = info.TryGet<bool>("showCloseButton");
        ageInputField->SetText("");
        co_await PopupContentScreen::PushRoutine(info);
    }

    void OnFrame() override { okButton->SetInteractable(!ageInputField->GetText().empty()); }

    void Back() override {
        if (showCloseButton) PopupContentScreen::Back();
    }

private:
    void OnClickNumber(int digit) { ageInputField->SetText(ageInputField->GetText() + std::to_string(digit)); }
    void OnClickBackspace() {
        const std::string& text = ageInputField->GetText();
        ageInputField->SetText(text.substr(0, std::max<size_t>(text.size(), 1) - 1));
    }

    void OnClickOkay() {
        const std::optional<int> age = QZUtils::TryParseInvariant<int>(ageInputField->GetText());
        if (!age || IsClosing()) return;
        IAgeGate& gate = Neighbour<IAgeGate>();
        gate.MarkPlayerByAge(*age);
        CloseScreen();
        if (Neighbour<ITutorial>().IsStateActive("AgeGate")) Neighbour<ITutorial>().AdvanceTutorialState();
        Analytics::TrackAgeGate(gate.IsPlayerUnderage());
    }

    void OnClickPrivacyPolicy() { OpenInBrowser(GameSegmentationManager::Instance().PrivacyPolicyChildren()); }
    void OnClickTOS() { OpenInBrowser(GameSegmentationManager::Instance().TermsOfService()); }

    Ref<InputField> ageInputField;
    Ref<Button> okButton;
};

}  // namespace

SCREEN("frontEnd_ageGate", AgeGateController);
