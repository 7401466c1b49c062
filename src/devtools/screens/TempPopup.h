#pragma once

#include "core/QelSingleton.h"
#include "devtools/screens/DeveloperPrompt.h"

/// The plain question of the developers' tools. Its texts are not translated.
class TempPopup : public QelSingleton<TempPopup> {
public:
    void Describe(Fields& f) override;

    /// Replaces a question that is still open, whose answer is then dropped. See `DeveloperPrompt::Show`.
    void ShowPopup(std::string message, const std::vector<std::string>& answers, Callback<int> answered = {},
                   const std::optional<DeveloperPrompt::Input>& input = {});
    void HidePopup() { prompt->Hide(); }
    bool IsShown() const { return prompt->GetObject().IsActiveSelf(); }
    std::string GetInputString() const { return prompt->GetInputString(); }

private:
    Ref<DeveloperPrompt> prompt;
};
