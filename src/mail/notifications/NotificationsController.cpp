#include "engine/templates/Fields.h"
#include "engine/widgets/Toggle.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using enum DisableNotificationType;

/// The kinds of reminder that the player can switch off, in the order of the switches. A switch may stand for several.
const std::vector<std::vector<DisableNotificationType>> kindsBySwitch{{HealthMax},
                                                                      {FreeLoot, CashContractBagReady},
                                                                      {RBE, NewToC, NewLTE, WinStreaks},
                                                                      {SeasonStore, PiggyBank, AdsTheater},
                                                                      {Inactive, NewLevels, NoHealthShare}};

/// The player's choice of what the game reminds him of while it is in the background.
class NotificationsController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, allToggle, toggles);
        ACTIONS(f, OnToggle, OnToggleAll);
    }

    Routine PushRoutine(ScreenInfo info) override {
        ShowToggles();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    static std::set<DisableNotificationType>& GetDisabled() {
        return GRPlayerData::Current().Settings.disableNotifications;
    }

    void ShowToggles() {
        for (size_t i = 0; i < toggles.size(); ++i)
            toggles[i]->SetOnWithoutNotify(!GetDisabled().contains(kindsBySwitch[i].front()));
        allToggle->SetOnWithoutNotify(std::ranges::any_of(toggles, [](Ref<Toggle> toggle) { return toggle->IsOn(); }));
    }

    void Switch(int index, bool isOn) {
        for (const DisableNotificationType kind : kindsBySwitch[index]) {
            if (isOn) GetDisabled().erase(kind);
            if (!isOn) GetDisabled().insert(kind);
        }
        PlayerInfoScript::SaveGR();
    }

    void OnToggle(int index) {
        Switch(index, toggles[index]->IsOn());
        ShowToggles();
    }

    void OnToggleAll(bool isOn) {
        for (int i = 0; i < std::ssize(toggles); ++i) Switch(i, isOn);
        ShowToggles();
    }

    Ref<Toggle> allToggle;
    std::vector<Ref<Toggle>> toggles;
};

ScreenInfo MakeSample() {
    MakeSamplePlayer();
    return {};
}

}  // namespace

SCREEN("frontEnd_notifications", NotificationsController, MakeSample);
