#include "devtools/screens/TempPowerupPopup.h"

#include "battle/level/controller/TempPlayer.h"
#include "battle/level/rules/tables/PowerupData.h"
#include "battle/level/tiles/GoalRow.h"
#include "battle/level/tiles/UiPowerSelect.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillSample(TempPowerupPopup& popup) {
    MakeSamplePlayer();
    GameStateData::Current().SetCurrentLevelData(0);
    popup.Setup(true);
    popup.ShowPopup("Select powerups:", {"OK", "Cancel"}, {}, TempPowerupPopup::Input{"Level 1"});
}

}  // namespace

SCREEN("temp_powerup_popup", TempPowerupPopup, FillSample);

void TempPowerupPopup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, panel, text, levelText, goalIcons, powerupButtons, buttons, inputField);
    ACTIONS(f, OnButtonPressed, OnEditEnd, OnPowerupButtonPressed);
}

void TempPowerupPopup::Setup(bool updateSelection) {
    const TempPlayer& store = TempPlayer::Instance();
    std::vector<std::string> ids = store.GetPreGamePowerupIDs();
    std::erase_if(ids, [](const std::string& id) { return !PowerupDataManager::Instance().GetData(id, AllowNull); });
    if (updateSelection) selected.clear();
    for (size_t slot = 0; slot < powerupButtons.size(); ++slot) {
        UiPowerSelectItem& item = *powerupButtons[slot];
        item.GetObject().SetActive(slot < ids.size());
        item.PowerId = slot < ids.size() ? ids[slot] : "";
        if (item.PowerId.empty()) continue;
        const int count = store.GetPowerupCount(item.PowerId);
        if (updateSelection && count > 0 && store.IsPreGamePowerupSelected(item.PowerId)) selected.insert(item.PowerId);
        item.Show(count, selected.contains(item.PowerId));
    }
}

void TempPowerupPopup::ShowPopup(std::string message, const std::vector<std::string>& answers, Callback<int> answered,
                                 const std::optional<Input>& input) {
    callback = std::move(answered);
    panel->SetActive(true);
    text->SetText(std::move(message));
    levelText->SetText(
        fmt::format("{} {:02}", QelLocalization::Get("Level"), GRPlayerData::Current().currentLevel + 1));
    goalIcons->ShowTargets(GameStateData::Current().CurrentLevelData);
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->GetObject().SetActive(i < answers.size());
        if (i < answers.size()) buttons[i]->GetComponentInChildren<Plate>()->SetCaption(answers[i]);
    }
    inputField->GetObject().SetActive(input.has_value());
    if (!input) return;
    defaultButtonIndex = input->defaultButtonIndex;
    inputField->SetContentType(input->contentType);
    inputField->SetCharacterLimit(input->characterLimit);
    inputField->SetText(input->defaultText);
    inputField->Focus();
}

void TempPowerupPopup::HidePopup() {
    panel->SetActive(false);
}

std::vector<std::string> TempPowerupPopup::GetSelectedPowerupIDs() const {
    std::vector<std::string> ids;
    for (const Ref<UiPowerSelectItem> item : powerupButtons) {
        if (selected.contains(item->PowerId)) ids.push_back(item->PowerId);
    }
    return ids;
}

void TempPowerupPopup::OnButtonPressed(int index) {
    if (!panel->IsActiveSelf()) return;
    HidePopup();
    std::exchange(callback, {})(index);
}

void TempPowerupPopup::OnEditEnd() {
    if (defaultButtonIndex < buttons.size() && buttons[defaultButtonIndex]->GetObject().IsActiveSelf())
        OnButtonPressed(static_cast<int>(defaultButtonIndex));
}

void TempPowerupPopup::OnPowerupButtonPressed(Ref<UiPowerSelectItem> item) {
    if (TempPlayer::Instance().GetPowerupCount(item->PowerId) < 1) return;
    if (!selected.erase(item->PowerId)) selected.insert(item->PowerId);
    Setup(false);
}
