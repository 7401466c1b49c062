/*
 * Carries out queued requests one by one, as pushes and pops on a stack whose front is the top
 * screen. A push lets the old top make way, makes or reuses the cached screen, puts it on the
 * stack and into the history, and then awaits its PushRoutine. A pop awaits PopRoutine, takes the
 * screen off, trims the history and may queue the screen visited before. Settle gives the focus
 * back once the queue is empty. A screen can vanish during a wait, so references are tested again
 * after it.
 */
#include "ui/framework/screens/UIManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "resources/quality/QelLODManager.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/screens/FrontEndCameraController.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr std::string_view superstarHubName = "frontEnd_roster_ss";
/// This leaves room for the shared bars between a screen and the next.
constexpr int orderStep = 2;

void SetTakesBackKey(UIScreen& screen, bool takes) {
    BackButtonManager::SetTakesBackKey({&screen, &UIScreen::Back}, takes);
}

// A screen of the same class is the same cached object, so it does not make way for itself. With
// keepUnderlyingScreen the next screen spares a full screen below it, but not a popup.
bool MustMakeWay(const UIScreen& top, const UIScreen& next) {
    const bool isKept = next.keepUnderlyingScreen && !top.overlayPopup;
    return &top.GetClass() != &next.GetClass() && top.outroTween && top.tweenAutomatically && !top.preventTweens &&
           !top.IsClosing() && !top.IsFadedOut() && !isKept;
}

void AnnounceOpening(std::string_view shortName) {
    for (IScreenObserver* observer : FindAll<IScreenObserver>()) observer->OnScreenOpening(shortName);
}

struct MadeScreens {
    std::set<const ComponentClass*> classes;
};

/// Making a screen stalls a weak device the first time, when its pictures are loaded, too.
bool MayStall(const ComponentClass& screenClass) {
    // Inserting succeeds only for a class that is not in the set yet, so a second push of it gives
    // false. On stronger devices nothing is recorded.
    return QelLODManager::IsLowEndDevice() && WorldService<MadeScreens>().classes.insert(&screenClass).second;
}

/// Forgets all that was visited after the last visit to this screen.
void ForgetSince(std::string_view shortName, ScreenHistory& history) {
    const ScreenHistory::Entries& visited = history.GetEntries();
    // Each turn drops the newest entry: A, B, C shrinks to A when A is wanted, and to nothing when
    // the name does not occur. The name is copied because its entry is erased during the call.
    while (!visited.empty() && visited.back().screenShortName != shortName)
        history.ForgetDownTo(std::string(visited.back().screenShortName));
}

void UseFrontEndCamera(UIScreen& screen) {
    const Ref<FrontEndCameraController> holder = FrontEndCameraController::Instance();
    const Ref<Camera> camera = holder ? holder->GetFrontEndUICam() : nullptr;
    if (!camera) return;
    screen.GetComponent<Canvas>()->SetCamera(camera);
    screen.GetObject().SetLayerOfSubtree(camera->GetObject().GetLayer());
}

}  // namespace

// A screen that fails costs its own request: the stack stays usable.
Routine UIManager::CarryOutNextRequest() {
    const auto request = std::make_shared<Request>(std::move(queue.front()));
    // Taken off before the work starts, so an empty queue means to the steps below that no further
    // request is waiting.
    queue.pop_front();
    isScreenBusy = true;
    screenToPush = request->shortName;
    // Released however the routine ends, so a failure cannot leave the manager busy.
    const Hold busy([this] {
        isScreenBusy = false;
        screenToPush.clear();
    });
    onScreenChanging.Raise();
    if (request->IsPop()) {
        co_await Pop(request->screenToPop, request->overlapTransition);
        co_return;
    }
    try {
        co_await Push(request);
    } catch (...) {
        LogFailure(this, "Pushing " + request->shortName);
        // A screen that failed halfway must not be reused from the cache; the next push makes a
        // new one. Its stack entry goes next, and only then can Settle find the right top.
        if (const Ref<UIScreen> failed = FindCached(*request->screenClass)) Destroy(failed->GetObject());
        ForgetDestroyedScreens();
        Settle();
    }
}

Routine UIManager::Push(std::shared_ptr<Request> request) {
    const Ref<UIScreen> previousTop = TopScreen();
    AnnounceOpening(request->shortName);
    if (previousTop && MustMakeWay(*previousTop, UITemplates::RequireTemplateComponent<UIScreen>(request->shortName))) {
        co_await previousTop->MakeWay();
    }

    Hold waitIndicator;
    if (MayStall(*request->screenClass)) {  // the indicator is drawn first
        waitIndicator = Neighbour<IWaitIndicator>().ShowInstant();
        co_await NextFrame();
    }
    const Ref<UIScreen> screen = Prepare(*request);
    // Must be asked before PutOnTop, after which every pushed screen has an index. A screen that
    // merely moves up is no newcomer.
    newcomer = IndexOf(screen) < 0 ? screen : nullptr;
    screenToPush.clear();
    PutOnTop(*screen, *request);
    co_await screen->PushRoutine(request->info);
    waitIndicator.Release();
    // The screen may have been destroyed while its PushRoutine ran.
    if (screen) FinishPush(*screen, previousTop);
}

Ref<UIScreen> UIManager::Create(std::string_view shortName) {
    UIScreen& prototype = UITemplates::RequireTemplateComponent<UIScreen>(shortName);
    if (!prototype.GetComponent<Canvas>()) Throw("The screen {} has no canvas: its template needs a frame", shortName);
    const Ref<UIScreen> screen = Instantiate(prototype);
    // Drops the references whose screens are gone, before the new one is added.
    std::erase_if(cache, std::logical_not());
    cache.push_back(screen);
    // Set before Setup, which may already ask for the name.
    screen->templateShortName = shortName;
    UseFrontEndCamera(*screen);
    screen->Setup();
    screen->hasBeenSetup = true;
    return screen;
}

Ref<UIScreen> UIManager::Prepare(const Request& request) {
    const Ref<UIScreen> screen = FindCached(*request.screenClass);
    if (!screen) return Create(request.shortName);
    screen->templateShortName = request.shortName;
    screen->isClosing = false;
    // A screen that is pushed again while on top is already active and focused; it only gets the
    // new parameters through PushRoutine.
    if (screen == TopScreen()) return screen;

    screen->GetObject().SetActive(true);
    const bool startsAfresh = screen->overlayPopup || request.shortName == superstarHubName;
    if (startsAfresh && IsRepeatScreen(request.shortName)) {
        screen->Setup();
    } else {
        // Tweens are held back just for this OnFocus, because the push itself follows.
        screen->preventTweens = true;
        screen->OnFocus();
    }
    screen->preventTweens = false;
    return screen;
}

void UIManager::PutOnTop(UIScreen& screen, Request& request) {
    screen.RestoreCanvas();
    for (const Stacked& entry : stack) {
        const Ref<Canvas> below =
            entry.screen && entry.screen != &screen ? entry.screen->GetComponent<Canvas>() : nullptr;
        // Two canvases below with orders 0 and 2 ask for 2 and 4, so the new one ends above both
        // with a free order between.
        if (below) screen.RaiseCanvas({below->GetSortingLayer(), below->GetSortingOrder() + orderStep});
    }
    onScreenPushed.Raise(screen);

    // A screen that is already on the stack moves up with its old entry. It stands there once and
    // adds the new claim to those it holds.
    Stacked entry = TakeOffStack(screen);
    entry.shortName = request.shortName;
    entry.claims.push_back(std::move(request.claim));
    stack.insert(stack.begin(), std::move(entry));
    // The main menu stays out of the history; Recover waits for it instead of pushing it.
    if (request.shortName != mainMenuRootName) history.Record(request.shortName, request.info);
    SetTakesBackKey(screen, true);
}

void UIManager::FinishPush(UIScreen& screen, Ref<UIScreen> previousTop) {
    // Cleared ahead of the callbacks below, so they find the push finished.
    isScreenBusy = false;
    newcomer = nullptr;
    const bool wasOnTop = previousTop == &screen;
    // Focus owed to the old top lapses when another screen covers it, but stays owed if the same
    // screen was pushed again.
    topAwaitsFocus &= wasOnTop;
    if (previousTop && !wasOnTop) previousTop->OnLostFocus();
    // Starts at 1 to pass over the new top. A popup hides nothing.
    for (int i = 1; i < GetScreenCount() && !screen.overlayPopup; ++i) {
        if (const Ref<UIScreen> covered = GetScreen(i)) covered->OnHideByOtherScreen();
    }
    ShowScreensFrom(0);
    onScreenPostPushed.Raise(screen);
    onScreenPostUpdate.Raise(screen);
    if (!wasOnTop) screen.PostPush();
    if (!wasOnTop && screen.IsClosing()) screen.Close();  // it may have asked before it was on the stack
    Settle();
}

/// Takes them off the stack, which ends their notices. False if there were none.
bool UIManager::ForgetDestroyedScreens() {
    // Holds the entries until the return, so their notices end when the stack is in order again.
    std::vector<Stacked> left;
    // Runs from the bottom up, so removing an entry does not shift those still to be visited.
    for (int i = GetScreenCount() - 1; i >= 0; --i) {
        if (stack[i].screen) continue;
        topAwaitsFocus |= i == 0;
        history.ForgetOnly(stack[i].shortName);
        left.push_back(TakeOffStack(stack[i].screen));
    }
    return !left.empty();
}

Routine UIManager::Pop(Ref<UIScreen> screen, bool overlapTransition) {
    if (!screen) co_return Settle();
    SetTakesBackKey(*screen, false);
    // What lies below a full screen must show before its PopRoutine runs. A popup has not hidden
    // it in the first place.
    if (screen == GetNonOverlayPopupTopScreen()) ShowScreensFrom(IndexOf(screen) + 1);
    try {
        co_await screen->PopRoutine();
    } catch (...) {
        LogFailure(screen.Get(), "PopRoutine");
    }
    if (screen) onScreenPopped.Raise(*screen);
    // Tested again, because a listener of onScreenPopped may have destroyed the screen.
    if (screen) RemoveFromStack(*screen, !overlapTransition);
}

void UIManager::RemoveFromStack(UIScreen& screen, bool refocus) {
    const bool wasOnTop = TopScreen() == &screen;
    // Read before it is overwritten below. If two pops are queued, the first leaves it set, as
    // Settle does nothing while the second waits.
    const bool followsAnother = topAwaitsFocus;
    const Stacked left = TakeOffStack(screen);  // its notice ends with this call, when the stack is in order again
    // If a queued push wants this class, the object is only switched off and serves again.
    const bool isWantedAgain = std::ranges::count(queue, &screen.GetClass(), &Request::screenClass) > 0;
    if (screen.destroyOnPop && !isWantedAgain) {
        Destroy(screen.GetObject());
    } else {
        screen.GetObject().SetActive(false);
    }

    if (wasOnTop) {
        history.ForgetDownTo(screen.GetTemplateShortName());
    } else {
        history.ForgetOnly(screen.GetTemplateShortName());
    }
    // Who leaves several screens at once, as with the home tab, wants the one below them.
    if (wasOnTop && followsAnother && !stack.empty()) ForgetSince(stack.front().shortName, history);
    if (wasOnTop && queue.empty()) BringBackFromHistory();
    if (wasOnTop) topAwaitsFocus = refocus;
    if (refocus) Settle();
    onScreenPostUpdate.Raise(screen);
}

/// The screen that was visited before the popped one may have been taken from under it.
void UIManager::BringBackFromHistory() {
    const ScreenHistory::Entries& visited = history.GetEntries();
    // With A and B visited and B popped, A is the newest entry. It is queued only if it is not on
    // top already.
    if (!TopScreen() || visited.empty() || IsOnTop(visited.back().screenShortName)) return;
    QueuePush(visited.back().screenShortName, visited.back().info, true);
}

/// After the last of a run of requests, whichever way they went: what should be seen now is brought back.
void UIManager::Settle() {
    const Ref<UIScreen> top = TopScreen();
    // With requests waiting, topAwaitsFocus stays set for a later call.
    if (!top || !queue.empty()) return;
    ShowScreensFrom(0);
    const Ref<UIScreen> ground = GetNonOverlayPopupTopScreen();
    // The screen lying directly on the uppermost full one. If that had made way, it plays its
    // intro again under a cover that keeps it visible.
    const Ref<UIScreen> cover = GetScreen(IndexOf(ground) - 1);
    if (cover && cover->keepUnderlyingScreen && ground->IsFadedOut() && !ground->IsClosing()) ground->PlayIntro({});
    if (top->IsClosing()) return;
    // The exchange comes first, so the flag is used up even when the top is faded out as well. A
    // closing top returns earlier and leaves it set.
    if (std::exchange(topAwaitsFocus, false) || top->IsFadedOut()) top->OnFocus();
}

/// Down to the first screen that covers all below it.
void UIManager::ShowScreensFrom(int index) const {
    // With a popup over two full screens, the popup and the first full screen are shown, and the
    // second is not reached.
    for (; index < GetScreenCount(); ++index) {
        const Ref<UIScreen> screen = GetScreen(index);
        if (!screen) continue;
        screen->OnShowByOtherScreen();
        if (!screen->overlayPopup) return;
    }
}
