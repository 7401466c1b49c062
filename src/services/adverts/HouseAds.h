#pragma once

#include "services/adverts/QelAdsProvider.h"

/// Stands in for an advertising network on this machine. Its videos are short trailers with the game's own wrestlers,
/// and it signs its receipts with the key of the local server's stand-ins.
class HouseAds : public QelAdsProvider {
public:
    void LoadRewardedVideo(std::string adUnitId, Completion loaded) override;
    bool IsRewardedVideoAvailable(std::string_view adUnitId) const override;
    Routine ShowRewardedVideo(std::string adUnitId, VideoCustomData customData, View* view) override;
    Routine ShowInterstitial() override;

private:
    Routine Load(std::string adUnitId, Completion loaded);
    /// `hasLeft` hears whether the player has left before the end.
    Routine ShowTrailer(bool earnsReward, bool* hasLeft);

    std::string loadedUnit;
    int trailersShown = 0;
};
