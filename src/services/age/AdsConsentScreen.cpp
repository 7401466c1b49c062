#include "engine/network/Browser.h"
#include "engine/templates/Fields.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Tells what the game does with the player's data, and leads to the privacy policy for children.
class PrivacyAdvisoryScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        ACTIONS(f, OnClickPrivacyPolicy);
    }

private:
    void OnClickPrivacyPolicy() { OpenInBrowser(GameSegmentationManager::Instance().PrivacyPolicyChildren()); }
};

/// Asks whether the game may show adverts. Its parameter "Answer" is done when the player agrees, and failed when he
/// declines. The back key leaves the question open.
class AdsConsentScreen : public PrivacyAdvisoryScreen {
public:
    void Describe(Fields& f) override {
        PrivacyAdvisoryScreen::Describe(f);
        ACTIONS(f, OnClickConsent, OnClickDecline);
    }

    Routine PushRoutine(ScreenInfo info) override {
        answer = info.TryGet<Completion>("Answer");
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void OnClickConsent() { Give(Outcome::Done); }
    void OnClickDecline() { Give(Outcome::Failed); }
    void Give(Outcome outcome) {
        if (IsClosing()) return;
        CloseScreen();
        answer.Finish(outcome);
    }

    Completion answer;
};

}  // namespace

SCREEN("frontEnd_privacyAdvisory", PrivacyAdvisoryScreen);
SCREEN("frontEnd_adsConsent", AdsConsentScreen);
