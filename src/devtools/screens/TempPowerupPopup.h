#pragma once

#include <array>
#include <set>

#include "core/QelSingleton.h"
#include "engine/widgets/InputField.h"

class Button;
class GoalRow;
class Label;
class UiPowerSelectItem;

/// The prototype start screen's question before a level: a message, the power-ups of `TempPlayer` to choose from, up
/// to three answers and an optional text field. It stands outside the screen stack.
class TempPowerupPopup : public QelSingleton<TempPowerupPopup> {
public:
    struct Input {
        std::string defaultText = {};
        /// Ending the edit gives this answer.
        size_t defaultButtonIndex = 0;
        InputField::ContentType contentType = InputField::ContentType::Standard;
        int characterLimit = 0;
    };

    void Describe(Fields& f) override;

    /// Lists the power-ups with their counts. With `updateSelection`, it takes the choice from `TempPlayer` too.
    void Setup(bool updateSelection);
    /// `answered` hears the place of the chosen answer among `answers`, once the popup has hidden itself.
    void ShowPopup(std::string message, const std::vector<std::string>& answers, Callback<int> answered,
                   const std::optional<Input>& input = {});
    void HidePopup();

    std::string GetInputString() const { return inputField->GetText(); }
    /// They are in the order of their plates.
    std::vector<std::string> GetSelectedPowerupIDs() const;

private:
    void OnButtonPressed(int index);
    void OnEditEnd();
    void OnPowerupButtonPressed(Ref<UiPowerSelectItem> item);

    Ref<SceneObject> panel;
    Ref<Label> text;
    Ref<Label> levelText;
    Ref<GoalRow> goalIcons;
    std::array<Ref<UiPowerSelectItem>, 4> powerupButtons;
    std::array<Ref<Button>, 3> buttons;
    Ref<InputField> inputField;

    std::set<std::string> selected;
    Callback<int> callback;
    size_t defaultButtonIndex = 0;
};
