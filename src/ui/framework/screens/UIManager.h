#pragma once

#include <deque>

#include "core/QelSingleton.h"
#include "engine/base/Event.h"
#include "ui/framework/screens/ScreenHistory.h"
#include "ui/framework/screens/UIScreen.h"

/// Owns the stack of screens. Features ask for a push by short name or for a pop; the requests are carried out one at
/// a time, in their order. Together with `GameNoticeManager` it is one machine, which docs/screens.md describes.
/// There is one instance of each screen class.
///
/// New code needs three operations: `QueuePush` to open a screen, `IsOpen` to ask whether it is up, and the screen's
/// own `CloseScreen`. The rest serves the bars, the tutorial and scene changes.
class UIManager : public QelSingleton<UIManager> {
public:
    enum class NextScene { Battle, Other };
    static constexpr std::string_view mainMenuRootName = "frontEnd_main_menu_root";

    /// Raised when a request is queued, with the screen's class and whether the request is a pop.
    Event<const ComponentClass&, bool> onScreenQueued;
    /// Raised at the start of every push and pop.
    Event<> onScreenChanging;
    /// Raised before a screen is pushed onto the stack.
    Event<UIScreen&> onScreenPushed;
    /// Raised when a screen's push routine has ended, before its intro.
    Event<UIScreen&> onScreenPostPushed;
    /// Raised when a screen's pop routine has ended, while it is still on the stack.
    Event<UIScreen&> onScreenPopped;
    /// Raised at the end of every push and pop.
    Event<UIScreen&> onScreenPostUpdate;

    /// Opens a screen. The push waits its turn in the notice queue, unless the notice being shown lets it in or
    /// `calledByGNM` is set. A name without a template throws, and an empty name is ignored.
    void QueuePush(std::string_view shortName, ScreenInfo info = {}, bool calledByGNM = false);
    /// Pops the uppermost screen that is not about to be popped already, and returns it if there is one.
    /// With `overlapTransition` the screen below gets no focus.
    Ref<UIScreen> QueuePop(bool overlapTransition = false);
    /// Returns false if the screen is not on the stack, or is about to be popped already.
    bool QueuePopOf(UIScreen& screen, bool overlapTransition = false);
    /// Pops the screen of class `T` and all screens above it.
    template <class T>
    Ref<T> QueuePop() {
        return QueuePopThrough(GetScreen<T>()).template As<T>();
    }
    /// Pops all screens above the one of class `T`.
    template <class T>
    void QueuePopToScreen() {
        QueuePopAbove(GetScreen<T>());
    }
    void QueuePopToClearStack();
    /// Drops all waiting requests, and stops the running one and any recovery of screens. Screens that were closed or
    /// half pushed are destroyed at once.
    void ForceClearQueue();
    /// Every scene change begins with this. It drops all notices and requests, stops any recovery of screens, and
    /// destroys the stacked screens.
    void ClearStackImmediate(NextScene scene);
    /// Creates a screen ahead of its first push. That screen is kept when it is popped.
    void WarmupScreen(std::string_view shortName);

    int GetScreenCount() const { return static_cast<int>(stack.size()); }
    /// Index 0 is the top screen. An index outside the stack gives an empty Ref.
    Ref<UIScreen> GetScreen(int index) const;
    Ref<UIScreen> GetScreen(std::string_view shortName) const { return GetScreen(IndexOf(shortName)); }
    Ref<UIScreen> TopScreen() const { return GetScreen(0); }
    Ref<UIScreen> UnderTopScreen() const { return GetScreen(1); }
    Ref<UIScreen> UnderTargetScreen(std::string_view shortName) const;
    Ref<UIScreen> GetNonOverlayPopupTopScreen() const;
    /// Returns the instance of exactly this class, whether it is on the stack or kept for later.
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
    /// A screen is open while it is on the stack and not closing, even under another short name of its class.
    bool IsOpen(std::string_view shortName) const;
    bool IsRepeatScreen(std::string_view shortName) const { return history.Contains(shortName); }

    bool IsScreenBusy() const { return isScreenBusy; }
    int GetQueueCount() const { return static_cast<int>(queue.size()); }
    bool IsScreenTransitionIdle() const { return !isScreenBusy && queue.empty(); }
    /// Returns the short name of the screen for which the top screen is making way; otherwise it is empty.
    const std::string& GetScreenToPush() const { return screenToPush; }
    /// Shows or hides the top screen.
    void DisplayCurrentScreen(bool show);

    /// Pushes the screens again that were open when the last battle began: all of them, or up to the one named.
    void RecoverPreviousScreens(std::string lastShortName = {});
    void StopRecoverPreviousScreens();
    bool IsMenuRecoveryInProgress() const { return recovery.IsActive(); }
    /// Calls back when that screen is no longer on top. Nothing happens unless it is on top now.
    void SetCallbackWhenMenuClosed(std::string shortName, Callback<> callback);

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

    std::vector<Stacked> stack;
    std::deque<Request> queue;
    std::vector<Ref<UIScreen>> cache;
    ScreenHistory history;
    bool isScreenBusy = false;
    std::string screenToPush;
    /// This is set when the former top screen has left. The new one gets the focus once no request waits.
    bool topAwaitsFocus = false;
    /// This is the screen that has entered the stack and whose push is not over yet.
    Ref<UIScreen> newcomer;
    RoutineHandle transition;
    RoutineHandle recovery;
};
