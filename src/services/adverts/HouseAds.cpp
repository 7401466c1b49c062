/*
 * Plays local trailers as adverts and signs a receipt for each rewarded one that was watched to
 * its end. A load waits half a second and then keeps its unit in `loadedUnit`; showing that unit
 * clears it, so another rewarded show needs another load. A later load replaces the unit of an
 * earlier one. Interstitials need no load.
 */
#include "services/adverts/HouseAds.h"

#include "core/codecs/Hmac.h"
#include "core/util/Guid.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Templates.h"
#include "net/transport/JVSettings.h"
#include "services/adverts/screens/HouseTrailer.h"
#include "services/analytics/CommonEvents.h"

COMPONENT(HouseAds);

// Like a real network, it never answers within the frame in which it was asked.
void HouseAds::LoadRewardedVideo(std::string adUnitId, Completion loaded) {
    StartRoutine(Load(std::move(adUnitId), std::move(loaded)));
}

Routine HouseAds::Load(std::string adUnitId, Completion loaded) {
    constexpr float loadingSeconds = 0.5f;
    co_await RealSeconds(loadingSeconds);
    loadedUnit = adUnitId;
    // An empty unit fails and also leaves nothing loaded.
    loadedUnit.empty() ? loaded.Fail() : loaded.Done();
}

bool HouseAds::IsRewardedVideoAvailable(std::string_view adUnitId) const {
    return !adUnitId.empty() && loadedUnit == adUnitId;
}

Routine HouseAds::ShowRewardedVideo(std::string adUnitId, VideoCustomData customData, View* view) {
    // `view` stays untouched here, so the caller finds the result it began with, which is Failed
    // by default.
    if (!IsRewardedVideoAvailable(adUnitId)) co_return;
    // Cleared before the trailer starts, so the video counts as used even if the player leaves
    // early.
    loadedUnit.clear();
    bool hasLeft = false;
    co_await ShowTrailer(true, &hasLeft);
    if (hasLeft) {
        view->result = View::Result::LeftEarly;
        co_return;
    }
    // The text is written once, and the same string is signed and handed over. Writing it a second
    // time could give other bytes, which the signature would not match.
    const std::string receipt = VideoReceipt{NewGuid(), customData}.ToText();
    *view = {View::Result::Watched, receipt, Hmac::Sign(receipt, JVSettings::storeKey)};
}

Routine HouseAds::ShowInterstitial() {
    bool hasLeft = false;
    co_await ShowTrailer(false, &hasLeft);
}

Routine HouseAds::ShowTrailer(bool earnsReward, bool* hasLeft) {
    const Ref<HouseTrailer> trailer = Instantiate("adverts/house-trailer", GetObject())->GetComponent<HouseTrailer>();
    // Removes the trailer when the routine ends, even if it is stopped halfway. The check covers a
    // trailer that has gone before.
    const Hold shown([trailer] {
        if (trailer) Destroy(trailer->GetObject());
    });
    Analytics::TrackAdRevenue("house", {{"format", earnsReward ? "rewarded_video" : "interstitial"}, {"revenue", 0}});
    co_await trailer->Play(trailersShown++, earnsReward);
    *hasLeft = trailer->HasLeft();
}
