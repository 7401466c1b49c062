#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/MenuScreens.h"
#include "modes/events/EventSamples.h"
#include "modes/events/RBEManager.h"
#include "modes/events/tiles/MissionTileController.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

/// The order of the tabs; the last one stands in for the first during the first-time flow.
enum class MissionTab { Missions, Achievements, FTUE_Achievements };

std::vector<MissionTileCell> CollectActiveMissions(RBEEventType type) {
    std::vector<MissionTileCell> cells;
    for (const RBEEventPtr& event : RBEManager::Instance()->GetEvents(type))
        cells.emplace_back(event, RBEManager::Instance()->GetRBEUser(event->ID));
    std::ranges::stable_sort(cells, {}, [](const MissionTileCell& cell) {
        return std::tuple(cell.IsComplete(), -cell.Event->ListPriority, !cell.IsClaimable());
    });
    return cells;
}

int CountClaimableRewards(const std::vector<MissionTileCell>& cells) {
    int count = 0;
    for (const MissionTileCell& cell : cells) {
        if (cell.IsClaimable()) count += static_cast<int>(cell.Progress->ClaimableMilestones.size());
    }
    return count;
}

/// The missions of the day and the achievements. The mission that counts the others comes first.
class MissionMainController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, tabManager, list, val_TopCounter, resetTimer, infoButton);
        ACTIONS(f, OnClickInfo);
    }

    Routine PushRoutine(ScreenInfo info) override {
        tabManager->onTabShown.Connect(this, [this](int index) {
            tab = static_cast<MissionTab>(index);
            ShowList();
        });
        const bool hasMission = CountClaimableRewards(CollectActiveMissions(RBEEventType::Mission)) > 0;
        const bool hasAchievement = CountClaimableRewards(CollectActiveMissions(RBEEventType::Achievement)) > 0;
        if (!hasMission && hasAchievement) tab = MissionTab::Achievements;
        tabManager->SetDefaultOnTab(tab == MissionTab::Achievements ? 1 : 0);
        RBEManager::Instance()->RBEDataUpdated.Connect(this, &MissionMainController::ShowList);
        ShowList();
        co_await UIScreen::PushRoutine(info);
    }

private:
    static bool IsFTUE_AchievementAvailable() {
        const auto cells = CollectActiveMissions(RBEEventType::FTUE_Achievement);
        return !Neighbour<ITutorial>().IsFTUEComplete() &&
               !std::ranges::all_of(cells, std::mem_fn(&MissionTileCell::IsComplete));
    }

    /// The first-time flow lets its missions look as its story has come.
    static void OverwriteFTUEMissions(std::vector<MissionTileCell>& cells) {
        const ITutorial& tutorial = Neighbour<ITutorial>();
        const bool isLevelUpDone = tutorial.IsTutorialComplete("Meta2_v2_LevelupDone");
        for (MissionTileCell& cell : cells) {
            const bool isFirstWin = cell.Event->ID == "FTUE0_WinBattle";
            const bool isLevelUp = cell.Event->ID == "FTUE1_LevelUp";
            if (tutorial.IsBlockActive("Meta2_v2")) {
                if (isLevelUpDone ? isLevelUp : isFirstWin) cell.SetForceClaimableFlag();
                if (isLevelUpDone && isFirstWin) cell.SetForceClaimedFlag();
            } else if (tutorial.IsBlockActive("Meta1_v2") && isFirstWin) {
                cell.SetForceNotCompleteFlag();
            }
        }
    }

    void ShowList() {
        const bool isFirstTime = tab == MissionTab::Missions && IsFTUE_AchievementAvailable();
        const RBEEventType type = isFirstTime                       ? RBEEventType::FTUE_Achievement
                                  : tab == MissionTab::Achievements ? RBEEventType::Achievement
                                                                    : RBEEventType::Mission;
        std::vector<MissionTileCell> cells = CollectActiveMissions(type);
        if (isFirstTime) OverwriteFTUEMissions(cells);
        list->Show<MissionTileController>(cells, &MissionTileController::Populate);

        const bool isAchievements = type == RBEEventType::Achievement;
        val_TopCounter->GetObject().SetActive(isAchievements);
        resetTimer->GetObject().SetActive(type == RBEEventType::Mission);
        isAchievements ? ShowAchievementsCount(cells) : resetTimer->Start(RBEManager::Instance()->GetNextResetTime());
        tabManager->SetStackCount(
            0, CountClaimableRewards(isAchievements ? CollectActiveMissions(RBEEventType::Mission) : cells));
        tabManager->SetStackCount(1, CountClaimableRewards(CollectActiveMissions(RBEEventType::Achievement)));
    }

    void ShowAchievementsCount(const std::vector<MissionTileCell>& cells) {
        int reached = 0, total = 0;
        for (const MissionTileCell& cell : cells) {
            reached += cell.GetReachedMilestoneCount();
            total += cell.GetTotalMilestoneCount();
        }
        val_TopCounter->SetText(FillText("!!ACHIEVEMENTS_COMPLETED", {{"count", reached}, {"total", total}}));
    }

    void OnClickInfo() { ToolTip::Explain(*infoButton, "!!MISSION_INFO_BUTTON"); }

    Ref<UITabManager> tabManager;
    Ref<TileList> list;
    Ref<Label> val_TopCounter;
    Ref<Countdown> resetTimer;
    Ref<SceneObject> infoButton;

    MissionTab tab = MissionTab::Missions;
};

ScreenInfo MakeMissionsSample() {
    MakeSampleEvent();
    return {};
}

}  // namespace

SCREEN("frontEnd_mission_main", MissionMainController, MakeMissionsSample);
MENU(Missions, "frontEnd_mission_main", MenuAccess::WithRank);
