/*
 * Shows the number of the player's next level on a button and leads from there into the battle. A
 * press sets the level's data and opens the power-up popup. The answer "OK" starts `Play`, which
 * stores the choice in `TempPlayer`, covers the screen with the slide show and loads the battle
 * scene.
 */
#include "app/session/SessionManager.h"
#include "battle/GameStateData.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/controller/TempPlayer.h"
#include "core/gates/FeatureSwitches.h"
#include "devtools/screens/TempPowerupPopup.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "frontend/loading/SlideShowController.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "tutorial/tables/TipsData.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr float shortestLoading = 2;

/// Until the program ends, the boosters of all levels are the power-ups that are counted on the device.
void UseDevicePowerups() {
    if (!FeatureSwitches::Boosts_Active()) return;
    GameSegmentationManager& segment = GameSegmentationManager::Instance();
    // The list of gates is set as a whole, so the new gate is added to a copy of the present ones.
    // Setting it alone would drop the others.
    GameSegmentationManager::Names gates = segment.FeatureGates;
    gates.emplace_back("!consumable_boosts");
    segment.SetFeatureGates(std::move(gates), true);
    // Boosters that were chosen earlier must not come into the level beside the device's
    // power-ups.
    GRResourceData::Current().SelectedPreMatchConsumabelIDs.clear();
}

/// The start screen of the board's prototype: it leads through the choice of power-ups to the player's next level.
class PrototypeStartScreen : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, startButton);
        ACTIONS(f, OnClickStart);
    }

    void Setup() override {
        // Levels are counted from 0 but shown from 1, with two digits: 4 becomes "Level 05".
        startButton->GetComponentInChildren<Plate>()->SetCaption(
            fmt::format("Level {:02}", GRPlayerData::Current().currentLevel + 1));
    }

private:
    void OnClickStart() {
        // While `Play` is running, further presses are ignored, so the level cannot be started
        // twice.
        if (!SessionManager::IsReady() || leaving.IsActive()) return;
        // This comes before `ShowPopup`, which takes the goals it shows from the current level
        // data.
        GameStateData::Current().SetCurrentLevelData(GRPlayerData::Current().currentLevel);
        const Ref<TempPowerupPopup> popup = TempPowerupPopup::Instance();
        popup->Setup(true);
        popup->ShowPopup("Select powerups:", {"OK", "Cancel"}, {this, [this](int answer) {
                                                                    if (answer == 0) leaving = StartRoutine(Play());
                                                                }});
    }

    Routine Play() {
        // The lock lives in the routine, so input stays blocked until the routine ends.
        const InputLock::Hold lock;
        TempPlayer::Instance().selectedPreGamePowerupIDs = TempPowerupPopup::Instance()->GetSelectedPowerupIDs();
        TempPlayer::Instance().Save();
        UseDevicePowerups();
        SlideShowController::Start(TipsType::Common);
        // The scene changes only after the slides have had time to cover the screen.
        co_await RealSeconds(SlideShowController::coverSeconds);
        GRGame::LoadBattleScene(shortestLoading);
    }

    Ref<Button> startButton;
    RoutineHandle leaving;
};

// `Setup` reads the player's level, so the sample player has to be there first.
ScreenInfo MakeSample() {
    MakeSamplePlayer();
    return {};
}

SCREEN("prototype_start", PrototypeStartScreen, MakeSample);

}  // namespace
