#include "ui/framework/screens/UIScreen.h"

#include "engine/canvas/Canvas.h"
#include "engine/templates/Fields.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/screens/Neighbour.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(BaseUIScreen);

namespace {

constexpr const char* layerAboveBars = "UI Menus";
constexpr int orderAboveBars = 100;

}  // namespace

void UIScreen::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, destroyOnPop, overlayPopup, keepUnderlyingScreen, tweenAutomatically, preventTweens, hideOnFocusLost,
           hideTopBottomBar, hideFocusRoots, introTween, outroTween);
    ACTIONS(f, Back, Home, CloseScreen);
}

void UIScreen::OnRemove() {
    for (IScreenObserver* observer : FindAll<IScreenObserver>()) observer->OnScreenRemoved(templateShortName);
}

Routine UIScreen::PushRoutine(ScreenInfo info) {
    infoParam = info;
    if (hideTopBottomBar) HideTopBar();
    co_await NextFrame();
}

void UIScreen::HideTopBar() {
    ITopBar* topBar = FindFirst<ITopBar>();
    if (!topBar) return;
    hiddenTopBar = topBar->HideTopBar();
    if (const auto canvas = GetComponent<Canvas>()) {
        canvas->SetSortingLayer(layerAboveBars);
        canvas->SetSortingOrder(std::max(canvas->GetSortingOrder(), orderAboveBars));
    }
}

Routine UIScreen::PopRoutine() {
    const Ref<UIScreen> below = UIManager::Instance()->UnderTargetScreen(templateShortName);
    if (keepUnderlyingScreen && below && !below->overlayPopup) below->skipsNextIntro = true;
    infoParam.ExecutePopRoutineCallback();
    hiddenTopBar.Release();
    co_await NextFrame();
}

void UIScreen::PostPush() {
    playedOutro = false;
    if (tweenAutomatically && introTween) introTween->PlayWithCallback({this, &UIScreen::PostTween});
}

void UIScreen::PostTween() {
    for (IScreenObserver* observer : FindAll<IScreenObserver>()) observer->OnScreenSettled(templateShortName);
}

Routine UIScreen::MakeWay() {
    playedOutro = true;
    co_await outroTween->PlayAndWait();
}

void UIScreen::OnFocus() {
    const bool skipsIntro = std::exchange(skipsNextIntro, false) && !playedOutro;
    if (preventTweens || skipsIntro) return;
    playedOutro = false;
    if (!introTween) return OnFocusCallback();
    introTween->PlayWithCallback({this, &UIScreen::OnFocusCallback});
}

void UIScreen::FocusTweens() {
    if (preventTweens) return;
    if (!hideOnFocusLost || !introTween) return OnFocusCallback();
    introTween->PlayWithCallback({this, &UIScreen::OnFocusCallback});
}

void UIScreen::OnFocusCallback() {
    if (hideOnFocusLost) SetFocusRootState(true);
    if (introTween) PostTween();
}

void UIScreen::OnLostFocus() {
    if (hideOnFocusLost && !preventTweens) SetFocusRootState(false);
}

void UIScreen::OnMenuChange(Completion done) {
    if (!outroTween) return done.Done();
    outroTween->Play(std::move(done));
}

void UIScreen::Back() {
    if (UIManager::Instance()->IsScreenTransitionIdle()) CloseScreen();
}

void UIScreen::Home() {
    if (ITopBar* topBar = FindFirst<ITopBar>()) topBar->OnClickHome();
}

void UIScreen::CloseScreen() {
    if (std::exchange(isClosing, true)) return;
    const Ref<UIScreen> below = UIManager::Instance()->UnderTargetScreen(templateShortName);
    if (ITopBar* topBar = FindFirst<ITopBar>(); topBar && !below) topBar->ShowMainMenuIcon();
    if (ITitleBar* titleBar = FindFirst<ITitleBar>()) titleBar->HideTitleBarOnClose();
    if (!tweenAutomatically || !outroTween) return Close();

    // However the outro ends, the screen goes, unless it was pushed again meanwhile.
    outroTween->Play(Completion(this, [this](Outcome) {
        if (isClosing) Close();
    }));
    if (below) below->OnScreenAboveClosing();
}

void UIScreen::Close() {
    isClosing = true;
    const Ref<UIManager> manager = UIManager::FindInstance();
    if (!manager || !manager->QueuePopOf(*this)) return;
    Neighbour<IBottomBar>().HandleBackButtonTransition();
}

void UIScreen::SetFocusRootState(bool shown) {
    for (const Ref<SceneObject> root : hideFocusRoots) {
        if (root) root->SetActive(shown);
    }
}
