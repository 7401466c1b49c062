// Receipts of the advertising network become rewards here, each of them once and within the placement's limits.

#include "core/codecs/Hmac.h"
#include "core/time/LastTime.h"
#include "net/protocol/AdvertRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "server/adverts/WatchedVideos.h"
#include "server/battle/LevelState.h"
#include "server/frame/Handlers.h"
#include "server/frame/ServerConfig.h"
#include "server/profile/StoredPlayer.h"
#include "services/adverts/rules/VideoReceipt.h"
#include "services/adverts/tables/QelAdRewardsData.h"
#include "services/adverts/tables/QelAdsTheaterData.h"

SCHEMA("CREATE TABLE IF NOT EXISTS video_views (view_id TEXT PRIMARY KEY, answer TEXT NOT NULL)");

namespace {

constexpr int64_t secondsPerHour = 3600;
/// The client's clock may be this far ahead when its countdown ends.
constexpr int graceSeconds = 2;

VideoReceipt RequireVideoReceipt(const Call& call, const RewardVideoRequest& request) {
    const bool isSigned = Hmac::AreEqual(request.signature, Hmac::Sign(request.receipt, call.config.storeKey));
    const std::optional<VideoReceipt> receipt = VideoReceipt::FromText(request.receipt);
    if (!isSigned || !receipt || receipt->customData.playerId != call.playerId) Refuse(ErrorCode::BadRequest);
    return *receipt;
}

void CountView(WatchedVideos::Views& views, const QelAdRewardsData& row) {
    const int64_t now = QZUtils::EpochTime();
    const int64_t timeFrame = row.limits.rateTimeInHours * secondsPerHour;
    if (QZUtils::GetSecondsLeft(views.timeFrameEnd, timeFrame) <= graceSeconds) {
        views.inTimeFrame = 0;
        views.timeFrameEnd = now + timeFrame;
    }
    if (!row.limits.isAllowed(views.inTimeFrame, views.lifetime)) Refuse(ErrorCode::LimitReached);
    if (QZUtils::GetSecondsSince(views.lastRewardTime) + graceSeconds < 60 * row.cooldownMinutes)
        Refuse(ErrorCode::NotNow);
    ++views.inTimeFrame;
    ++views.lifetime;
    views.lastRewardTime = now;
}

/// The tiles of the theater are watched in their order. The first one begins a series.
void AdvanceTheater(WatchedVideos& videos, const QelAdsTheaterData& tile, const QelAdRewardsData& row) {
    if (tile.Order != QelAdsTheaterDataManager::GetActiveAdIndex(videos.theaterIndex, videos.theaterEnd))
        Refuse(ErrorCode::NotNow);
    if (tile.Order == 1) videos.theaterEnd = QZUtils::EpochTime() + row.limits.rateTimeInHours * secondsPerHour;
    videos.theaterIndex = tile.Order;
}

VideoRewardMessage RewardVideo(Call& call, const RewardVideoRequest& request) {
    const VideoReceipt receipt = RequireVideoReceipt(call, request);
    StoredPlayer& player = StoredPlayer::Of(call);
    if (const auto answer = call.db.Find("SELECT answer FROM video_views WHERE view_id = ?", {receipt.viewId})) {
        call.Send(AllCurrencyMessage{player.GetAmounts()});
        return FromWire<VideoRewardMessage>(ParseJsonOrThrow(*answer));
    }

    const std::string& placement = receipt.customData.placement;
    const QelAdRewardsData* row = QelAdRewardsDataManager::Instance().GetRewards(placement);
    if (!row) Refuse(ErrorCode::UnknownId);
    if (call.State<LevelState>().currentLevel < row->MinLevelToView) Refuse(ErrorCode::NotNow);
    WatchedVideos& videos = call.State<WatchedVideos>();
    CountView(videos.byPlacement[placement], *row);

    VideoRewardMessage message{.time = QZUtils::EpochTime(), .placement = placement};
    if (const QelAdsTheaterData* tile = QelAdsTheaterDataManager::Instance().FindTile(placement)) {
        AdvanceTheater(videos, *tile, *row);
        message.tileOrder = videos.theaterIndex;
        message.seriesEnd = videos.theaterEnd;
    }
    player.BeginTransaction("rewards", "Incent Ad");
    for (const RewardEntry& reward : row->Rewards) {
        player.Grant(reward);
        message.rewards[reward.GetItemID()] += reward.Amount;
    }
    call.db.Run("INSERT INTO video_views VALUES (?, ?)", {receipt.viewId, WriteJson(ToWire(message))});
    return message;
}
HANDLER(RewardVideo);

}  // namespace
