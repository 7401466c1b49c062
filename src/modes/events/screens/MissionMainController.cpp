#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/MenuScreens.h"
#include "loot/tables/GrabBagData.h"
#include "modes/events/EventSamples.h"
#include "modes/events/EventScreens.h"
#include "modes/events/MissionManager.h"
#include "modes/events/RBEManager.h"
#include "modes/events/tiles/MissionTileController.h"
#include "net/protocol/MissionRecords.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

using EventScreens::MissionTab;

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

/// The missions of the day, the achievements and the odd jobs. The mission that counts the others comes first. It may
/// take the tab to begin with as "startTabType", a `MissionTab`.
class MissionMainController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, tabManager, list, val_TopCounter, resetTimer, infoButton);
        FIELDS(f, bagPanel, rewardImage, rewardNameText, progressCheckmarks, lookInButton, openButton);
        ACTIONS(f, OnClickInfo, OnClickClaimGrabBag);
    }

    Routine PushRoutine(ScreenInfo info) override {
        tabManager->onTabShown.Connect(this, [this](int index) {
            tab = static_cast<MissionTab>(index);
            ShowList();
        });
        hasJobs = !MissionManager::Instance()->GetMissions().empty();
        if (!hasJobs) {
            std::vector<UITabManager::TabConfig> tabs = tabManager->GetTabs();
            tabs.pop_back();
            tabManager->SetTabs(std::move(tabs));
        }
        tab = info.KeyExists("startTabType") ? info.Get<MissionTab>("startTabType") : FindTabWithRewards();
        if (tab == MissionTab::Jobs && !hasJobs) tab = MissionTab::Missions;
        tabManager->SetDefaultOnTab(static_cast<int>(tab));
        RBEManager::Instance()->RBEDataUpdated.Connect(this, &MissionMainController::ShowList);
        MissionManager::Instance()->OnRewardUpdate.Connect(this, &MissionMainController::ShowList);
        ShowList();
        co_await UIScreen::PushRoutine(info);
    }

    // The player may have opened the bag.
    void OnFocus() override {
        if (tab == MissionTab::Jobs) ShowList();
        UIScreen::OnFocus();
    }

private:
    static MissionTab FindTabWithRewards() {
        // The first-time flow points at its own missions.
        if (IsFTUE_AchievementAvailable()) return MissionTab::Missions;
        const bool hasMission = CountClaimableRewards(CollectActiveMissions(RBEEventType::Mission)) > 0;
        const bool hasAchievement = CountClaimableRewards(CollectActiveMissions(RBEEventType::Achievement)) > 0;
        return !hasMission && hasAchievement ? MissionTab::Achievements : MissionTab::Missions;
    }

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
        tab == MissionTab::Jobs ? ShowJobs() : ShowEvents();
        bagPanel->SetActive(tab == MissionTab::Jobs && MissionManager::Instance()->GetBag());
        tabManager->SetStackCount(0, CountClaimableRewards(CollectActiveMissions(GetTypeOfMissions())));
        tabManager->SetStackCount(1, CountClaimableRewards(CollectActiveMissions(RBEEventType::Achievement)));
        if (hasJobs) tabManager->SetStackCount(2, MissionManager::Instance()->CountClaimable());
    }

    /// The first-time flow has missions of its own in the place of today's.
    static RBEEventType GetTypeOfMissions() {
        return IsFTUE_AchievementAvailable() ? RBEEventType::FTUE_Achievement : RBEEventType::Mission;
    }

    void ShowEvents() {
        const bool isAchievements = tab == MissionTab::Achievements;
        const RBEEventType type = isAchievements ? RBEEventType::Achievement : GetTypeOfMissions();
        std::vector<MissionTileCell> cells = CollectActiveMissions(type);
        if (type == RBEEventType::FTUE_Achievement) OverwriteFTUEMissions(cells);
        list->Show<MissionTileController>(
            cells, [](MissionTileController& tile, const MissionTileCell& cell) { tile.Populate(cell); });
        val_TopCounter->GetObject().SetActive(isAchievements);
        resetTimer->GetObject().SetActive(type == RBEEventType::Mission);
        isAchievements ? ShowAchievementsCount(cells) : resetTimer->Start(RBEManager::Instance()->GetNextResetTime());
    }

    void ShowJobs() {
        const Ref<MissionManager> jobs = MissionManager::Instance();
        std::vector<MissionInfo> missions = jobs->GetMissions();
        std::ranges::stable_sort(
            missions, {}, [](const MissionInfo& job) { return std::pair(job.DumpTimer.has_value(), !job.CanClaim()); });
        list->Show<MissionTileController>(
            missions, [](MissionTileController& tile, const MissionInfo& job) { tile.Populate(job); });
        val_TopCounter->GetObject().SetActive(true);
        val_TopCounter->SetTemplateText("!!JOBS_NOTE");
        resetTimer->GetObject().SetActive(false);
        if (!jobs->GetBag()) return;
        ShowPicture(jobs->GetBag()->BagTextureStore, rewardImage);
        rewardNameText->SetTemplateText(jobs->GetBag()->DisplayName);
        for (int i = 0; i < std::ssize(progressCheckmarks); ++i)
            progressCheckmarks[i]->SetActive(i < jobs->GetProgress());
        lookInButton->SetActive(!jobs->CanClaimBag());
        openButton->SetActive(jobs->CanClaimBag());
    }

    void ShowAchievementsCount(const std::vector<MissionTileCell>& cells) {
        int reached = 0, total = 0;
        for (const MissionTileCell& cell : cells) {
            reached += cell.GetReachedMilestoneCount();
            total += cell.GetTotalMilestoneCount();
        }
        val_TopCounter->SetText(FillText("!!ACHIEVEMENTS_COMPLETED", {{"count", reached}, {"total", total}}));
    }

    void OnClickInfo() {
        ToolTip::Explain(*infoButton, tab == MissionTab::Jobs ? "!!JOBS_INFO" : "!!MISSION_INFO_BUTTON");
    }
    void OnClickClaimGrabBag() { MissionManager::Instance()->ShowBag(); }

    Ref<UITabManager> tabManager;
    Ref<TileList> list;
    Ref<Label> val_TopCounter;
    Ref<Countdown> resetTimer;
    Ref<SceneObject> infoButton, bagPanel, lookInButton, openButton;
    Ref<Image> rewardImage;
    Ref<Label> rewardNameText;
    std::vector<Ref<SceneObject>> progressCheckmarks;

    MissionTab tab = MissionTab::Missions;
    bool hasJobs = false;
};

ScreenInfo MakeMissionsSample() {
    MakeSampleEvent();
    MissionBoardMessage board{.rewardId = std::string(MissionData::rewardBag), .progress = 3};
    for (const MissionData* mission : MissionDataDataManager::Instance().GetDatabase()) {
        const int count = static_cast<int>(board.missions.size()) % 4;
        board.missions.push_back({.id = mission->ID, .progress = {count, mission->Method.CompletionCount}});
    }
    if (board.missions.empty()) return {};
    board.missions.back().isLimitedTime = true;
    board.missions.back().progress.timeLeft = 100'000;
    board.missions.front().coolDownEnd = QZUtils::ToIsoText(QZUtils::ServerTimeUtc() + std::chrono::hours(5));
    MissionManager::Instance()->ParseBoard(board);
    return {};
}

}  // namespace

SCREEN("frontEnd_mission_main", MissionMainController, MakeMissionsSample);
MENU(Missions, "frontEnd_mission_main", MenuAccess::WithRank);
