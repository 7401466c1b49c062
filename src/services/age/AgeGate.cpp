#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentClass.h"
#include "engine/storage/Preferences.h"
#include "services/age/AgeFeaturesData.h"
#include "services/analytics/CommonEvents.h"
#include "services/platform/IAgeGate.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr std::string_view underageKey = "UnderagePlayer";
constexpr std::string_view underageForSocialNetworkKey = "UnderageForSocialNetwork";
constexpr std::string_view adsConsentKey = "AdsConsent";

void StoreAnswer(std::string_view key, bool answer) {
    Preferences::SetInt(key, answer ? 1 : 0);
    Preferences::Save();
}

/// Keeps the player's answers on this device: whether he is old enough, but not his age, and whether he agrees to
/// adverts.
class AgeGate : public Component, public IAgeGate {
public:
    bool PlayerAgeStatusSetYet() const override { return Preferences::HasKey(underageKey); }
    bool IsPlayerUnderage() const override { return IsTooYoung(underageKey); }

    bool PlayerAllowedToSeeAds() const override {
        return !IsPlayerUnderage() && (!IsConsentRequired() || Preferences::GetInt(adsConsentKey) == 1);
    }
    bool MayOfferAds() const override {
        return PlayerAllowedToSeeAds() || (!IsPlayerUnderage() && !Preferences::HasKey(adsConsentKey));
    }

    void AskAdsConsent(Completion agreed) override {
        if (PlayerAllowedToSeeAds()) return agreed.Done();
        if (IsPlayerUnderage()) return agreed.Fail();
        ShowAdsConsentPopup(std::move(agreed));
    }
    void ShowAdsConsentPopup(Completion agreed) override {
        const Completion answer([agreed](Outcome outcome) {
            if (outcome != Outcome::Dropped) StoreAnswer(adsConsentKey, outcome == Outcome::Done);
            if (outcome == Outcome::Done) Analytics::TrackAdsConsent();
            agreed.Finish(outcome);
        });
        UIManager::Instance()->QueuePush("frontEnd_adsConsent", ScreenInfo().Add("Answer", answer));
    }

    bool IsSocialNetworkLocked() const override {
        const bool isTooYoung = IsPlayerUnderage() || IsTooYoung(underageForSocialNetworkKey);
        return isTooYoung && IsListed(MenuType::Social_Connect);
    }
    bool IsMenuAgeLocked(MenuType menu) const override { return IsPlayerUnderage() && IsListed(menu); }

    void ShowAgeGatePopup(bool showCloseButton) override {
        UIManager::Instance()->QueuePush("frontEnd_ageGate", ScreenInfo().Add("showCloseButton", showCloseButton));
    }
    void MarkPlayerByAge(int age) override {
        if (!FeatureSwitches::AgeGate_Active()) return;
        StoreAnswer(underageForSocialNetworkKey, age < MiscParams::SocialNetworkMinimumAge());
        StoreAnswer(underageKey, age < GameSegmentationManager::Instance().AgeGate);
    }

private:
    static bool IsTooYoung(std::string_view key) {
        return Preferences::GetInt(key, FeatureSwitches::AgeGate_Active() ? 1 : 0) == 1;
    }
    static bool IsConsentRequired() { return GameSegmentationManager::Instance().AdsConsentRequired; }
    static bool IsListed(MenuType menu) {
        const auto locksIt = [menu](const AgeFeaturesData& row) { return row.MenuAgeLocked == menu; };
        return FeatureSwitches::AgeGate_Active() && menu != MenuType::None &&
               AgeFeaturesDataManager::Instance().Find(locksIt);
    }
};
COMPONENT(AgeGate);

}  // namespace
