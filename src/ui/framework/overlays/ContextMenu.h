#pragma once

#include "engine/base/Math.h"
#include "engine/templates/TemplateRef.h"

class Button;
class UITweenController;

/// One entry of a context menu.
struct NewButtonContext {
    enum class ButtonColor { Black, Blue, Gold, Green, Red, Grey, Orange, White };

    std::string title;
    std::function<void()> onClickCallback;
    ButtonColor btnColor = ButtonColor::Blue;
    bool disabled = false;
};

/// A small paper with a column of plates, opened through `SimplePopupController`. A tap beside it closes it, as do
/// the back key and a change of screens.
class ContextMenu : public Component {
public:
    enum class Acts { AtOnce, WhenHidden };

    void Describe(Fields& f) override;
    void OnCreate() override;
    /// Replaces the menu that is open.
    void Show(Vec3 position, std::vector<NewButtonContext> newEntries, Acts when);
    void Close() { Hide({}); }

private:
    void Choose(size_t index);
    void Hide(std::function<void()> then);
    Routine FadeOut(std::function<void()> then);

    Ref<SceneObject> sheet;
    Ref<RectTransform> panel;
    TemplateRef<Button> entryTemplate;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;

    std::vector<NewButtonContext> entries;
    Acts acts = Acts::WhenHidden;
    bool isOpen = false;
};
