#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"

class ScreenInfo;
class UITweenController;

/// Base of the content of one tab. A `UITabManager` makes it when the tab opens; it ends with its outro.
class UITabScreen : public Component {
public:
    Ref<UITweenController> introTween;
    Ref<UITweenController> outroTween;

    void Describe(Fields& f) override;

    virtual void Setup() {}
    virtual void Cleanup() {}
    /// After `Setup`, and whenever the bar refreshes it.
    virtual void Populate(const ScreenInfo&) {}
    virtual void OnIntroFinished() {}
    virtual void OnFocus() {}
    virtual void OnLostFocus() {}
    /// Whether the screen around it may close.
    virtual bool CloseScreen() { return true; }
    virtual void Intro();
    /// Ends with `onFinished`, `Cleanup` and its own destruction.
    virtual void Outro(Callback<> onFinished);

    bool AnyTweenPlaying() const;
};
