#include "engine/graphics/Display.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/input/InputModule.h"
#include "engine/input/PointerHandlers.h"
#include "engine/input/Things.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/LiveComponents.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Plate.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/widgets/UIButtonArtSpawner.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr Input::Contact keyContact = -2;

/// The golden plate is the next step. Enter spends nothing, so plates with a price are left out.
bool IsNextStep(const Plate& plate) {
    const Ref<UIButtonArtSpawner> art = plate.GetComponentInParents<UIButtonArtSpawner>();
    const bool hasPrice = plate.GetComponentInParents<PricePlate>() || (art && !art->GetCurrencyId().empty());
    return !hasPrice && plate.GetDress().sprite == Sprite::Load("shapes/plate-gold") &&
           plate.GetComponentInParents<Button>();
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

bool CoversScreen(SceneObject& thing) {
    const std::optional<Vec2> low = FindScreenPoint(thing, Vec2(0));
    const std::optional<Vec2> high = FindScreenPoint(thing, Vec2(1));
    constexpr float tolerance = 2;
    const Vec2 missing = Display::GetUnitSize() - tolerance;
    return low && high && std::max(low->x, low->y) < tolerance && high->x > missing.x && high->y > missing.y;
}

void Tap(Vec2 place) {
    GetInput().ReportTouch(keyContact, TouchPhase::Began, place);
    GetInput().ReportTouch(keyContact, TouchPhase::Ended, place);
}

/// Saves the hand a way to the mouse. Enter taps the screen's golden plate. Where a tap anywhere goes on, Enter and the
/// space bar do so, too. Who begins to type writes into the screen's text field.
class KeyboardControl : public Component {
public:
    /// After whoever uses up a key himself.
    static constexpr int executionOrder = 1;

    void OnFrame() override {
        const Input& input = GetInput();
        const bool isWriting = std::ranges::any_of(input.GetKeystrokes(), IsWriting);
        const bool goesOn = input.WasKeyPressed(Key::Enter) || input.WasKeyPressed(Key::Space);
        if ((!isWriting && !goesOn) || !BackButtonManager::CanProcess() || (isWriting && Write())) return;
        if (!(input.WasKeyPressed(Key::Enter) && TapNextStep()) && goesOn) TapAnywhere();
    }

private:
    /// False if there is nothing to write in.
    static bool Write() {
        if (GetInputModule().GetSelected()) return true;
        const Ref<InputField> field = FindOnlyOneInReach<InputField>(&InputField::IsInteractable);
        if (!field) return false;
        field->Focus();
        field->OnKeystroke({.key = Key::End});
        for (const Keystroke& keystroke : GetInput().GetKeystrokes()) field->OnKeystroke(keystroke);
        return true;
    }

    static bool TapNextStep() {
        const Ref<Plate> plate = FindOnlyOneInReach<Plate>(IsNextStep);
        if (plate) Tap(*FindReach(plate->GetObject()).point);
        return static_cast<bool>(plate);
    }

    static void TapAnywhere() {
        const Vec2 middle = Display::GetUnitSize() / 2.0f;
        const Ref<SceneObject> widget = FindHandler<IClickHandler>(FindFrontHit(middle));
        if (widget && CoversScreen(*widget)) Tap(middle);
    }
};
COMPONENT(KeyboardControl);

}  // namespace
