/*
 * Asks one question at a time. `Show` fills the widgets and keeps the callback; a button, a key or
 * the submitted text field then leads to `OnButtonPressed`, which hides the prompt and passes the
 * answer on.
 */
#include "devtools/screens/DeveloperPrompt.h"

#include "engine/input/Input.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"

COMPONENT(DeveloperPrompt);

void DeveloperPrompt::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, text, buttons, inputField);
    ACTIONS(f, OnButtonPressed);
}

void DeveloperPrompt::OnCreate() {
    inputField->onSubmit.Connect(this,
                                 [this](const std::string&) { OnButtonPressed(static_cast<int>(defaultButtonIndex)); });
}

void DeveloperPrompt::Show(std::string message, const std::vector<std::string>& answers, Callback<int> answered,
                           const std::optional<Input>& input) {
    callback = std::move(answered);
    // Answers without a button are left out: of four answers three are shown, and the back key
    // then gives index 2.
    answerCount = std::min(answers.size(), buttons.size());
    defaultButtonIndex = input ? input->defaultButtonIndex : 0;
    isReady = false;
    GetObject().SetActive(true);
    text->SetText(std::move(message));
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->GetObject().SetActive(i < answerCount);
        if (i < answerCount) buttons[i]->GetComponentInChildren<Plate>()->SetCaption(answers[i]);
    }
    inputField->GetObject().SetActive(input.has_value());
    if (!input) return;
    inputField->SetContentType(input->contentType);
    inputField->SetCharacterLimit(input->characterLimit);
    inputField->SetText(input->defaultText);
    inputField->Focus();
}

void DeveloperPrompt::OnFrame() {
    // `exchange` returns the old value, so the first frame after `Show` only sets the flag.
    if (!std::exchange(isReady, true) || answerCount == 0) return;
    auto& keys = GetInput();
    if (keys.WasKeyPressed(Key::Enter)) {
        keys.UseUpKey(Key::Enter);
        OnButtonPressed(static_cast<int>(defaultButtonIndex));
    } else if (keys.WasKeyPressed(Key::Back)) {
        keys.UseUpKey(Key::Back);
        OnButtonPressed(static_cast<int>(answerCount) - 1);
    }
}

void DeveloperPrompt::OnButtonPressed(int index) {
    // Enter can arrive twice, from the text field and from `OnFrame`. The second call finds the
    // prompt hidden and does nothing.
    if (!GetObject().IsActiveSelf()) return;
    Hide();
    // The callback leaves its member before it runs, so it can call `Show` and set the next one.
    std::exchange(callback, {})(index);
}
