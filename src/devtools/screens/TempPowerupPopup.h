#pragma once

#include <set>

#include "core/QelSingleton.h"
#include "devtools/screens/DeveloperPrompt.h"

class GoalRow;
class Label;
class UiPowerSelectItem;

/// The prototype start screen's question before a level: a message, the power-ups of `TempPlayer` to choose from, up
/// to three answers and an optional text field. It stands outside the screen stack.
class TempPowerupPopup : public QelSingleton<TempPowerupPopup> {
public:
    void Describe(Fields& f) override;

    /// Lists the power-ups with their counts. With `updateSelection`, it takes the choice from `TempPlayer` too.
    void Setup(bool updateSelection);
    /// `answered` hears the place of the chosen answer among `answers`, once the popup has hidden itself.
    void ShowPopup(std::string message, const std::vector<std::string>& answers, Callback<int> answered,
                   const std::optional<DeveloperPrompt::Input>& input = {});
    void HidePopup() { prompt->Hide(); }

    std::string GetInputString() const { return prompt->GetInputString(); }
    /// They are in the order of their plates.
    std::vector<std::string> GetSelectedPowerupIDs() const;

private:
    void OnPowerupButtonPressed(Ref<UiPowerSelectItem> item);

    Ref<DeveloperPrompt> prompt;
    Ref<Label> levelText;
    Ref<GoalRow> goalIcons;
    std::array<Ref<UiPowerSelectItem>, 4> powerupButtons;

    std::set<std::string> selected;
};
