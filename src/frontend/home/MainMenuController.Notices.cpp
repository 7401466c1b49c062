#include "frontend/home/MainMenuController.h"
#include "frontend/home/HomeSteps.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/loading/LoadingScreenController.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuScreens.h"
#include "frontend/navigation/TopMenuController.h"
#include "profile/PlayerInfoScript.h"
#include "profile/RankupRewardNoticeNode.h"
#include "profile/inventory/InventoryBadges.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

std::optional<MenuType> FindMenuOfRank(int rank) {
    const PlayerRankRewardsData* row = PlayerRankRewardsDataManager::Instance().GetRewardData(rank);
    return row ? ParseEnum<MenuType>(row->Unlock) : std::nullopt;
}

/// A rank's description is told only if what it promises can be opened.
bool HasNews(int rank) {
    const std::optional<MenuType> menu = FindMenuOfRank(rank);
    return menu ? BottomMenuController::Instance()->CanOpen(*menu)
                : PlayerRankRewardsDataManager::Instance().GetRewardData(rank) != nullptr;
}

/// Some menus that a rank names were open before.
bool OpensMenu(int rank) {
    const std::optional<MenuType> menu = FindMenuOfRank(rank);
    return menu && HasNews(rank) && !MenuScreens::IsUnlockedAt(*menu, rank - 1);
}

/// Of several ranks, the newest that opens a menu is told of, or else the newest with any news; 0 for none.
int FindNewsRank(int oldRank, int newRank) {
    int newsRank = 0;
    for (int rank = std::min(newRank, PlayerRankRewardsDataManager::Instance().GetLastRank()); rank > oldRank; --rank) {
        if (OpensMenu(rank)) return rank;
        if (newsRank == 0 && HasNews(rank)) newsRank = rank;
    }
    return newsRank;
}

bool IsAnythingInTheWay() {
    const bool isInputLocked = InputLock::IsLocked() && Neighbour<ITutorial>().IsFTUEComplete();
    return isInputLocked || UIManager::Instance()->IsScreenBusy() || SimplePopupController::Instance()->IsActive() ||
           LoadingScreenController::HasInstance() || TopMenuController::IsCurrencyUpdating() ||
           // Behind a notice that is still shown, those of `MainMenuEnter` would overtake the new rank.
           GameNoticeManager::Instance()->IsShowingNotification();
}

bool IsPlayerLeaving() {
    return DeepLinkManager::JumpActive() || UIManager::Instance()->GetQueueCount() > 0 || !MainMenuStackRoot::IsTop();
}

}  // namespace

void MainMenuController::SetupMainMenuGNMs() {
    HomeSteps::Run(HomeMoment::Arrival);
}

Routine MainMenuController::ProcessNoticesQueue() {
    InventoryBadges::UpdateHangerStackCount();
    co_await NextFrame();  // The top bar has looked for gains by then.
    while (IsAnythingInTheWay()) co_await NextFrame();
    if (IsPlayerLeaving()) co_return;
    AnnounceRank();
    HomeSteps::Run(HomeMoment::News);

    while (IsAnythingInTheWay()) co_await NextFrame();
    if (IsPlayerLeaving()) co_return;
    GameNoticeManager::Instance()->SetContextAsActive(GameNoticeTriggerContext::MainMenuEnter);
    HomeSteps::Run(HomeMoment::Rest);
}

// Ranks that were passed on the way from level to level are told together. The first-time flow shows its own.
void MainMenuController::AnnounceRank() {
    const int rank = GRPlayerData::Current().GetPlayerRank();
    const int before = std::exchange(announcedRank, rank);
    if (rank <= before || !Neighbour<ITutorial>().IsFTUEComplete()) return;
    const int newsRank = FindNewsRank(before, rank);
    const PlayerRankRewardsDataManager& ranks = PlayerRankRewardsDataManager::Instance();
    if (newsRank > 0 || !ranks.SumRewards(before, rank).empty())
        RankupRewardNoticeNode::CreateRankupRewardNotice(before, rank, newsRank);
}
