#pragma once

#include <deque>

#include "core/QelSingleton.h"
#include "engine/base/Event.h"
#include "ui/framework/screens/ScreenHistory.h"
#include "ui/framework/screens/UIScreen.h"

/// Owns the stack of screens. Features ask for a push by short name or for a pop; the requests are carried out one at
/// a time, in their order. Together with `GameNoticeManager` it is one machine, which docs/screens.md describes.
/// There is one instance of each screen class.
class UIManager : public QelSingleton<UIManager> {
public:
    enum class NextScene { Battle, Other };
    static constexpr std::string_view mainMenuRootName = "frontEnd_main_menu_root";

    /// The screen's class, and whether the request is a pop.
    Event<const ComponentClass&, bool> onScreenQueued;
    /// First in every push and pop.
    Event<> onScreenChanging;
    /// Before it enters the stack.
    Event<UIScreen&> onScreenPushed;
    Event<UIScreen&> onScreenPostPushed;
    Event<UIScreen&> onScreenPopped;
    /// Last in every push and pop.
    Event<UIScreen&> onScreenPostUpdate;

    /// Waits its turn in the notice queue, unless the notice being shown lets it in or `calledByGNM` is set.
    /// Throws for a name without a template; an empty name is ignored.
    void QueuePush(std::string_view shortName, ScreenInfo info = {}, bool calledByGNM = false);
    /// Of the uppermost screen that is not about to be popped already; empty when there is none.
    /// With `overlapTransition` the screen below gets no focus.
    Ref<UIScreen> QueuePop(bool overlapTransition = false);
    /// False if it is not on the stack, or about to be popped already.
    bool QueuePopOf(UIScreen& screen, bool overlapTransition = false);
    /// Pops a `T` and all above it.
    template <class T>
    Ref<T> QueuePop() {
        return QueuePopThrough(GetScreen<T>()).template As<T>();
    }
    /// Pops all above a `T`.
    template <class T>
    void QueuePopToScreen() {
        QueuePopAbove(GetScreen<T>());
    }
    void QueuePopToClearStack();
    /// Drops all requests and stops the one that runs, and a rebuild. Screens that were closed or half pushed go at
    /// once.
    void ForceClearQueue();
    /// The first step of a scene change: drops all notices, requests and a rebuild, and destroys the stacked screens.
    void ClearStackImmediate(NextScene scene);
    /// Makes a screen ahead of its first push. It is kept when popped.
    void WarmupScreen(std::string_view shortName);

    int GetScreenCount() const { return static_cast<int>(stack.size()); }
    /// 0 is the top. Empty outside the stack.
    Ref<UIScreen> GetScreen(int index) const;
    Ref<UIScreen> GetScreen(std::string_view shortName) const { return GetScreen(IndexOf(shortName)); }
    Ref<UIScreen> TopScreen() const { return GetScreen(0); }
    Ref<UIScreen> UnderTopScreen() const { return GetScreen(1); }
    Ref<UIScreen> UnderTargetScreen(std::string_view shortName) const;
    Ref<UIScreen> GetNonOverlayPopupTopScreen() const;
    /// The instance of exactly this class, on the stack or kept.
    template <class T>
    Ref<T> GetScreen() const {
        return FindCached(ComponentClass::Of<T>()).template As<T>();
    }
    template <class T>
    Ref<T> TryGetScreen() const {
        const Ref<T> screen = GetScreen<T>();
        return screen && screen->HasBeenSetup() ? screen : nullptr;
    }
    template <class T>
    bool IsScreenInStack() const {
        return std::ranges::any_of(stack, [](const Stacked& entry) { return entry.screen.As<T>().Get(); });
    }
    /// On the stack and not closing, also under another name of its class.
    bool IsOpen(std::string_view shortName) const;
    bool IsRepeatScreen(std::string_view shortName) const { return history.Contains(shortName); }

    bool IsScreenBusy() const { return isScreenBusy; }
    int GetQueueCount() const { return static_cast<int>(queue.size()); }
    bool IsScreenTransitionIdle() const { return !isScreenBusy && queue.empty(); }
    /// In the front end, shows or hides what the player is looking at.
    void DisplayCurrentScreen(bool show);

    /// After a battle, pushes again the screens from which it was started: all, or up to the one named.
    void RecoverPreviousScreens(std::string lastShortName = {});
    void StopRecoverPreviousScreens();
    bool IsMenuRecoveryInProgress() const { return recovery.IsActive(); }
    /// Only if that screen is on top now: calls back when it no longer is.
    void SetCallbackWhenMenuClosed(std::string shortName, Callback<> callback);
    /// Waits for the store's detail screen, closes it and then lets the purchase go on.
    void RetryGoldBuy(Completion retry);

    void OnFrame() override;

private:
    /// A claim keeps the notice that let a screen in showing until the screen has left, whichever way it goes.
    struct Request {
        const ComponentClass* screenClass;
        /// A pop names its screen, a push its template.
        Ref<UIScreen> screenToPop;
        bool overlapTransition = false;
        std::string shortName;
        ScreenInfo info;
        Hold claim;

        bool IsPop() const { return shortName.empty(); }
    };
    struct Stacked {
        Ref<UIScreen> screen;
        std::string shortName;
        bool popIsQueued = false;
        std::vector<Hold> claims;
    };

    Ref<UIScreen> QueuePopThrough(Ref<UIScreen> screen);
    void QueuePopAbove(Ref<UIScreen> screen);
    int IndexOf(std::string_view shortName) const;
    int IndexOf(Ref<UIScreen> screen) const;
    Ref<UIScreen> FindCached(const ComponentClass& screenClass) const;
    bool IsOnTop(std::string_view shortName) const { return IndexOf(shortName) == 0; }
    Stacked TakeOffStack(Ref<UIScreen> screen);

    // UIManager.Transitions.cpp
    Routine CarryOutNextRequest();
    Routine Push(std::shared_ptr<Request> request);
    Routine Pop(Ref<UIScreen> screen, bool overlapTransition);
    Ref<UIScreen> Create(std::string_view shortName);
    Ref<UIScreen> Prepare(const Request& request);
    void PutOnTop(UIScreen& screen, Request& request);
    void FinishPush(UIScreen& screen, Ref<UIScreen> previousTop);
    bool ForgetDestroyedScreens();
    void RemoveFromStack(UIScreen& screen, bool refocus);
    void BringBackFromHistory();
    void ShowScreensFrom(int index) const;
    void Settle();

    // UIManager.Recovery.cpp
    Routine Recover(std::string lastShortName);
    Routine WatchMenu(std::string shortName, Callback<> callback);
    Routine CloseStoreDetail(Completion retry);

    std::vector<Stacked> stack;
    std::deque<Request> queue;
    std::vector<Ref<UIScreen>> cache;
    ScreenHistory history;
    bool isScreenBusy = false;
    /// The screen above it has left. It gets the focus when no request waits.
    bool topAwaitsFocus = false;
    /// From entering the stack until its push is over.
    Ref<UIScreen> newcomer;
    RoutineHandle transition;
    RoutineHandle recovery;
};
