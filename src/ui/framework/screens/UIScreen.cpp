/*
 * Gives a screen its default life between push and pop: parameters, tweens, focus and closing.
 * Intro and outro share isFadedOut, which is set when an outro starts and cleared when an intro
 * starts, and which decides whether a screen must be brought back into view. CloseScreen plays the
 * outro first and then calls Close, which only queues the pop; PopRoutine runs later, when the
 * manager reaches that request.
 */
#include "ui/framework/screens/UIScreen.h"

#include "engine/canvas/Canvas.h"
#include "engine/templates/Fields.h"
#include "ui/framework/screens/OptionalFields.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(BaseUIScreen);
MAY_BE_LEFT_OUT(UIScreen, introTween, outroTween);

namespace {

constexpr const char* layerAboveBars = "UI Menus";
constexpr int orderAboveBars = 100;

}  // namespace

void UIScreen::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, screenTitle, destroyOnPop, overlayPopup, keepUnderlyingScreen, tweenAutomatically, preventTweens,
           hideOnFocusLost, hideTopBottomBar, hideFocusRoots, introTween, outroTween);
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
    // Without a top bar the canvas keeps its sorting too, as there is nothing to lie above.
    if (!HasNeighbour<ITopBar>()) return;
    hiddenTopBar = Neighbour<ITopBar>().HideTopBar();
    RaiseCanvas({layerAboveBars, orderAboveBars});
}

void UIScreen::RaiseCanvas(const Sorting& least) {
    const Ref<Canvas> canvas = GetComponent<Canvas>();
    if (!canvas) return;
    // Only the first raise records the sorting. A kept screen that is pushed again would otherwise
    // take the raised values for its own. With order 20 and a least order of 100 the canvas goes
    // to 100 and is restored to 20; an order of 150 stays as it is.
    if (!ownSorting) ownSorting = {canvas->GetSortingLayer(), canvas->GetSortingOrder()};
    // Layers are compared by what FindSortingLayer returns for them, not by the spelling of their
    // names.
    canvas->SetSortingLayer(std::ranges::max(canvas->GetSortingLayer(), least.layer, {}, Canvas::FindSortingLayer));
    canvas->SetSortingOrder(std::max(canvas->GetSortingOrder(), least.order));
}

void UIScreen::RestoreCanvas() {
    if (!ownSorting) return;
    const Ref<Canvas> canvas = GetComponent<Canvas>();
    canvas->SetSortingLayer(ownSorting->layer);
    canvas->SetSortingOrder(ownSorting->order);
}

Routine UIScreen::PopRoutine() {
    const Ref<UIScreen> below = UIManager::Instance()->UnderTargetScreen(templateShortName);
    // The mark is left for the next OnFocus of the screen below, which uses it up.
    if (keepUnderlyingScreen && below && !below->overlayPopup) below->skipsNextIntro = true;
    infoParam.ExecutePopRoutineCallback();
    hiddenTopBar.Release();
    co_await NextFrame();
}

void UIScreen::PlayIntro(Callback<> onDone) {
    const bool wasFadedOut = std::exchange(isFadedOut, false);
    // With an intro, the outro is brought to its end and the intro takes over from there. Without
    // one, nothing else would undo the outro, so it is reset.
    if (wasFadedOut && outroTween) introTween ? outroTween->End() : outroTween->StopAndReset();
    introTween ? introTween->PlayWithCallback(std::move(onDone)) : onDone();
}

// Needs an outroTween, which OnMenuChange and CloseScreen test beforehand. The screen counts as
// faded out from the start of the outro, not from its end.
void UIScreen::PlayOutro(Completion done) {
    if (introTween) introTween->End();
    isFadedOut = true;
    outroTween->Play(std::move(done));
}

void UIScreen::PostPush() {
    // A faded-out screen gets its intro even when tweenAutomatically is off, or it would stay out
    // of sight after the push.
    if (tweenAutomatically || isFadedOut) PlayIntro(introTween ? Callback<>(this, &UIScreen::PostTween) : Callback<>());
}

void UIScreen::PostTween() {
    for (IScreenObserver* observer : FindAll<IScreenObserver>()) observer->OnScreenSettled(templateShortName);
}

Routine UIScreen::MakeWay() {
    co_await Answer([this](Completion done) { PlayOutro(std::move(done)); });
}

void UIScreen::OnFocus() {
    // The mark is cleared even when it has no effect. A screen that has faded out meanwhile plays
    // its intro in spite of it.
    const bool skipsIntro = std::exchange(skipsNextIntro, false) && !isFadedOut;
    if (!preventTweens && !skipsIntro) PlayIntro({this, &UIScreen::OnFocusCallback});
}

void UIScreen::FocusTweens() {
    if (preventTweens) return;
    hideOnFocusLost ? PlayIntro({this, &UIScreen::OnFocusCallback}) : OnFocusCallback();
}

void UIScreen::OnFocusCallback() {
    // When this follows an intro, the focus roots reappear only after the intro has ended.
    if (hideOnFocusLost) SetFocusRootState(true);
    if (introTween) PostTween();
}

void UIScreen::OnLostFocus() {
    if (hideOnFocusLost && !preventTweens) SetFocusRootState(false);
}

void UIScreen::OnMenuChange(Completion done) {
    // The menu change waits for this answer, so it must also come when there is no outro to play.
    if (!outroTween) return done.Done();
    PlayOutro(std::move(done));
}

void UIScreen::Back() {
    if (UIManager::Instance()->IsScreenTransitionIdle()) CloseScreen();
}

void UIScreen::Home() {
    Neighbour<ITopBar>().OnClickHome();
}

void UIScreen::CloseScreen() {
    if (std::exchange(isClosing, true)) return;
    const Ref<UIScreen> below = UIManager::Instance()->UnderTargetScreen(templateShortName);
    // A screen that has already faded out is not made to play its outro twice.
    if (!tweenAutomatically || !outroTween || isFadedOut) return Close();

    // However the outro ends, the screen goes, unless it was pushed again meanwhile.
    PlayOutro(Completion(this, [this](Outcome) {
        if (isClosing) Close();
    }));
    // Only the closing of the top screen uncovers the one below, and a screen that is itself
    // closing need not prepare to be seen.
    if (below && !below->isClosing && UIManager::Instance()->TopScreen() == this) below->OnScreenAboveClosing();
}

void UIScreen::Close() {
    isClosing = true;
    // The manager may already be gone, and then no pop is queued. Calling this again is harmless,
    // since QueuePopOf ignores a screen whose pop is waiting.
    if (const Ref<UIManager> manager = UIManager::FindInstance()) manager->QueuePopOf(*this);
}

void UIScreen::SetFocusRootState(bool shown) {
    for (const Ref<SceneObject> root : hideFocusRoots) {
        if (root) root->SetActive(shown);
    }
}
