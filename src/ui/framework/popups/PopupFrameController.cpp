/*
 * Builds the frame around a popup's content from a template and routes its buttons to callbacks
 * that the owner sets. The static builders stack up: the plain one instantiates and fills a frame,
 * the theme variants build a new frame before they destroy what was there, and the screen variants
 * then connect the frame to a screen. Clicks read the callback members at the moment of the click,
 * so an owner may assign or replace them after creation. The button row and the optional details
 * are switched anew in each late frame, from the state found there.
 */
#include "ui/framework/popups/PopupFrameController.h"

#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

// These names match those that GetThemeTemplateName returns, so a rename has to be made in both
// places.
SCREEN("frontEnd_popupFrame", PopupFrameController);
SCREEN("frontEnd_popupFrame_thin", PopupFrameController);
SCREEN("frontEnd_popupFrame_activate", PopupFrameController);
SCREEN("frontEnd_popupFrame_feuds", PopupFrameController);

namespace {

// Content exactly this high keeps its details: 250 shows them, 249 hides them.
constexpr float leastHeightForDetails = 250;

}  // namespace

void PopupFrameController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, framePanel, contentRoot, titleObj, warningBG, titleBarText, hideDetailsIfShort);
    FIELDS(f, buttonRow, buttonYes, buttonNo, buttonOK, buttonPurchase, buttonClose, backgroundCloseButton);
    FIELDS(f, purchaseText, purchaseCost, currencyIcon);
    FIELDS(f, showPopupTween, hidePopupTween, shrinkHidePopupTween, popHide, focusLostTween, onFocusTween);
}

std::string_view PopupFrameController::GetThemeTemplateName(Theme theme) {
    switch (theme) {
    case Theme::Neon: return "frontEnd_popupFrame_thin";
    case Theme::Activate: return "frontEnd_popupFrame_activate";
    case Theme::Feuds: return "frontEnd_popupFrame_feuds";
    // Vorn comes here, as would a theme added to the enum without a case of its own.
    default: return "frontEnd_popupFrame";
    }
}

Ref<PopupFrameController> PopupFrameController::CreatePopupFrame(SceneObject& frameRoot, Ref<SceneObject> content,
                                                                 std::string_view title, bool showCloseButton,
                                                                 std::string_view templateName) {
    const auto prototype = UITemplates::GetTemplateComponent<PopupFrameController>(templateName);
    if (!prototype) return nullptr;
    frameRoot.GetRect().Fill();
    const Ref<PopupFrameController> frame = Instantiate(*prototype, frameRoot);
    if (content) content->SetParent(frame->contentRoot);
    frame->ChangeTitleText(title);
    frame->SetShowCloseButton(showCloseButton);
    // A tap beside the popup closes only a frame created with a close button. Later calls of
    // SetShowCloseButton do not change this.
    frame->backgroundCloses = showCloseButton;
    return frame;
}

Ref<PopupFrameController> PopupFrameController::CreatePopupScreenFrame(UIScreen& screen, SceneObject& frameRoot,
                                                                       Ref<SceneObject> content, std::string_view title,
                                                                       bool showCloseButton,
                                                                       std::string_view templateName) {
    const auto frame = CreatePopupFrame(frameRoot, content, title, showCloseButton, templateName);
    if (frame) frame->Serve(screen);
    return frame;
}

Ref<PopupFrameController> PopupFrameController::ChangeFrameTheme(Theme theme, SceneObject& content,
                                                                 SceneObject& frameRoot, std::string_view title,
                                                                 bool showCloseButton) {
    // The list is copied before the new frame is created, so the new frame is not in it and
    // survives the loop below.
    const std::vector<Ref<SceneObject>> oldFrames = frameRoot.CopyChildren();
    const auto frame = CreatePopupFrame(frameRoot, content, title, showCloseButton, GetThemeTemplateName(theme));
    for (const Ref<SceneObject> old : oldFrames) {
        // The content may have lain directly below the root. With an old frame A and content C
        // there, the list is A and C; C has moved into the new frame by now, so only A may go.
        if (old != &content) Destroy(old);
    }
    frame->showPopupTween->Play();
    return frame;
}

Ref<PopupFrameController> PopupFrameController::ChangeScreenFrameTheme(Theme theme, UIScreen& screen,
                                                                       SceneObject& content, SceneObject& frameRoot,
                                                                       std::string_view title, bool showCloseButton) {
    const auto frame = ChangeFrameTheme(theme, content, frameRoot, title, showCloseButton);
    // A screen that the old frame served still refers to that frame's tweens, so the new frame has
    // to serve it again.
    frame->Serve(screen);
    return frame;
}

void PopupFrameController::Serve(UIScreen& screen) {
    onClickNo = onClickClose = {&screen, &UIScreen::Back};
    const auto* popup = dynamic_cast<PopupContentScreen*>(&screen);
    // The callbacks are set before this return, so a popup screen that keeps its own tweens still
    // goes back on "no" and "close". Screens of other classes get the frame's tweens.
    if (popup && !popup->useFrameTweens) return;
    screen.introTween = showPopupTween;
    screen.outroTween = hidePopupTween;
}

void PopupFrameController::OnCreate() {
    buttonYes->onClick.Connect(this, [this] { onClickYes(); });
    buttonNo->onClick.Connect(this, [this] { onClickNo(); });
    buttonOK->onClick.Connect(this, [this] { onClickOK(); });
    buttonPurchase->onClick.Connect(this, [this] { onClickPurchase(); });
    buttonClose->onClick.Connect(this, [this] { onClickClose(); });
    backgroundCloseButton->onClick.Connect(this, &PopupFrameController::OnClickBackGround);
}

void PopupFrameController::OnLateFrame() {
    // This asks for each child's own switch. If the answer depended on the row being active, a row
    // once hidden could not come back.
    buttonRow->SetActive(std::ranges::any_of(buttonRow->GetChildren(), &SceneObject::IsActiveSelf));
    const bool isTall = contentRoot->GetRect().GetSize().y >= leastHeightForDetails;
    for (const Ref<SceneObject> detail : hideDetailsIfShort) detail->SetActive(isTall);
}

void PopupFrameController::OnClickBackGround() {
    // Both switches must agree, and an owner can use the public one to forbid what creation
    // allowed. The tap runs the same callback as the close button.
    if (backgroundCloses && !disableBackgroundClose) onClickClose();
}

void PopupFrameController::ChangeTitleText(std::string_view title) {
    titleBarText->SetTemplateText(title);
    titleObj->SetActive(!title.empty());
}

void PopupFrameController::SetShowCloseButton(bool shown) {
    buttonClose->GetObject().SetActive(shown);
}

void PopupFrameController::ShowButton(Ref<Button> button, bool shown, std::string_view caption) {
    button->GetObject().SetActive(shown);
    // The caption is written even while the button is switched off, so a hidden button carries the
    // caption of the last call.
    button->GetComponentInChildren<Plate>()->SetCaption(caption);
}

void PopupFrameController::PopulateOkButton(std::string_view buttonText) {
    // Only the caption changes here. Whether the button is visible is up to ShowButton.
    buttonOK->GetComponentInChildren<Plate>()->SetCaption(buttonText);
}

void PopupFrameController::PopulatePurchaseButton(std::string_view buttonText, std::string_view itemCost,
                                                  std::string_view currencySpritePath, float overrideScaleFactor) {
    purchaseText->SetTemplateText(buttonText);
    purchaseCost->SetText(itemCost);
    ShowPicture(std::string(currencySpritePath), currencyIcon);
    // The factor replaces the previous scale instead of multiplying it: 1.5 twice in a row is
    // still 1.5, and a call that leaves it out returns to 1.
    buttonPurchase->GetTransform().SetLocalScale({overrideScaleFactor, overrideScaleFactor, 1});
}
