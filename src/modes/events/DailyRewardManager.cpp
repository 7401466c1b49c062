#include "modes/events/DailyRewardManager.h"

#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "frontend/navigation/TopMenuController.h"
#include "modes/events/tables/DailyRewardData.h"
#include "net/api/MessageHandlers.h"
#include "net/api/ServerCallNode.h"
#include "net/protocol/ProfileRecords.h"
#include "profile/PlayerInfoScript.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/screens/ITutorial.h"

GAME_FEATURE(DailyRewardManager);

namespace {

/// The request pays the reward, so what the player has must be noted before it leaves.
class DailyRewardRequestNode : public ServerCallNode {
public:
    using ServerCallNode::ServerCallNode;

    bool VerifyShowNotice() override {
        GRResourceData::Current().TrackCurrentShardAmounts();
        DailyRewardManager::Instance()->HoldCounters();
        return ServerCallNode::VerifyShowNotice();
    }
};

void OnDailyRewards(const GetDailyRewardsRequest::Reply& message) {
    if (const auto manager = DailyRewardManager::Instance()) manager->Receive(message.dayAndRewards);
}
MESSAGE_HANDLER(OnDailyRewards);

// The server's clock may be a little behind ours, and there the day begins.
std::chrono::sys_days GetToday() {
    return std::chrono::floor<std::chrono::days>(QZUtils::ServerTimeUtc() - std::chrono::seconds(2));
}

}  // namespace

void DailyRewardManager::CheckDailyRewardNotification() {
    if (answeredDay == GetToday() || Neighbour<ITutorial>().IsAnyTutorialActive()) return;
    const auto op = MakeOp(GetDailyRewardsRequest{GRPlayerData::Current().DailyRewardNotificationProgress},
                           WhenDone(this, [this] { answeredDay = GetToday(); }));
    const Completion answered(this, [this](Outcome) { counters.Release(); });
    std::make_shared<DailyRewardRequestNode>(op, op->awaitedType)
        ->PopulateAndContinue({.ID = "DailyRewards_DataGet", .onNoticeComplete = answered});
}

void DailyRewardManager::HoldCounters() {
    if (const Ref<TopMenuController> topBar = TopMenuController::Instance()) counters = topBar->HoldCounters();
}

void DailyRewardManager::Receive(const JsonArray& dayAndRewards) {
    if (dayAndRewards.empty()) return;
    const auto rewards = FromWire<std::vector<std::string>>(JsonArray(dayAndRewards.begin() + 1, dayAndRewards.end()));
    if (rewards.empty()) return;
    HoldCounters();
    const auto stillCounters = std::make_shared<Hold>(std::move(counters));
    UIScreenNoticeNode::CreateUIScreenNotice(
        "frontEnd_daily_reward",
        ScreenInfo().Add("DailyRewardDay", FromWire<int>(dayAndRewards[0])).Add("DailyReward", rewards),
        Completion([stillCounters](Outcome) { stillCounters->Release(); }));
}

bool DailyRewardManager::IsInComingDailyRewards(std::string_view itemId, int days) const {
    const DailyRewardDataManager& table = DailyRewardDataManager::Instance();
    int day = GRPlayerData::Current().DailyRewardNotificationProgress;
    while (days-- > 0) {
        day = table.GetDayAfter(day);
        const DailyRewardData* row = table.GetRewardData(day);
        const auto isItem = [itemId](const RewardEntry& reward) { return reward.GetItemID() == itemId; };
        if (row && std::ranges::any_of(row->GetRewards(), isItem)) return true;
    }
    return false;
}
