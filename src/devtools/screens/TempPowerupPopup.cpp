/*
 * Lets the player pick power-ups while a `DeveloperPrompt` asks the question and takes the answer.
 * `Setup` fills the plates from `TempPlayer`, and a press on a plate changes the choice and fills
 * them again. The choice stays in this popup until the caller fetches it with
 * `GetSelectedPowerupIDs` and stores it.
 */
#include "devtools/screens/TempPowerupPopup.h"

#include "battle/level/controller/TempPlayer.h"
#include "battle/level/rules/tables/PowerupData.h"
#include "battle/level/tiles/GoalRow.h"
#include "battle/level/tiles/UiPowerSelect.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillSample(TempPowerupPopup& popup) {
    MakeSamplePlayer();
    // `ShowPopup` shows the goals of the current level, so a level has to be set before it.
    GameStateData::Current().SetCurrentLevelData(0);
    popup.Setup(true);
    popup.ShowPopup("Select powerups:", {"OK", "Cancel"}, {}, DeveloperPrompt::Input{"Level 1"});
}

}  // namespace

SCREEN("temp_powerup_popup", TempPowerupPopup, FillSample);

void TempPowerupPopup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, prompt, levelText, goalIcons, powerupButtons);
    ACTIONS(f, OnPowerupButtonPressed);
}

void TempPowerupPopup::Setup(bool updateSelection) {
    const TempPlayer& store = TempPlayer::Instance();
    std::vector<std::string> ids = store.GetPreGamePowerupIDs();
    // Ids that the table does not know go first, so that no gap is left: if the second of three is
    // unknown, the others fill plates 0 and 1.
    std::erase_if(ids, [](const std::string& id) { return !PowerupDataManager::Instance().GetData(id, AllowNull); });
    if (updateSelection) selected.clear();
    for (size_t slot = 0; slot < powerupButtons.size(); ++slot) {
        UiPowerSelectItem& item = *powerupButtons[slot];
        item.GetObject().SetActive(slot < ids.size());
        // A hidden plate loses its id, or it could still count as selected with the one from an
        // earlier call.
        item.PowerId = slot < ids.size() ? ids[slot] : "";
        if (item.PowerId.empty()) continue;
        const int count = store.GetPowerupCount(item.PowerId);
        // A power-up that has run out is not taken over, even if `TempPlayer` still has it
        // selected.
        if (updateSelection && count > 0 && store.IsPreGamePowerupSelected(item.PowerId)) selected.insert(item.PowerId);
        item.Show(count, selected.contains(item.PowerId));
    }
}

void TempPowerupPopup::ShowPopup(std::string message, const std::vector<std::string>& answers, Callback<int> answered,
                                 const std::optional<DeveloperPrompt::Input>& input) {
    prompt->Show(std::move(message), answers, std::move(answered), input);
    levelText->SetText(
        fmt::format("{} {:02}", QelLocalization::Get("Level"), GRPlayerData::Current().currentLevel + 1));
    goalIcons->ShowTargets(GameStateData::Current().CurrentLevelData);
}

std::vector<std::string> TempPowerupPopup::GetSelectedPowerupIDs() const {
    std::vector<std::string> ids;
    for (const Ref<UiPowerSelectItem> item : powerupButtons) {
        if (selected.contains(item->PowerId)) ids.push_back(item->PowerId);
    }
    return ids;
}

void TempPowerupPopup::OnPowerupButtonPressed(Ref<UiPowerSelectItem> item) {
    if (TempPlayer::Instance().GetPowerupCount(item->PowerId) < 1) return;
    // `erase` returns how many entries it removed. With 1 the power-up was chosen and now is not;
    // with 0 it is added.
    if (!selected.erase(item->PowerId)) selected.insert(item->PowerId);
    // Only the plates are refreshed. With `true`, the choice in `TempPlayer` would replace the one
    // just made.
    Setup(false);
}
