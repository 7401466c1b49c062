#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Hold.h"
#include "engine/scene/Component.h"
#include "ui/framework/screens/ScreenInfo.h"

class UITweenController;

/// The base of every screen: a component beside the canvas on the root of its template. `UIManager` creates, pushes
/// and pops it, and the base plays its intro and outro. docs/first-screen.md shows a whole one.
///
/// Most screens need only four operations: `Setup` for what is done once, `PushRoutine` to read the parameters,
/// `OnFocus` to refresh after a screen above has closed, and `CloseScreen` to leave.
class UIScreen : public Component {
public:
    /// The text key that the shared title bar shows for this screen.
    std::string screenTitle;
    /// When this is off, a pop only deactivates the screen, and the next push uses it again.
    bool destroyOnPop = true;
    /// The screens below an overlay stay visible.
    bool overlayPopup = false;
    /// The screen below plays no outro when this one opens, and no intro when it closes.
    bool keepUnderlyingScreen = false;
    /// The intro plays after the push and the outro before the pop, without being asked for.
    bool tweenAutomatically = true;
    /// While this is set, gaining or losing the focus plays no tween.
    bool preventTweens = false;
    /// The focus roots are hidden as soon as any screen opens above this one, even a popup.
    bool hideOnFocusLost = false;
    /// The screen lies above the shared bars and hides them while it is open.
    bool hideTopBottomBar = false;
    /// These objects are shown only while no other full screen covers this one.
    std::vector<Ref<SceneObject>> hideFocusRoots;
    Ref<UITweenController> introTween;
    Ref<UITweenController> outroTween;

    void Describe(Fields& f) override;
    void OnCreate() override { SetFocusRootState(false); }
    void OnRemove() override;

    const std::string& GetTemplateShortName() const { return templateShortName; }
    /// Returns the parameters of the latest push.
    const ScreenInfo& GetInfoParam() const { return infoParam; }
    bool HasBeenSetup() const { return hasBeenSetup; }
    /// A screen is closing from the first step of `CloseScreen` or `Close` until its next push.
    bool IsClosing() const { return isClosing; }
    /// A screen that has played its outro needs an intro to be seen again.
    bool IsFadedOut() const { return isFadedOut; }
    bool UsesTitleBar() const { return usesTitleBar; }
    void OnTitleBarShown() { usesTitleBar = true; }

    /// Runs once, before the first push.
    virtual void Setup() {}
    /// The manager waits for these two routines and blocks input meanwhile. An override must await the base's.
    virtual Routine PushRoutine(ScreenInfo info);
    virtual Routine PopRoutine();
    /// Runs when the push is over. The base starts the intro.
    virtual void PostPush();
    /// Runs when the intro has ended.
    virtual void PostTween();
    /// Runs before another screen covers this one; that screen waits for it. The base plays the outro.
    virtual Routine MakeWay();
    /// Runs when the screen above has begun its outro.
    virtual void OnScreenAboveClosing() {}
    /// Runs when this is the top screen again. The base plays the intro.
    virtual void OnFocus();
    /// Brings a screen that hides on losing the focus back with its intro.
    virtual void FocusTweens();
    virtual void OnLostFocus();
    virtual void OnShowByOtherScreen() { SetFocusRootState(true); }
    virtual void OnHideByOtherScreen() { SetFocusRootState(false); }
    /// Runs before the bottom bar changes to another menu, which waits for `done`.
    virtual void OnMenuChange(Completion done);
    /// Runs every frame while the screen is on the stack, even while it is deactivated.
    virtual void ManagedUpdate() {}
    virtual void SetupFromCallback(const ScreenInfo&) {}
    virtual bool CustomClose() { return false; }

    /// The back key calls this. The base closes the screen, unless screens are changing.
    virtual void Back();
    /// The title bar's home button calls this.
    virtual void Home();
    /// Plays the outro and then has this screen popped. Further calls are ignored until the next push.
    virtual void CloseScreen();
    /// Has this screen popped without an outro.
    void Close();
    void SetFocusRootState(bool shown);

protected:
    bool isFadedOut = false;

private:
    friend class UIManager;

    struct Sorting {
        std::string layer;
        int order;
    };

    /// Starting the intro ends the outro, and the other way round.
    void PlayIntro(Callback<> onDone);
    void PlayOutro(Completion done);
    void OnFocusCallback();
    void HideTopBar();
    /// Raises the canvas to at least this layer and order; it never lowers either.
    void RaiseCanvas(const Sorting& least);
    void RestoreCanvas();

    std::string templateShortName;
    ScreenInfo infoParam;
    bool hasBeenSetup = false;
    bool isClosing = false;
    bool usesTitleBar = false;
    bool skipsNextIntro = false;
    Hold hiddenTopBar;
    /// The canvas had this sorting before it was first raised.
    std::optional<Sorting> ownSorting;
};

/// This class serves the screens that have no behaviour of their own.
class BaseUIScreen : public UIScreen {};
