#pragma once

#include "ui/framework/popups/PopupFrameController.h"
#include "ui/framework/screens/UIScreen.h"

/// Base of the dialogs on the screen stack. Its template holds only `contentRoot`, made for paper and at most 480
/// wide; a frame is put around that in `PostPush`.
class PopupContentScreen : public UIScreen {
public:
    /// Where the frame goes; without one it gets an object of its own.
    Ref<SceneObject> frameRoot;
    Ref<SceneObject> contentRoot;
    /// Also lets a tap beside the popup close it.
    bool showCloseButton = false;
    PopupFrameController::Theme theme = PopupFrameController::Theme::Vorn;
    bool isWarning = false;
    bool useFrameTweens = true;
    std::string titleString;
    /// Empty until `PostPush`.
    Ref<PopupFrameController> popupFrame;

    PopupContentScreen() { overlayPopup = keepUnderlyingScreen = true; }
    void Describe(Fields& f) override;
    void OnCreate() override;

    void PostPush() override;
    Routine MakeWay() override;
    void OnScreenAboveClosing() override { PlayOnFocusTween(); }
    void OnFocus() override;

    void SetTitle(std::string newTitle, bool asWarning = false, bool titleActive = true);
    void PlayOnFocusTween();
    void PlayFocusLostTween();
    /// Whether the frame may shrink below its present height when the content does.
    void SetFlexContent(bool isFlex);
    void SetFlexContentOn() { SetFlexContent(true); }
    void SetContentOff();

private:
    void ShowTitle();

    bool showsTitle = true;
    bool hasSteppedBack = false;
};
