#pragma once

#include "engine/base/Event.h"
#include "net/features/GameFeature.h"
#include "net/protocol/AdvertRecords.h"
#include "services/adverts/QelAdsProvider.h"
#include "services/adverts/tables/QelAdRewardsData.h"
#include "services/platform/IAdverts.h"

/// The game's way to adverts. It says which placements may show a video, and leads through one: the question for the
/// player's consent, the loading, the show, and the reward, which the server grants for the network's receipt.
class GRAdsManager : public GameFeature, public IAdverts {
public:
    enum class LoadingState { NONE, LOADING, LOADED, FAILED };

    /// The network in use. Another one may take its place.
    Ref<QelAdsProvider> adsProvider;
    /// Raised when the server has rewarded a video.
    Event<const VideoRewardMessage&> OnRewardsEarned;

    static bool IsFeatureActive();
    /// Empty while adverts are switched off.
    static Ref<GRAdsManager> Instance() { return GameFeatureManager::Find<GRAdsManager>(); }

    void OnCreate() override;
    std::string_view GetFeatureId() const override { return "adverts"; }
    /// It delivers a receipt of an earlier run, and keeps nobody waiting.
    std::vector<LoadStep> GetServerLoadSteps() override;

    std::vector<std::string> GetAllAdPlacements() const override;
    std::vector<std::string> GetAdsTheaterPlacements() const override;
    std::optional<RewardTiming> FindRewardTiming(std::string_view placement) const override;
    std::optional<GRAdsPlacementInfo> FindPlacementInfo(std::string_view placement) const override;
    bool IsAdvertPlacementActive(std::string_view placement) override;
    bool IsRewardedVideoAvailable(std::string_view placement) override;
    void LoadRewardedVideo(std::string_view placement) override;
    void ShowRewardedVideo(std::string_view placement, Completion rewarded) override;
    std::string GetRewardCurrency(std::string_view placement) const override;
    bool HasPendingBonus() const override;
    bool TakePowerBonus() override;
    void ShowInterstitial(std::string_view placement, Completion closed) override;

    bool IsVideoLoading() const override { return videoLoadState == LoadingState::LOADING; }
    bool IsVideoExpectedToLoad() const override;
    std::string GetRewardBagToken() const override;
    std::string_view GetActiveTheaterPlacement() const override;
    int GetTheaterVideoCount() const override;

    /// For the message of the reward, which has changed the profile by now.
    void TakeReward(const VideoRewardMessage& message);

private:
    void OnVideoLoadEnded(bool isLoaded);
    Routine TimeoutWaitingForVideoLoad();

    Routine LeadThroughVideo(std::string placement, Completion rewarded);
    /// Tells the player why the placement shows nothing now, if it does not.
    bool RefuseForLimits(const std::string& placement);
    Routine PrepareVideo(std::string placement);
    Routine PlayVideo(std::string placement, QelAdsProvider::View* view);
    Routine PlayInterstitial(std::string placement, Completion closed);

    /// Sends the stored receipt until the server has answered. `answered` fails if the first try does.
    Routine DeliverReceipt(bool isPlayerWaiting, Completion answered);
    void TellOfDelay();

    LoadingState videoLoadState = LoadingState::NONE;
    bool didLastVideoLoadSucceed = false;
    RoutineHandle WaitingForVideoLoad;
    RoutineHandle showing;
    RoutineHandle delivering;
};
