/*
 * Adapts input fields to the on-screen keyboard by asking for its height each frame. A field
 * without focus counts as height 0, so one number tells both whether the keyboard concerns a field
 * and how far it reaches. One component locks a submit button by it, the other lifts a whole
 * object.
 */
#include "ui/framework/widgets/SubmitInputField.h"

#include "engine/input/HitTest.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "ui/framework/popups/PopupNeighbours.h"

COMPONENT(SubmitInputField);
COMPONENT(InputFieldSlideScreen);

namespace {

/// 0 unless the keyboard is open for this field.
float GetKeyboardHeightFor(Ref<InputField> field) {
    return field && field->IsFocused() ? Neighbour<IOnScreenKeyboard>().GetKeyboardHeight() : 0;
}

}  // namespace

void SubmitInputField::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, submitButton);
}

void SubmitInputField::OnCreate() {
    field = GetComponent<InputField>();
    field->onSubmit.Connect(this, [this](const std::string& text) {
        if (!text.empty()) onKeyboardDone.Raise();
    });
}

void SubmitInputField::OnFrame() {
    // Written each frame, so an interactable state set elsewhere on this button doesn't last.
    if (submitButton) submitButton->SetInteractable(GetKeyboardHeightFor(field) == 0);
}

void InputFieldSlideScreen::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, inputFields);
}

void InputFieldSlideScreen::OnLateFrame() {
    RectTransform& rect = GetRect();
    const auto focused = std::ranges::find_if(inputFields, GetKeyboardHeightFor);
    if (focused == inputFields.end()) {
        // Taking the position out also ends `IsSliding`, and later frames leave the object where
        // others put it.
        if (restingPosition) rect.SetAnchoredPosition(*std::exchange(restingPosition, std::nullopt));
        return;
    }
    // Saved only once per slide, before the first move; a later frame would save the lifted
    // position.
    if (!restingPosition) restingPosition = rect.GetAnchoredPosition();
    const RectTransform& field = (*focused)->GetRect();
    const Vec2 corner = LocalToScreenPoint(field.GetObject(), Vec3(field.GetLocalRect().min, 0)).value();
    // A keyboard of 300 over a field whose lower edge is at 120 gives 180. Once that edge is at
    // 300 the overlap is 0 and the object stays put.
    const float overlap = GetKeyboardHeightFor(*focused) - corner.y;
    if (overlap > 0) rect.SetAnchoredPosition(rect.GetAnchoredPosition() + Vec2(0, overlap));
}
