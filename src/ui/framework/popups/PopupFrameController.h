#pragma once

#include "engine/base/Callback.h"
#include "engine/base/EnumNames.h"
#include "engine/scene/Component.h"

class Button;
class Image;
class Label;
class UIScreen;
class UITweenController;

/// The common look of all popups, put around their content: veil, paper, title strap, plates and tweens. Each theme
/// is a template of its own. It names no actions, so those of the content reach the content's owner.
class PopupFrameController : public Component {
public:
    enum class Theme { Vorn, Neon, Activate, Feuds };

    Ref<SceneObject> framePanel;
    /// The slot for the content: a column, as high as what it holds.
    Ref<SceneObject> contentRoot;
    Ref<SceneObject> titleObj;
    Ref<SceneObject> warningBG;
    /// These four are off until a popup switches them on.
    Ref<Button> buttonYes, buttonNo, buttonOK, buttonPurchase;
    Ref<Button> buttonClose;
    Ref<UITweenController> showPopupTween, hidePopupTween, shrinkHidePopupTween, popHide, focusLostTween, onFocusTween;
    Callback<> onClickYes, onClickNo, onClickOK, onClickPurchase, onClickClose;
    bool disableBackgroundClose = false;

    static std::string_view GetThemeTemplateName(Theme theme);
    /// Builds a frame below `frameRoot` and moves `content` into it. Empty if there is no such frame.
    static Ref<PopupFrameController> CreatePopupFrame(SceneObject& frameRoot, Ref<SceneObject> content,
                                                      std::string_view title, bool showCloseButton,
                                                      std::string_view templateName);
    /// The same for a screen: the frame's tweens become its intro and outro, and "no" and "close" its `Back`.
    static Ref<PopupFrameController> CreatePopupScreenFrame(UIScreen& screen, SceneObject& frameRoot,
                                                            Ref<SceneObject> content, std::string_view title,
                                                            bool showCloseButton, std::string_view templateName);
    /// Both replace all below `frameRoot` by a frame of another theme, and show that.
    static Ref<PopupFrameController> ChangeFrameTheme(Theme theme, SceneObject& content, SceneObject& frameRoot,
                                                      std::string_view title, bool showCloseButton);
    static Ref<PopupFrameController> ChangeScreenFrameTheme(Theme theme, UIScreen& screen, SceneObject& content,
                                                            SceneObject& frameRoot, std::string_view title,
                                                            bool showCloseButton);

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    /// A key or a text. Without one there is no strap.
    void ChangeTitleText(std::string_view title);
    void SetShowCloseButton(bool shown);
    /// Switches one of the four plates on with this caption, or off.
    static void ShowButton(Ref<Button> button, bool shown, std::string_view caption);
    void PopulateOkButton(std::string_view buttonText);
    void PopulatePurchaseButton(std::string_view buttonText, std::string_view itemCost,
                                std::string_view currencySpritePath, float overrideScaleFactor = 1);

private:
    void Serve(UIScreen& screen);
    void OnClickBackGround();

    Ref<Button> backgroundCloseButton;
    Ref<SceneObject> buttonRow;
    Ref<Label> titleBarText, purchaseText, purchaseCost;
    Ref<Image> currencyIcon;
    std::vector<Ref<SceneObject>> hideDetailsIfShort;
    bool backgroundCloses = false;
};

ENUM_NAMES(PopupFrameController::Theme, Vorn, Neon, Activate, Feuds);
