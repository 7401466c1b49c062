#pragma once

#include <array>

#include "engine/base/Callback.h"
#include "engine/widgets/InputField.h"

class Button;
class Label;

/// What the developers' popups share: a message, up to three answers and an optional text field. It stands outside the
/// screen stack. Enter gives the default answer, and the back key the last one.
class DeveloperPrompt : public Component {
public:
    /// It uses up its keys before the screens below hear of them.
    static constexpr int executionOrder = -10;

    struct Input {
        std::string defaultText = {};
        /// Enter gives this answer.
        size_t defaultButtonIndex = 0;
        InputField::ContentType contentType = InputField::ContentType::Standard;
        int characterLimit = 0;
    };

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    /// `answered` hears the place of the chosen answer among `answers`, once the prompt has hidden itself.
    void Show(std::string message, const std::vector<std::string>& answers, Callback<int> answered,
              const std::optional<Input>& input = {});
    void Hide() { GetObject().SetActive(false); }
    std::string GetInputString() const { return inputField->GetText(); }

private:
    void OnButtonPressed(int index);

    Ref<Label> text;
    std::array<Ref<Button>, 3> buttons;
    Ref<InputField> inputField;

    Callback<int> callback;
    size_t answerCount = 0;
    size_t defaultButtonIndex = 0;
    /// The key that opened the prompt must not answer it.
    bool isReady = false;
};
