#include "engine/routines/Waits.h"
#include "engine/scene/Component.h"
#include "engine/templates/Fields.h"
#include "profile/account/GRPlayerData.h"
#include "services/analytics/CommonEvents.h"
#include "services/platform/IAdverts.h"

namespace {

/// The pre-battle popup's plate for a rewarded video, and the mark of the bonus that one has earned.
class PreBattleAdvert : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, adBtn, pendingBonusEffect);
        ACTIONS(f, OnPlayAdClick);
    }

    void OnEnable() override { StartRoutine(KeepUpToDate()); }
    void OnDisable() override { StopAllRoutines(); }

private:
    static constexpr std::string_view placement = "PreBattle";

    Routine KeepUpToDate() {
        for (;;) {
            Refresh();
            co_await RealSeconds(2);
        }
    }

    void Refresh() {
        IAdverts& adverts = Neighbour<IAdverts>();
        const bool isActive = adverts.IsAdvertPlacementActive(placement);
        const bool hasVideo = isActive && adverts.IsRewardedVideoAvailable(placement);
        if (isActive && !hasVideo) adverts.LoadRewardedVideo(placement);

        const bool isOffered = hasVideo && !adverts.HasPendingBonus() && !IsCoolingDown();
        adBtn->SetActive(isOffered);
        pendingBonusEffect->SetActive(adverts.HasPendingBonus());
        if (isOffered && !std::exchange(wasReported, true)) Analytics::TrackAdSurfaced("Incentivized", placement);
    }

    static bool IsCoolingDown() {
        const int wait = GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime(placement);
        return wait > 0 && wait != AdvertCounters::never;
    }

    void OnPlayAdClick() {
        IAdverts& adverts = Neighbour<IAdverts>();
        if (adverts.IsAdvertPlacementActive(placement)) adverts.ShowRewardedVideo(placement);
    }

    Ref<SceneObject> adBtn;
    Ref<SceneObject> pendingBonusEffect;

    bool wasReported = false;
};

}  // namespace

COMPONENT(PreBattleAdvert);
