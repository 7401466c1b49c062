/*
 * Hands the question to its `DeveloperPrompt`, which keeps the callback and all the state. The
 * sample shows a question with a text field that is already filled in, and its answer goes
 * nowhere.
 */
#include "devtools/screens/TempPopup.h"

#include "engine/templates/Fields.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillTempPopupSample(TempPopup& popup) {
    popup.ShowPopup("What is the level called?", {"Save", "Cancel"}, {}, DeveloperPrompt::Input{"Dust storm"});
}

}  // namespace

SCREEN("temp_popup", TempPopup, FillTempPopupSample);

void TempPopup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, prompt);
}

void TempPopup::ShowPopup(std::string message, const std::vector<std::string>& answers, Callback<int> answered,
                          const std::optional<DeveloperPrompt::Input>& input) {
    prompt->Show(std::move(message), answers, std::move(answered), input);
}
