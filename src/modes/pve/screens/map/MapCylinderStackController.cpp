/*
 * Hosts the league's map as a screen on the stack. PushRoutine loads the map's package and fills
 * the map before the base class pushes the screen, and PostPush closes it again if there was no
 * map to fill. Gaining focus refreshes the map and resumes its presentations; losing focus stops
 * them. Changes of quest and difficulty are written back to the screen's parameters along the way.
 */
#include "engine/templates/Fields.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/rules/LeagueManager.h"
#include "modes/pve/screens/ModeSelectPVEController.h"
#include "modes/pve/screens/map/MapCylinderController.h"
#include "modes/pve/screens/map/MapCylinderNodeScript.h"
#include "modes/pve/screens/map/MapCylinderSpinWithMouse.h"
#include "modes/pve/screens/map/MapPackage.h"
#include "modes/pve/screens/map/MapPresentations.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/DifficultyStrip.h"
#include "net/api/YKWaitIndicator.h"
#include "profile/SamplePlayer.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/StackBaseController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The screen of a league's map. It takes "MenuType" and "League", and may get "TargetQuest" and "Difficulty". It keeps
/// the last two up to date, because a battle returns to it with the same parameters.
class MapCylinderStackController : public StackBaseController {
public:
    void Describe(Fields& f) override {
        StackBaseController::Describe(f);
        FIELDS(f, map);
    }

    void Setup() override { map->strip->onDifficultyChosen = {this, &MapCylinderStackController::ResetDifficulty}; }

    Routine PushRoutine(ScreenInfo info) override {
        const LeagueData& league = *info.Get<const LeagueData*>("League");
        screenTitle = league.Name;
        ModeSelectPVEController::SetFocusLeague(league);
        const ITutorial& tutorial = Neighbour<ITutorial>();
        map->CylinderSpinScript->useTouchInput = tutorial.IsFTUEComplete() || tutorial.IsBlockComplete("Fight4");
        // Populate looks up the same layout, at difficulty 0, and finds the package by its theme,
        // so the loading has to be finished before it is called. Without a layout nothing is
        // loaded, and Populate leaves the map empty.
        if (const MapNodeTemplateData* layout = LeagueManager::GetLeagueMapTemplateData(league.ID, 0)) {
            const Hold waitIndicator = YKWaitIndicator::Instance()->Show();
            co_await MapPackage::Load(layout->BGTheme);
        }
        map->Populate(league, info.TryGet<int>("Difficulty"), info.TryGet<const QuestData*>("TargetQuest"));
        Neighbour<IBottomBar>().HideMenuIfShowing();
        co_await StackBaseController::PushRoutine(info);
    }

    void PostPush() override {
        StackBaseController::PostPush();
        // A null CurrentLeague means that Populate found no layout. The message waits until now,
        // when the screen has been pushed and can be closed.
        if (map->CurrentLeague) return;
        SimplePopupController::Instance()->ShowMessage(screenTitle, "!!MAP_MISSING");
        CloseScreen();
    }

    void OnFocus() override {
        Neighbour<IBottomBar>().HideMenuIfShowing();
        map->Repopulate();
        StackBaseController::OnFocus();
    }

    void OnLostFocus() override {
        map->presentations->Stop();
        // Without a selection the earlier target stays in the parameters.
        if (map->ClickedTile) Remember("TargetQuest", map->ClickedTile->MapNodeData->quest);
        StackBaseController::OnLostFocus();
    }

private:
    void ResetDifficulty(int difficulty) {
        Remember("Difficulty", difficulty);
        // A quest has a difficulty of its own, so the old target does not fit the new one; the map
        // then selects the furthest quest. The type is spelled out because a bare nullptr would be
        // stored as std::nullptr_t, not as the pointer that PushRoutine asks for.
        Remember<const QuestData*>("TargetQuest", nullptr);
        map->Populate(*map->CurrentLeague, difficulty, nullptr);
    }

    template <class T>
    void Remember(std::string_view key, T value) {
        ScreenInfo info = GetInfoParam();
        if (info.KeyExists(key)) return info.Replace(key, value);
        info.Add(key, value);
    }

    Ref<MapCylinderController> map;
};

ScreenInfo MakeMapCylinderStackSample() {
    MakeSamplePlayer();
    const LeagueData* league = LeagueDataManager::Instance().GetData("League_Book_1_B");
    // One quest on record gives the sample some progress to show.
    Campaign::Progress().AddQuestToCompList(0, league->GetQuests(0).front(), 2);
    return ScreenInfo().Add("MenuType", MenuType::PVECylinderMap).Add("League", league);
}

}  // namespace

SCREEN("frontEnd_cylinder", MapCylinderStackController, MakeMapCylinderStackSample);
