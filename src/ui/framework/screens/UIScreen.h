#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Hold.h"
#include "engine/scene/Component.h"
#include "ui/framework/screens/ScreenInfo.h"

class UITweenController;

/// Base of every screen: a component beside the canvas on the root of its template. `UIManager` makes, pushes and
/// pops it; the base plays its intro and outro, hides its focus roots while it is covered, and closes it.
class UIScreen : public Component {
public:
    /// Otherwise a pop only switches it off, and the next push uses it again.
    bool destroyOnPop = true;
    /// The screens below stay visible.
    bool overlayPopup = false;
    /// The screen below plays no outro when this one comes, and no intro when it goes.
    bool keepUnderlyingScreen = false;
    bool tweenAutomatically = true;
    bool preventTweens = false;
    bool hideOnFocusLost = false;
    bool hideTopBottomBar = false;
    /// Shown only while no other full screen covers this one.
    std::vector<Ref<SceneObject>> hideFocusRoots;
    Ref<UITweenController> introTween;
    Ref<UITweenController> outroTween;

    void Describe(Fields& f) override;
    void OnCreate() override { SetFocusRootState(false); }
    void OnRemove() override;

    const std::string& GetTemplateShortName() const { return templateShortName; }
    /// The parameters of the latest push.
    const ScreenInfo& GetInfoParam() const { return infoParam; }
    bool HasBeenSetup() const { return hasBeenSetup; }
    /// From the first step of closing until the next push.
    bool IsClosing() const { return isClosing; }
    /// It has played an outro, so it needs an intro to be seen again.
    bool IsFadedOut() const { return isFadedOut; }
    bool UsesTitleBar() const { return usesTitleBar; }
    void OnTitleBarShown() { usesTitleBar = true; }

    /// Once, before the first push.
    virtual void Setup() {}
    /// The manager waits for these two, and input is blocked meanwhile. An override awaits the base's.
    virtual Routine PushRoutine(ScreenInfo info);
    virtual Routine PopRoutine();
    virtual void PostPush();
    virtual void PostTween();
    /// Another screen is about to cover this one, and waits for this.
    virtual Routine MakeWay();
    /// The screen above has begun its outro.
    virtual void OnScreenAboveClosing() {}
    /// It is the top screen again.
    virtual void OnFocus();
    virtual void FocusTweens();
    virtual void OnLostFocus();
    virtual void OnShowByOtherScreen() { SetFocusRootState(true); }
    virtual void OnHideByOtherScreen() { SetFocusRootState(false); }
    virtual void OnMenuChange(Completion done);
    /// Every frame while it is on the stack.
    virtual void ManagedUpdate() {}
    virtual void SetupFromCallback(const ScreenInfo&) {}
    virtual bool CustomClose() { return false; }

    /// What the back key does. Ignored while screens are changing.
    virtual void Back();
    virtual void Home();
    /// Plays the outro, then has this screen popped. It happens once for each push.
    virtual void CloseScreen();
    /// Has it popped without an outro.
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

    /// Each of the two ends the other.
    void PlayIntro(Callback<> onDone);
    void PlayOutro(Completion done);
    void OnFocusCallback();
    void HideTopBar();
    /// Lowers neither its layer nor its order.
    void RaiseCanvas(const Sorting& least);
    void RestoreCanvas();

    std::string templateShortName;
    ScreenInfo infoParam;
    bool hasBeenSetup = false;
    bool isClosing = false;
    bool usesTitleBar = false;
    bool skipsNextIntro = false;
    Hold hiddenTopBar;
    /// What its canvas had before it was first raised.
    std::optional<Sorting> ownSorting;
};

/// A screen with no behaviour of its own.
class BaseUIScreen : public UIScreen {};
