#include "engine/input/Input.h"
#include "engine/input/InputModule.h"
#include "engine/input/Things.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/LiveComponents.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Plate.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr Input::Contact enterContact = -2;

/// The golden plate is the next step. Enter spends nothing, so plates with a price are left out.
bool IsNextStep(const Plate& plate) {
    return plate.GetDress().sprite == Sprite::Load("shapes/plate-gold") && plate.GetComponentInParents<Button>() &&
           !plate.GetComponentInParents<PricePlate>();
}

bool IsWriting(const Keystroke& keystroke) {
    return !keystroke.text.empty() || keystroke.key == Key::Backspace || keystroke.key == Key::Paste;
}

/// The only one that a finger would reach; empty if there are several.
template <class T>
Ref<T> FindOnlyOneInReach(const std::function<bool(const T&)>& accepts) {
    Ref<T> only;
    for (const Ref<T> each : FindAll<T>()) {
        if (!each->IsActiveAndEnabled() || !accepts(*each) || !FindReach(each->GetObject()).point) continue;
        if (only) return nullptr;
        only = each;
    }
    return only;
}

/// Saves the hand a way to the mouse: Enter taps the screen's golden plate, and who begins to type writes into its text
/// field.
class KeyboardControl : public Component {
public:
    /// After whoever uses up a key himself.
    static constexpr int executionOrder = 1;

    void OnFrame() override {
        const Input& input = GetInput();
        const bool isWriting = std::ranges::any_of(input.GetKeystrokes(), IsWriting);
        if ((!isWriting && !input.WasKeyPressed(Key::Enter)) || !BackButtonManager::CanProcess()) return;
        isWriting ? Write() : TapNextStep();
    }

private:
    static void Write() {
        if (GetInputModule().GetSelected()) return;
        const Ref<InputField> field = FindOnlyOneInReach<InputField>(&InputField::IsInteractable);
        if (!field) return;
        field->Focus();
        field->OnKeystroke({.key = Key::End});
        for (const Keystroke& keystroke : GetInput().GetKeystrokes()) field->OnKeystroke(keystroke);
    }

    static void TapNextStep() {
        const Ref<Plate> plate = FindOnlyOneInReach<Plate>(IsNextStep);
        if (!plate) return;
        const Vec2 place = *FindReach(plate->GetObject()).point;
        GetInput().ReportTouch(enterContact, TouchPhase::Began, place);
        GetInput().ReportTouch(enterContact, TouchPhase::Ended, place);
    }
};
COMPONENT(KeyboardControl);

}  // namespace
