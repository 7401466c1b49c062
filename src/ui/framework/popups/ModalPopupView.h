#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class InputField;
class Label;
class PopupFrameController;
class ScrollView;
class Toggle;
struct PopupData;

/// The face of the modal popups: a frame around a text, two fields and a toggle. `SimplePopupController` decides what
/// it shows and when.
class ModalPopupView : public Component {
public:
    /// Enter was pressed in the first field.
    Event<> confirmed;
    Event<bool> toggled;

    void Describe(Fields& f) override;
    void OnCreate() override;

    PopupFrameController& GetFrame() const { return *frame; }
    void Populate(const PopupData& popup);
    /// Makes what the player has typed the popup's default texts.
    void KeepTypedTexts(PopupData& popup) const;
    void FocusFirstField();

private:
    void PopulateButtons(const PopupData& popup);

    Ref<SceneObject> contentRoot;
    Ref<ScrollView> bodyScroll;
    Ref<Label> body;
    Ref<InputField> inputField;
    Ref<InputField> secondaryInputField;
    Ref<Toggle> toggleButton;

    Ref<PopupFrameController> frame;
};
