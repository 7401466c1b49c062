#include "frontend/loading/SlideShowController.h"

#include "core/text/QelLocalization.h"
#include "core/util/QelRandom.h"
#include "engine/base/Guard.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "superstars/tables/SSGroupData.h"
#include "tutorial/tables/TipsData.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(SlideShowController);

namespace {

/// A loading screen may be gone in half a second, so its pictures cannot take that long.
constexpr float pictureFadeSeconds = 0.1f;

}  // namespace

void SlideShowController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, TipsImage, SuperstarTexture, title, description, tipNum, showPanelTween, showTipTween, hidePanelTween,
           hideTipTween, SlideShowInterval, superstarGroups);
}

void SlideShowController::OnCreate() {
    Singleton::OnCreate();
    World::KeepAcrossScenes(GetObject());
}

void SlideShowController::Start(TipsType type) {
    // Whatever goes on behind the tips can do without them.
    Guarded(nullptr, "Showing tips", [type] {
        if (!Instance()) Instantiate("frontend/slide-show");
        Instance()->TriggerSlideShow(type);
    });
}

void SlideShowController::Stop(Completion done) {
    Instance() ? Instance()->StopSlideShow(std::move(done)) : done.Done();
}

void SlideShowController::TriggerSlideShow(TipsType type) {
    const bool isPanelUp = showing.IsActive();
    showing.Stop();
    leaving.Stop();
    isNowShowing = true;
    GetComponent<Canvas>()->SetHitTesting(true);
    if (!isPanelUp) Show();
    showing = StartRoutine(ShowTips(type));
}

void SlideShowController::Show() {
    showPanelTween->Play();
}

Routine SlideShowController::ShowTips(TipsType type) {
    const std::vector<const TipsData*> tips = TipsDataManager::Instance().GetTipsList(type);
    while (!tips.empty()) {
        Populate(*tips[mCurrentTipIdx++ % tips.size()]);
        showTipTween->Play();
        co_await RealSeconds(SlideShowInterval);
        co_await hideTipTween->PlayAndWait();
    }
}

void SlideShowController::Populate(const TipsData& tip) {
    const std::string superstar = tip.SuperstarTexturePath.empty() ? PickSuperstarPicture() : tip.SuperstarTexturePath;
    ShowPicture(tip.TipImage, TipsImage, {.fadeInTime = pictureFadeSeconds});
    ShowPicture(superstar, SuperstarTexture, {.fadeInTime = pictureFadeSeconds});
    title->SetText(QelLocalization::Get(tip.Title));
    description->SetText(QelLocalization::Get(tip.Description));
    tipNum->SetText(std::to_string(tip.TipNum));
}

std::string SlideShowController::PickSuperstarPicture() const {
    const std::string& id = superstarGroups[QelRandom::GetRandomIndex(static_cast<int>(superstarGroups.size()))];
    const SSGroupData* group = SSGroupDataManager::Instance().GetData(id, AllowNull);
    return group ? group->PortraitTextureBig : "";
}

void SlideShowController::StopSlideShow(Completion done) {
    if (!isNowShowing) return done.Done();
    showing.Stop();
    if (!leaving.IsActive()) leaving = StartRoutine(Leave());
    World::StartRoutine(AnswerWhenGone(std::move(done)));
}

Routine SlideShowController::Leave() {
    co_await Until([this] { return !showPanelTween->IsPlaying(); });
    GetComponent<Canvas>()->SetHitTesting(false);
    hideTipTween->Play();
    co_await hidePanelTween->PlayAndWait();
    isNowShowing = false;
}

Routine SlideShowController::AnswerWhenGone(Completion done) {
    co_await EndOf(leaving);
    isNowShowing ? done.Fail() : done.Done();
}
