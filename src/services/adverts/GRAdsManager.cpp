/*
 * Decides whether a placement may show an advert, leads the player through a video and fetches the
 * reward from the server. A video goes from consent and limits through loading and playing to a
 * signed receipt, which is stored before it is sent. The reward arrives as a message of its own,
 * which first updates the counters in the profile and then reaches the manager and its listeners.
 * `showing` keeps two adverts from overlapping, `videoLoadState` allows one load at a time, and
 * `delivering` holds back a new video while a receipt waits for its answer.
 */
#include "services/adverts/GRAdsManager.h"

#include <fmt/ranges.h>

#include "app/session/SessionManager.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/storage/Preferences.h"
#include "mail/notifications/IReminders.h"
#include "net/api/MessageHandlers.h"
#include "net/api/YKWaitIndicator.h"
#include "net/transport/JVSettings.h"
#include "net/transport/QZServerOp.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "profile/account/KeptRequest.h"
#include "profile/account/OfPlayer.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"
#include "resources/audio/QelMusicController.h"
#include "services/adverts/HouseAds.h"
#include "services/adverts/tables/QelAdNetworkAdsData.h"
#include "services/adverts/tables/QelAdsTheaterData.h"
#include "services/analytics/CommonEvents.h"
#include "services/platform/IAgeGate.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "store/tables/ItemParams.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/Screens.h"

GAME_FEATURE(GRAdsManager);

namespace {

constexpr std::string_view videoAdType = "Incentivized";
constexpr std::string_view interstitialAdType = "Interstitial";
constexpr float loadingSeconds = 5;
/// After a failure, no video is promised for so long.
constexpr int64_t noFillSeconds = 240;
constexpr double longestReceiptPause = 30;

/// The receipt of a video whose reward the server has not answered yet.
constexpr KeptRequest<RewardVideoRequest> videoReceipt("VideoReceipt");

const QelAdRewardsData* FindVideoRewards(std::string_view placement) {
    return QelAdRewardsDataManager::Instance().GetRewards(placement);
}

// An unknown placement gives an empty unit, which the callers read as no advert. The view points
// into the table's row, so code that hands the unit to a routine copies it into a string first.
std::string_view FindAdUnit(std::string_view placement) {
    const QelAdNetworkAdsData* ads = QelAdNetworkAdsDataManager::Instance().GetAdsData(placement);
    return ads ? std::string_view(ads->AdUnitID) : "";
}

/// Each kind of advert has a gate of its own.
bool IsSwitchedOn(std::string_view placement) {
    return placement == interstitialAdType ? FeatureSwitches::InterstitialAds_Active()
                                           : FeatureSwitches::AdVideo_Active();
}

// A missing row gives false, so the result of a failed lookup can be passed in as it is.
bool EarnsOnlyBonus(const QelAdRewardsData* row) {
    return row && row->Rewards.empty() && !row->ImmediateBonuses.empty();
}

// It waits for the player's next level, whenever that is.
std::string GetPowerBonusKey() {
    return OfPlayer("VideoPower");
}

std::string DescribeVideoReward(const RewardVideoRequest& request) {
    // A receipt that cannot be read, a placement without a row and a row without rewards all end
    // in the same general text.
    const std::optional<VideoReceipt> receipt = VideoReceipt::FromText(request.receipt);
    const QelAdRewardsData* row = receipt ? FindVideoRewards(receipt->customData.placement) : nullptr;
    return row && !row->Rewards.empty() ? row->Rewards[0].GetItemName() : QelLocalization::Get("!!PREBATTLE_ADVERT");
}

// A lesson of the tutorial may have begun meanwhile.
void Tell(std::string title, std::string body) {
    SimplePopupController::Instance()->ShowMessageAfterTutorial(std::move(title), std::move(body), false);
}

Hold LowerMusic() {
    const Ref<QelMusicController> music = QelMusicController::Instance();
    // The music stays low for as long as the caller keeps the hold. Without a music controller the
    // hold is empty.
    return music ? music->LowerMusicVolume() : Hold();
}

void OnVideoReward(const VideoRewardMessage& message) {
    AdvertCounters& adverts = GRPlayerData::Current().Adverts;
    // A time of 0 leaves the stored one as it is.
    if (message.time != 0) adverts.AdvertLastRewardedTimeDict[message.placement] = message.time;
    // The index only grows, so a late message cannot set the series back. Order 1 is the
    // exception, because it begins the series anew: with 3 stored, 2 is ignored, 4 is taken, and 1
    // puts the index back to 1.
    if (message.tileOrder == 1 || message.tileOrder > adverts.AdsTheaterLastWatchedIndex)
        adverts.AdsTheaterLastWatchedIndex = message.tileOrder;
    if (message.seriesEnd != 0) adverts.AdsTheaterExpirationTime = static_cast<uint32_t>(message.seriesEnd);
    adverts.WatchedAdvert(message.placement);
    // The counters above change even when there is no manager. When there is one, its listeners
    // already find the new counters.
    if (const Ref<GRAdsManager> manager = GRAdsManager::Instance()) manager->TakeReward(message);
}
MESSAGE_HANDLER(OnVideoReward);

int CountTheater() {
    // An index of 0 or 1 gives a badge of 1, and from 2 on there is none.
    return GRPlayerData::Current().Adverts.AdsTheaterLastWatchedIndex < 2 ? 1 : 0;
}
BADGE(Stack_AdsTheater, CountTheater);

void RemindOfTheater(IReminders& reminders) {
    using enum DisableNotificationType;
    const AdvertCounters& adverts = GRPlayerData::Current().Adverts;
    const int64_t secondsLeft = QelAdsTheaterDataManager::GetSecondsLeft(adverts.AdsTheaterExpirationTime);
    const int watched = adverts.AdsTheaterLastWatchedIndex;
    // This branch has to come first: in a series of three films an index of 3 meets both
    // conditions, and it belongs to the reminder for the new series. That one comes when the time
    // is up, the other half an hour before. An index of 0 gets no reminder.
    if (watched >= Neighbour<IAdverts>().GetTheaterVideoCount()) {
        reminders.Add(secondsLeft, AdsTheater, "!!LOCAL_PUSH_ADS_THEATER_REFRESH_EVENT");
    } else if (watched >= 1 && watched <= 3) {
        reminders.Add(secondsLeft - IReminders::hour / 2, AdsTheater, "!!LOCAL_PUSH_ADS_THEATER_UNWATCHED_ADS_EVENT");
    }
}
REMINDERS(RemindOfTheater);

}  // namespace

bool GRAdsManager::IsFeatureActive() {
    // One kind of advert is enough to keep the feature alive. IsSwitchedOn then checks the gate of
    // the kind in question.
    return FeatureSwitches::AdVideo_Active() || FeatureSwitches::InterstitialAds_Active();
}

void GRAdsManager::OnCreate() {
    adsProvider = GetObject().AddComponent<HouseAds>();
}

std::vector<GameFeature::LoadStep> GRAdsManager::GetServerLoadSteps() {
    return {[this](Completion done) {
        // The delivery runs on by itself and the step is done at once, so the loading does not
        // wait for the answer. The check keeps a repeated load from sending the same receipt from
        // two routines.
        if (!delivering.IsActive()) delivering = StartRoutine(DeliverReceipt(false, {}));
        done.Done();
    }};
}

std::vector<std::string> GRAdsManager::GetAllAdPlacements() const {
    return QelAdNetworkAdsDataManager::Instance().GetAllAdPlacements();
}

std::vector<std::string> GRAdsManager::GetAdsTheaterPlacements() const {
    std::vector<std::string> placements;
    for (const QelAdsTheaterData* tile : QelAdsTheaterDataManager::Instance().GetTiles())
        placements.push_back(tile->Placement);
    return placements;
}

std::optional<IAdverts::RewardTiming> GRAdsManager::FindRewardTiming(std::string_view placement) const {
    const QelAdRewardsData* row = FindVideoRewards(placement);
    if (!row) return std::nullopt;
    return RewardTiming{row->cooldownMinutes, static_cast<float>(row->limits.rateTimeInHours)};
}

std::optional<GRAdsPlacementInfo> GRAdsManager::FindPlacementInfo(std::string_view placement) const {
    // An unknown placement gives none. A known one without a rewards row gets the default limits,
    // where both counts are 0 and so forbid nothing.
    if (!QelAdNetworkAdsDataManager::Instance().GetAdsData(placement)) return std::nullopt;
    const QelAdRewardsData* row = FindVideoRewards(placement);
    return row ? row->limits : GRAdsPlacementInfo();
}

bool GRAdsManager::IsAdvertPlacementActive(std::string_view placement) {
    const QelAdRewardsData* row = FindVideoRewards(placement);
    GRPlayerData& player = GRPlayerData::Current();
    if (!row || !IsSwitchedOn(placement) || player.currentLevel < row->MinLevelToView ||
        FindAdUnit(placement).empty() || !Neighbour<IAgeGate>().MayOfferAds())
        return false;
    // A time frame that has run out has to be reset before its count is read, or old views would
    // still use up the limit. With a rate limit of 3, counts of 0 to 2 pass and 3 does not.
    player.Adverts.CheckResetAdvertCountTimeFrame(row->Placement);
    return row->limits.isAllowed(player.Adverts.GetAdvertCountsThisTimeFrame(placement),
                                 player.Adverts.GetAdvertCountsLifetime(placement));
}

// Before the player has been asked for his consent, the network is asked for nothing, and a video may be offered.
bool GRAdsManager::IsRewardedVideoAvailable(std::string_view placement) {
    // An empty placement means the film that is next in the theater, so that screen need not name
    // one.
    const std::string_view unit = FindAdUnit(placement.empty() ? GetActiveTheaterPlacement() : placement);
    const IAgeGate& ageGate = Neighbour<IAgeGate>();
    if (unit.empty() || !FeatureSwitches::AdVideo_Active() || !ageGate.MayOfferAds()) return false;
    return !ageGate.PlayerAllowedToSeeAds() || adsProvider->IsRewardedVideoAvailable(unit);
}

bool GRAdsManager::IsVideoExpectedToLoad() const {
    if (!FeatureSwitches::AdVideo_Active()) return false;
    const IAgeGate& ageGate = Neighbour<IAgeGate>();
    if (!ageGate.PlayerAllowedToSeeAds()) return ageGate.MayOfferAds();
    // A loaded video is a sure promise, whatever failed before it.
    if (videoLoadState == LoadingState::LOADED) return true;
    const int64_t failedAt = GRPlayerData::Current().Adverts.AdvertNoFillSeenTime;
    // Both conditions must hold. The flag starts as false, so nothing is promised before a first
    // load has succeeded. A failure noted at second 1000 keeps the answer false until 1239, and
    // from 1240 on it may be true again.
    return didLastVideoLoadSucceed && QZUtils::EpochTime() >= failedAt + noFillSeconds;
}

std::string GRAdsManager::GetRewardCurrency(std::string_view placement) const {
    const QelAdRewardsData* row = FindVideoRewards(placement);
    return row && !row->Rewards.empty() ? row->Rewards[0].GetItemID() : "";
}

std::string GRAdsManager::GetRewardBagToken() const {
    // The amount of 1 only serves to build an entry that can be asked for its currency type. An
    // item that is unknown or no bag token gives an empty text.
    const std::optional<RewardEntry> reward = RewardEntry::TryMake(ItemParams::AdvertVideoReward().CurrencyID, 1);
    return reward && reward->IsCurrencyType(CurrencyCategoryEnum::BagToken) ? reward->GetItemID() : "";
}

std::string_view GRAdsManager::GetActiveTheaterPlacement() const {
    const AdvertCounters& adverts = GRPlayerData::Current().Adverts;
    const QelAdsTheaterData* tile = QelAdsTheaterDataManager::Instance().FindActiveTile(
        adverts.AdsTheaterLastWatchedIndex, adverts.AdsTheaterExpirationTime);
    return tile ? std::string_view(tile->Placement) : "";
}

int GRAdsManager::GetTheaterVideoCount() const {
    return QelAdsTheaterDataManager::Instance().CountTiles();
}

bool GRAdsManager::HasPendingBonus() const {
    return Preferences::HasKey(GetPowerBonusKey());
}

// The bonus is used up by the call. The key is deleted and saved before the answer, so a restart
// does not bring the bonus back. What counts is that the key exists, not its value.
bool GRAdsManager::TakePowerBonus() {
    if (!HasPendingBonus()) return false;
    Preferences::DeleteKey(GetPowerBonusKey());
    Preferences::Save();
    return true;
}

void GRAdsManager::LoadRewardedVideo(std::string_view placement) {
    if (IsVideoLoading() || !FeatureSwitches::AdVideo_Active() || !Neighbour<IAgeGate>().PlayerAllowedToSeeAds())
        return;
    const std::string unit(FindAdUnit(placement));
    if (unit.empty() || adsProvider->IsRewardedVideoAvailable(unit)) return;
    // State and timer are set before the provider is called. Otherwise an answer that came at once
    // would be overwritten by LOADING, and the timer would start after the load had ended.
    videoLoadState = LoadingState::LOADING;
    Analytics::TrackAdRequested(videoAdType, placement);
    WaitingForVideoLoad = StartRoutine(TimeoutWaitingForVideoLoad());
    adsProvider->LoadRewardedVideo(unit, Completion(this, [this, context = std::string(placement)](Outcome outcome) {
                                       if (outcome == Outcome::Done) Analytics::TrackAdArrived(videoAdType, context);
                                       OnVideoLoadEnded(outcome == Outcome::Done);
                                   }));
}

// The network's answer and the timeout both end here. An answer that comes after the timeout
// passes through as well and can turn FAILED into LOADED.
void GRAdsManager::OnVideoLoadEnded(bool isLoaded) {
    didLastVideoLoadSucceed = isLoaded;
    videoLoadState = isLoaded ? LoadingState::LOADED : LoadingState::FAILED;
    // Without this, the timer would mark a loaded video as failed when its seconds are over. If
    // the timeout itself has called, it has nothing left to do.
    WaitingForVideoLoad.Stop();
}

Routine GRAdsManager::TimeoutWaitingForVideoLoad() {
    co_await RealSeconds(loadingSeconds);
    // This also frees the routines that wait for IsVideoLoading to become false, so a silent
    // network cannot hold them for longer than the timeout.
    OnVideoLoadEnded(false);
}

void GRAdsManager::ShowRewardedVideo(std::string_view placement, Completion rewarded) {
    // A request during another advert fails at once and is not queued. Interstitials share the
    // same handle, so neither kind can start over the other.
    if (showing.IsActive()) return rewarded.Fail();
    // The routine outlives this call, so it gets a copy of the placement and not the caller's
    // view.
    showing = StartRoutine(LeadThroughVideo(std::string(placement), std::move(rewarded)));
}

Routine GRAdsManager::LeadThroughVideo(std::string placement, Completion rewarded) {
    // Any outcome but Done counts as a refusal, also a question that was dropped without an
    // answer. The limits are looked at only after a yes.
    Outcome consent = Outcome::Dropped;
    co_await PlayersAnswer([](Completion agreed) { Neighbour<IAgeGate>().AskAdsConsent(agreed); }, &consent);
    if (consent != Outcome::Done || RefuseForLimits(placement)) co_return rewarded.Fail();
    // There is room for one stored receipt. A new video has to wait until the last one is
    // answered, since its receipt would take that place.
    if (delivering.IsActive()) {
        TellOfDelay();
        co_return rewarded.Fail();
    }

    using Result = QelAdsProvider::View::Result;
    QelAdsProvider::View view;
    co_await PrepareVideo(placement);
    // If the load has failed, nothing plays and `view` keeps its default result Failed, which
    // leads to the error message below.
    if (IsRewardedVideoAvailable(placement)) co_await PlayVideo(placement, &view);
    if (view.result == Result::Watched) {
        // The receipt is stored first, so a lost connection or a restart before the answer does
        // not cost the reward; GetServerLoadSteps picks it up again. From here on `rewarded`
        // belongs to the delivery, which is why it is failed below only for the other results.
        videoReceipt.Keep({view.receipt, view.signature});
        delivering = StartRoutine(DeliverReceipt(true, std::move(rewarded)));
    } else if (view.result == Result::Failed) {
        GRPlayerData::Current().Adverts.TrackAdNoFillSeen();
        Tell("!!STORE_ADS_VIDEO_ERROR_TITLE", "!!STORE_ADS_VIDEO_ERROR_BODY");
    } else {
        Tell("!!VIDEO_LEFT_TITLE", "!!VIDEO_LEFT_BODY");
    }
    if (view.result != Result::Watched) rewarded.Fail();
    // Begins the next load right away, whatever the result was, so the placement may be ready when
    // it is asked for again.
    LoadRewardedVideo(placement);
}

bool GRAdsManager::RefuseForLimits(const std::string& placement) {
    constexpr float readingSeconds = 2;
    const int wait = GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime(placement);
    // A waiting time of 0 is not enough, because the placement can be closed for other reasons,
    // such as its lifetime limit or the player's level.
    if (wait <= 0 && IsAdvertPlacementActive(placement)) return false;
    // Only a wait that has an end is told with its time. `never` and a closed placement without a
    // wait get the other text.
    const bool comesAgain = wait > 0 && wait != AdvertCounters::never;
    Screens::Refuse(
        FillText(comesAgain ? "!!VIDEO_COOLDOWN" : "!!VIDEO_NONE", {CountdownTexts::BuildSeasonDaysString(wait)}), 50,
        readingSeconds);
    return true;
}

Routine GRAdsManager::PrepareVideo(std::string placement) {
    // The lock and the indicator last as long as this routine and go with it, even if it is
    // stopped halfway.
    const InputLock::Hold lock;
    const Hold wait = YKWaitIndicator::Instance()->Show();
    // The network loads one video at a time, and that of another placement may be on its way.
    while (IsVideoLoading()) co_await NextFrame();
    // This call would return without effect during another load, hence the wait before it. It also
    // does nothing if the video is already there, and then the second wait ends at once.
    LoadRewardedVideo(placement);
    while (IsVideoLoading()) co_await NextFrame();
}

Routine GRAdsManager::PlayVideo(std::string placement, QelAdsProvider::View* view) {
    const InputLock::Hold lock;
    const Hold quiet = LowerMusic();
    // Coming back from the video is no return to the game.
    SessionManager::useResumeAnalytics = false;
    // The hold sets the flag back when the routine ends, in whatever way. Otherwise later returns
    // to the game would not be counted.
    const Hold away([] { SessionManager::useResumeAnalytics = true; });

    // The placement travels into the receipt, and DescribeVideoReward reads it from there to name
    // the reward.
    const VideoCustomData customData{
        .playerId = SessionManager::PlayerID(),
        .subdomain = JVSettings::SERVER_SUBDOMAIN_NAME,
        .placement = placement,
        .variantIds = fmt::to_string(fmt::join(GameSegmentationManager::Instance().BlueprintVariants, ","))};
    // The show uses up the loaded video, so from now on IsVideoExpectedToLoad must not count on
    // it.
    videoLoadState = LoadingState::NONE;
    Analytics::TrackAdWatchBegin(true, videoAdType, placement);
    co_await adsProvider->ShowRewardedVideo(std::string(FindAdUnit(placement)), customData, view);
    Analytics::TrackAdWatchEnd(true, videoAdType, placement);
}

void GRAdsManager::ShowInterstitial(std::string_view placement, Completion closed) {
    // An interstitial that may not be shown ends with Done, just like one that was shown, so the
    // caller goes on in both cases. A refused video fails instead, because its caller expects a
    // reward.
    if (showing.IsActive() || !Neighbour<IAgeGate>().PlayerAllowedToSeeAds() || !IsAdvertPlacementActive(placement))
        return closed.Done();
    showing = StartRoutine(PlayInterstitial(std::string(placement), std::move(closed)));
}

Routine GRAdsManager::PlayInterstitial(std::string placement, Completion closed) {
    const Hold quiet = LowerMusic();
    // No reward message follows an interstitial, so it is counted here. Videos are counted in
    // OnVideoReward.
    GRPlayerData::Current().Adverts.WatchedAdvert(placement);
    Analytics::TrackAdWatchBegin(false, interstitialAdType, placement);
    co_await adsProvider->ShowInterstitial();
    Analytics::TrackAdWatchEnd(false, interstitialAdType, placement);
    closed.Done();
}

// The first try blocks, because the player waits for it. Later ones go unnoticed.
Routine GRAdsManager::DeliverReceipt(bool isPlayerWaiting, Completion answered) {
    const std::optional<RewardVideoRequest> request = videoReceipt.Find();
    if (!request) co_return;
    // The pause doubles up to its limit: 2, 4, 8, 16, 30 and then 30 seconds each time.
    for (double pause = 2;; pause = std::min(2 * pause, longestReceiptPause)) {
        const auto op = MakeOp(*request);
        // The loop itself repeats the request, so the operation must not offer a retry of its own.
        op->offersRetry = false;
        op->tellsRefusal = isPlayerWaiting;
        if (isPlayerWaiting) {
            co_await op->SendAndBlock();
        } else {
            co_await op->Send();
        }
        // An error code is an answer too: the server has refused, and the receipt is forgotten as
        // after a success. Only a try with neither goes into the next round.
        if (op->succeeded || op->errorCode != 0) {
            videoReceipt.Forget();
            if (isPlayerWaiting && op->succeeded && EarnsOnlyBonus(FindVideoRewards(op->reply.placement)))
                Tell("!!STORE_ADS_VIDEO_VIEW_SPECIAL_POWER_TITLE", "!!STORE_ADS_VIDEO_VIEW_SPECIAL_POWER_BODY");
            op->succeeded ? answered.Done() : answered.Fail();
            co_return;
        }
        // The exchange reads the flag and clears it in one step, so the player is told once and
        // the later tries no longer block.
        if (std::exchange(isPlayerWaiting, false)) TellOfDelay();
        answered.Fail();
        co_await RealSeconds(pause);
    }
}

void GRAdsManager::TellOfDelay() {
    // Reads the stored receipt instead of taking one, so it serves a delivery that has failed as
    // well as a new video that is refused because of an old receipt.
    const std::optional<RewardVideoRequest> request = videoReceipt.Find();
    if (!request) return;
    const std::string reward = DescribeVideoReward(*request);
    Tell(FillText("!!STORE_ADS_VIDEO_VIEW_TITLE_EX", {reward}),
         FillText("!!STORE_ADS_VIDEO_VIEW_DELAY_BODY_EX", {reward}));
}

void GRAdsManager::TakeReward(const VideoRewardMessage& message) {
    const QelAdRewardsData* row = FindVideoRewards(message.placement);
    // The bonus is kept as a mark until TakePowerBonus fetches it. A second one before that adds
    // nothing, since the value stays 1. A row that also has ordinary rewards leaves no mark here.
    if (EarnsOnlyBonus(row) && std::ranges::count(row->ImmediateBonuses, BasicRewardAction::SpecialPowerActivated)) {
        Preferences::SetInt(GetPowerBonusKey(), 1);
        Preferences::Save();
    }
    // Raised last, so a listener that asks HasPendingBonus already gets the new answer.
    OnRewardsEarned.Raise(message);
}
