#pragma once

#include "core/Singleton.h"

class Label;
class UIScreen;
class UITweenController;

/// The red strap under the top bar. Nobody has to call it: it shows the title of the uppermost screen that is no
/// popup, follows when that screen changes its `screenTitle`, and leaves while the screen has none, as home has.
class TopMenuTitleBarController : public Singleton<TopMenuTitleBarController> {
public:
    void Describe(Fields& f) override;
    void OnLateFrame() override;

    void OnClickHome();
    void OnClickBack();

private:
    void Follow(Ref<UIScreen> newScreen);
    void SetShown(bool show);
    void OnClickSettings();

    Ref<Label> title;
    /// A screen that stands right on the home screen has the first, and any deeper one the second.
    Ref<SceneObject> homeButton;
    Ref<SceneObject> backButton;
    Ref<UITweenController> ShowTween;
    Ref<UITweenController> HideTween;
    Ref<UITweenController> ShowTitleTween;

    Ref<UIScreen> screen;
    /// The screen's `screenTitle` when the bar last looked.
    std::string seenTitle;
    bool isShown = false;
};
