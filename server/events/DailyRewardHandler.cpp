#include <fmt/core.h>

#include "core/time/ServerClock.h"
#include "modes/events/tables/DailyRewardData.h"
#include "net/protocol/ProfileRecords.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"

namespace {

struct DailyRewardState {
    static constexpr std::string_view stateKey = "dailyReward";
    /// In days since 1970.
    int64_t lastDay = 0;
    /// The days in a row on which the player has come, from 0.
    int dayCount = -1;

    void Describe(WireFields& f) {
        f("lastDay", lastDay);
        f("dayCount", dayCount);
    }
};

// A day that was missed begins the calendar anew.
GetDailyRewardsRequest::Reply GetDailyRewards(Call& call, const GetDailyRewardsRequest& request) {
    const DailyRewardDataManager& table = DailyRewardDataManager::Instance();
    const int64_t today = QZUtils::EpochTime() / (24 * 60 * 60);
    DailyRewardState& state = call.State<DailyRewardState>();
    const bool isPaid = state.lastDay == today;
    if (!isPaid) {
        state.dayCount = state.lastDay == today - 1 ? table.GetDayAfter(state.dayCount) : 0;
        state.lastDay = today;
    }

    JsonArray dayAndRewards{state.dayCount};
    const DailyRewardData* day = table.GetRewardData(state.dayCount);
    if (!day) return {dayAndRewards};
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("rewards", "Daily");
    // In a calendar that has begun anew, the opened day may be that of the one before.
    const bool isOpened = isPaid && request.openedDay.value_or(state.dayCount) == state.dayCount;
    for (const RewardEntry& reward : day->GetRewards()) {
        isPaid ? player.RepeatAmount(reward) : void(player.Grant(reward));
        if (!isOpened) dayAndRewards.emplace_back(fmt::format("{}:{}", reward.GetItemID(), reward.Amount));
    }
    if (!isPaid) Deeds::Tell(call, {"obtainDailyReward"});
    return {dayAndRewards};
}
HANDLER(GetDailyRewards);

}  // namespace
