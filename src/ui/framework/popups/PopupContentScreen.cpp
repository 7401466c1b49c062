/*
 * Puts a frame around a dialog's content and fades it as other screens come and go. OnCreate hides
 * the content, and PostPush builds the frame and shows both. MakeWay steps back, and whichever of
 * OnScreenAboveClosing and OnFocus comes first brings the dialog forward again.
 */
#include "ui/framework/popups/PopupContentScreen.h"

#include "engine/layout/LayoutElement.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "ui/framework/screens/OptionalFields.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(PopupContentScreen);
MAY_BE_LEFT_OUT(PopupContentScreen, frameRoot, contentRoot);

void PopupContentScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, frameRoot, contentRoot, showCloseButton, theme, isWarning, useFrameTweens, titleString);
}

void PopupContentScreen::OnCreate() {
    UIScreen::OnCreate();
    if (!frameRoot) frameRoot = SceneObject::Create("frameRoot", GetObject());
    SetContentOff();
}

void PopupContentScreen::PostPush() {
    // Made once and kept for a later push. A title set before this was only stored, and ShowTitle
    // now applies it.
    if (!popupFrame) {
        popupFrame =
            PopupFrameController::CreatePopupScreenFrame(*this, *frameRoot, contentRoot, titleString, showCloseButton,
                                                         PopupFrameController::GetThemeTemplateName(theme));
    }
    ShowTitle();
    if (contentRoot) contentRoot->SetActive(true);
    PlayOnFocusTween();
    UIScreen::PostPush();
}

Routine PopupContentScreen::MakeWay() {
    // Starts the tween and finishes without waiting for it.
    PlayFocusLostTween();
    co_return;
}

// It plays its intro again only where a close was called off.
void PopupContentScreen::OnFocus() {
    // Must come first: after a step back it clears isFadedOut, which makes the next line hold back
    // the tweens during the base call.
    PlayOnFocusTween();
    preventTweens |= !isFadedOut;
    UIScreen::OnFocus();
    preventTweens = false;
}

void PopupContentScreen::PlayOnFocusTween() {
    // The flag is set only where a frame exists, so popupFrame can be used below. Clearing it
    // makes the tween play once for each step back.
    if (!std::exchange(hasSteppedBack, false)) return;
    isFadedOut = false;
    popupFrame->onFocusTween->Play({}, false);
}

void PopupContentScreen::PlayFocusLostTween() {
    if (!popupFrame || isFadedOut) return;
    hasSteppedBack = isFadedOut = true;
    popupFrame->focusLostTween->Play({}, false);
}

void PopupContentScreen::SetTitle(std::string newTitle, bool asWarning, bool titleActive) {
    titleString = std::move(newTitle);
    isWarning = asWarning;
    showsTitle = titleActive;
    ShowTitle();
}

void PopupContentScreen::ShowTitle() {
    if (!popupFrame) return;
    popupFrame->ChangeTitleText(showsTitle ? titleString : "");
    popupFrame->warningBG->SetActive(isWarning);
}

void PopupContentScreen::SetFlexContent(bool isFlex) {
    if (!popupFrame) return;
    SceneObject& slot = *popupFrame->contentRoot;
    // A minimum of the present height lets the slot grow but not shrink: at 300 high it stays at
    // least 300.
    slot.GetOrAddComponent<LayoutElement>()->SetMin(Vertical, isFlex ? -1 : slot.GetRect().GetSize().y);
}

void PopupContentScreen::SetContentOff() {
    if (contentRoot) contentRoot->SetActive(false);
}
