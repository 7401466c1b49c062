/*
 * Shows a banner with a text and, unless it is to stay forever, starts a routine that waits, plays
 * the hiding tween, tells the listeners and destroys the banner.
 */
#include "ui/framework/overlays/BannerController.h"

#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

SCREEN("frontEnd_banner", BannerController);

Ref<BannerController> BannerController::CreateAndShowBanner(SceneObject& parent, std::string_view text,
                                                            float autoHideTime) {
    const auto banner = Instantiate(UITemplates::RequireTemplateComponent<BannerController>("frontEnd_banner"), parent);
    banner->ShowBanner(text, autoHideTime);
    return banner;
}

void BannerController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, bannerText, showBannerTween, hideBannerTween);
}

void BannerController::ShowBanner(std::string_view text, float autoHideTime) {
    bannerText->SetTemplateText(text);
    showBannerTween->Play();
    // Ends the countdown of an earlier call, which would otherwise take the new text away too
    // soon.
    hiding.Stop();
    if (autoHideTime != forever) hiding = World::StartRoutine(HideAfter(autoHideTime));
}

// On the world and in real time: the banner goes even if it is switched off meanwhile, or the game stands still.
Routine BannerController::HideAfter(float seconds) {
    // As a local of the routine it lasts until the routine ends, so the listeners below still run
    // under the lock.
    const InputLock::Hold lock;
    co_await RealSeconds(seconds);
    co_await hideBannerTween->PlayAndWait();
    // Fetched before the listeners run, since one of them may destroy this component.
    const Ref<SceneObject> banner = GetObject();
    onBannerHideComplete.Done();
    Destroy(banner);
}
