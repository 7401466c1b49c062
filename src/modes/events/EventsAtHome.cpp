#include "battle/board/tables/LevelSequenceData.h"
#include "core/gates/FeatureSwitches.h"
#include "engine/storage/Preferences.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/home/HomeSteps.h"
#include "frontend/home/MainMenuController.h"
#include "modes/events/DailyRewardManager.h"
#include "modes/events/RBEManager.h"
#include "modes/events/WinStreakManager.h"
#include "modes/events/tables/RBEBoardData.h"
#include "net/api/ServerCallNode.h"
#include "profile/account/GRPlayerData.h"
#include "profile/account/OfPlayer.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

// The progress is of use only with the events to which it belongs.
void ForceRefreshRBEData() {
    const Ref<RBEManager> events = RBEManager::Instance();
    if (!events || !FeatureSwitches::RBE_Active()) return;
    ServerCallNode::Queue("RBEEvents_DataGet", events->GetRBEEvents());
    ServerCallNode::Queue("RBEsProgress_DataGet", events->GetRBEEventProgress());
}
AT_HOME(Arrival, 40, ForceRefreshRBEData);

void CheckDailyReward() {
    const Ref<DailyRewardManager> rewards = DailyRewardManager::Instance();
    if (rewards && MainMenuController::OKToShowDailyRewards()) rewards->CheckDailyRewardNotification();
}
AT_HOME(Arrival, 80, CheckDailyReward);

void ShowWinStreak() {
    if (const Ref<WinStreakManager> streaks = WinStreakManager::Instance())
        streaks->UpdateBestShownStreakLevelWithPopup();
}
AT_HOME(News, 20, ShowWinStreak);

void InviteToTournamentOnce() {
    const std::string shownKey = OfPlayer("tocInviteShown");
    const LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
    if (Preferences::GetInt(shownKey) != 0) return;
    if (!LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress)) return;
    Preferences::SetInt(shownKey, 1);
    UIScreenNoticeNode::CreateUIScreenNotice("frontEnd_rbe_tocInvite");
}
AT_HOME(News, 30, InviteToTournamentOnce);

void AddLiveEventCards(LimitedTimeEventList& list) {
    const Ref<RBEManager> events = RBEManager::Instance();
    if (!events || !Neighbour<ITutorial>().IsFTUEComplete()) return;
    for (const RBEEventPtr& event : events->GetAllCurrentRBEs()) {
        if (!event->IsActive) continue;
        const RBEGoal goal = RBEGoal::Of(*event, events->GetRBEUser(event->ID).get());
        list.Add(event->EventCarouselID,
                 {.id = event->ID,
                  .link = "dat.action.rbe",
                  .name = event->EventName,
                  .description = event->Description,
                  .picture = event->EventIcon,
                  .end = event->EndTime,
                  .score = std::min(goal.score, goal.needed),
                  .goal = goal.needed,
                  .prize = goal.milestone ? LimitedTimeEventList::DescribePrizes(goal.milestone->RewardEntries) : "",
                  .isLiveEvent = true});
    }
}
CAROUSEL(120, AddLiveEventCards);

}  // namespace
