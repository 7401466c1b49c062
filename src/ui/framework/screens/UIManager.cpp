/*
 * Turns requests to open and close screens into a queue, and works through it from OnFrame, which
 * starts a request only while no transition is running. A push that the notice manager does not
 * let in becomes a notice instead of a request. A queued pop marks its stack entry at once, yet
 * the entry stays on the stack until the request is carried out. ForceClearQueue and
 * ClearStackImmediate cut across this order: they stop the running routine and destroy screens
 * directly.
 */
#include "ui/framework/screens/UIManager.h"

#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(UIManager);

void UIManager::QueuePush(std::string_view shortName, ScreenInfo info, bool calledByGNM) {
    if (shortName.empty()) return;
    // The template is looked up before the notices are asked, so an unknown name throws here at
    // the caller and not later, when its notice would open.
    const ComponentClass& screenClass = UITemplates::RequireTemplateComponent<UIScreen>(shortName).GetClass();

    const Ref<GameNoticeManager> notices = GameNoticeManager::Instance();
    if (notices && !calledByGNM && !notices->LetsScreenIn(shortName)) {
        return UIScreenNoticeNode::CreateUIScreenNotice(std::string(shortName), info);
    }
    // The claim is taken even when the notice manager itself asked for the push. Without a notice
    // manager the request carries an empty Hold.
    queue.push_back({.screenClass = &screenClass,
                     .shortName = std::string(shortName),
                     .info = info,
                     .claim = notices ? notices->ClaimScreen(shortName) : Hold()});
    onScreenQueued.Raise(screenClass, false);
}

Ref<UIScreen> UIManager::QueuePop(bool overlapTransition) {
    // Entries already marked are skipped, so repeated calls walk down the stack. With three
    // unmarked screens, three calls return indices 0, 1 and 2, and the fourth returns null, which
    // ends the loop in QueuePopToClearStack.
    const auto next =
        std::ranges::find_if(stack, [](const Stacked& entry) { return entry.screen && !entry.popIsQueued; });
    if (next == stack.end()) return nullptr;
    const Ref<UIScreen> screen = next->screen;
    QueuePopOf(*screen, overlapTransition);
    return screen;
}

bool UIManager::QueuePopOf(UIScreen& screen, bool overlapTransition) {
    const int index = IndexOf(screen);
    // The test and the marking are one step, so a screen gets at most one pop request however
    // often this is called.
    if (index < 0 || std::exchange(stack[index].popIsQueued, true)) return false;
    screen.preventTweens = true;
    // IsOpen reports false from here on, although the screen has yet to leave the stack.
    screen.isClosing = true;
    // The short name stays empty, and that is what makes Request::IsPop true.
    queue.push_back({.screenClass = &screen.GetClass(), .screenToPop = screen, .overlapTransition = overlapTransition});
    onScreenQueued.Raise(screen.GetClass(), true);
    return true;
}

Ref<UIScreen> UIManager::QueuePopThrough(Ref<UIScreen> screen) {
    // The screens above are queued first, so the stack is taken down from the top.
    QueuePopAbove(screen);
    return screen && QueuePopOf(*screen) ? screen : nullptr;
}

void UIManager::QueuePopAbove(Ref<UIScreen> screen) {
    // Queuing a pop leaves the stack as it is, so the indices hold during the loop. For a screen
    // at index 2 it queues 0 and 1; for one that is not stacked the index is -1 and nothing is
    // queued.
    for (int i = 0; i < IndexOf(screen); ++i) {
        if (const Ref<UIScreen> above = GetScreen(i)) QueuePopOf(*above);
    }
    if (screen && screen->GetTemplateShortName() == mainMenuRootName) history.Clear();
}

void UIManager::QueuePopToClearStack() {
    while (QueuePop()) continue;
}

void UIManager::ForceClearQueue() {
    const std::deque<Request> dropped = std::exchange(queue, {});  // their notices end when the stack is in order again
    // The routines stop before any screen is destroyed, so none of them resumes with a screen that
    // is gone.
    StopAllRoutines();
    if (newcomer) Destroy(newcomer->GetObject());
    for (int i = 0; i < GetScreenCount(); ++i) {
        // The request for this pop has just been dropped, and the mark would make QueuePopOf
        // refuse a new one, so the screen has to go now.
        if (stack[i].popIsQueued && stack[i].screen) Destroy(stack[i].screen->GetObject());
    }
    ForgetDestroyedScreens();
    Settle();
}

// The notices go first: otherwise each screen that leaves would start the next one in the dying scene.
void UIManager::ClearStackImmediate(NextScene scene) {
    if (const auto notices = GameNoticeManager::Instance()) notices->ClearAll();
    // A battle that leads straight to the next one keeps what was saved before the first.
    if (scene == NextScene::Battle && IndexOf(mainMenuRootName) >= 0) history.SaveForBattle();
    history.Clear();
    recovery.Stop();
    transition.Stop();
    // The stack is emptied before the first event is raised, so a handler that asks for the top
    // screen gets none. The screen is tested again after the event because a handler may have
    // destroyed it.
    for (const Stacked& entry : std::exchange(stack, {})) {
        if (entry.screen) onScreenPopped.Raise(*entry.screen);
        if (entry.screen) Destroy(entry.screen->GetObject());
    }
    cache.clear();
    topAwaitsFocus = false;
    const std::deque<Request> dropped = std::exchange(queue, {});
}

void UIManager::WarmupScreen(std::string_view shortName) {
    const Ref<UIScreen> prototype = UITemplates::GetTemplateComponent<UIScreen>(shortName);
    if (!prototype) return;
    Ref<UIScreen> screen = FindCached(prototype->GetClass());
    if (!screen) {
        screen = Create(shortName);
        screen->GetObject().SetActive(false);
    }
    // This also applies to an instance that already existed, even if it is on the stack now.
    screen->destroyOnPop = false;
}

Ref<UIScreen> UIManager::GetScreen(int index) const {
    return index >= 0 && index < GetScreenCount() ? stack[index].screen : nullptr;
}

bool UIManager::IsOpen(std::string_view shortName) const {
    const Ref<UIScreen> prototype = UITemplates::GetTemplateComponent<UIScreen>(shortName);
    const Ref<UIScreen> screen = prototype ? FindCached(prototype->GetClass()) : nullptr;
    return screen && IndexOf(screen) >= 0 && !screen->IsClosing();
}

Ref<UIScreen> UIManager::UnderTargetScreen(std::string_view shortName) const {
    const int index = IndexOf(shortName);
    // Without the test, a missing name would give -1 + 1 = 0 and return the top screen.
    return index < 0 ? nullptr : GetScreen(index + 1);
}

Ref<UIScreen> UIManager::GetNonOverlayPopupTopScreen() const {
    for (const Stacked& entry : stack) {
        if (entry.screen && !entry.screen->overlayPopup) return entry.screen;
    }
    return nullptr;
}

void UIManager::DisplayCurrentScreen(bool show) {
    if (TopScreen()) TopScreen()->GetObject().SetActive(show);
}

void UIManager::OnFrame() {
    // While a transition runs, destroyed screens are left on the stack, so that it is not
    // rearranged under the routine.
    if (!isScreenBusy && ForgetDestroyedScreens()) Settle();
    if (!isScreenBusy && !queue.empty()) transition = StartRoutine(CarryOutNextRequest());
    // The count is read anew on each pass because an update may change the stack.
    for (int i = 0; i < GetScreenCount(); ++i) {
        UIScreen* screen = stack[i].screen.Get();
        if (screen) Guarded(screen, "ManagedUpdate", [&] { screen->ManagedUpdate(); });
    }
}

int UIManager::IndexOf(std::string_view shortName) const {
    const auto found = std::ranges::find(stack, shortName, &Stacked::shortName);
    return found == stack.end() ? -1 : static_cast<int>(found - stack.begin());
}

int UIManager::IndexOf(Ref<UIScreen> screen) const {
    const auto found = std::ranges::find(stack, screen, &Stacked::screen);
    return found == stack.end() ? -1 : static_cast<int>(found - stack.begin());
}

Ref<UIScreen> UIManager::FindCached(const ComponentClass& screenClass) const {
    for (const Ref<UIScreen> screen : cache) {
        // The class must match exactly; an instance of a derived class is not found.
        if (screen && &screen->GetClass() == &screenClass) return screen;
    }
    return nullptr;
}

// The claims move out with the entry, so the caller decides how long they are held. A screen that
// is not stacked comes back in an entry without a name or claims.
UIManager::Stacked UIManager::TakeOffStack(Ref<UIScreen> screen) {
    const int index = IndexOf(screen);
    if (index < 0) return {screen};
    Stacked entry = std::move(stack[index]);
    stack.erase(stack.begin() + index);
    return entry;
}
