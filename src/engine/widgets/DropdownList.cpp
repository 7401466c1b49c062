/*
 * Fills a drawer with one toggle for each option, places it by the button and unfolds it. Opening
 * adds the rows before it measures them, and sets the scroll position after the drawer has its
 * size. A tap on a row goes through `Pick`, which either closes the list and sets the value or
 * leaves it open and has the rows dressed again.
 */
#include "engine/widgets/DropdownList.h"

#include "engine/base/Clock.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/input/InputModule.h"
#include "engine/layout/Layout.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/Plate.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"

namespace {

constexpr float gapToButton = 12;
/// Kept free at the foot of the screen for thumbs and gestures.
constexpr float footRoom = 34;
constexpr float unfoldSeconds = 0.12f;

}  // namespace

void DropdownList::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, drawer, rows, rowTemplate);
}
COMPONENT(DropdownList);

void DropdownList::Open(Dropdown& dropdown) {
    const auto count = static_cast<int>(dropdown.GetOptions().size());
    for (int index = 0; index < count; ++index) AddRow(dropdown, index);
    PlaceDrawer(dropdown.GetRect());
    // 1 is the top: value 1 of five options gives 1 - 1/4 = 0.75. The `max` avoids dividing by
    // zero for a single row.
    rows->SetNormalizedPosition({0, 1 - static_cast<float>(dropdown.GetValue()) / std::max(count - 1, 1)});
    GetInputModule().Select(GetObject());
    StartRoutine(Unfold());
}

void DropdownList::OnKeystroke(const Keystroke& keystroke) {
    if (keystroke.key != Key::Back) return;
    GetInput().UseUpKey(Key::Back);
    Close();
}

void DropdownList::AddRow(Ref<Dropdown> dropdown, int index) {
    const Ref<Toggle> row = rowTemplate.Instantiate(rows->content->GetObject());
    row->GetComponentInChildren<Plate>()->SetCaption(dropdown->GetOptions()[index]);
    row->SetOnWithoutNotify(index == dropdown->GetValue());
    // Connected after the initial state is set. The toggle's new state is ignored, so a tap on the
    // chosen row is a pick too.
    row->onValueChanged.Connect(this, [this, dropdown, index](bool) { Pick(dropdown, index); });
    dropdown->rowShown.Raise(*row, index);
}

void DropdownList::Pick(Ref<Dropdown> dropdown, int index) {
    // Collected before anything closes or any listener runs. `dropdown` is held by value, so it
    // does not depend on the row's handler living on.
    const auto toggles = GetObject().GetComponentsInChildren<Toggle>();
    if (!dropdown->staysOpen) {
        Close();
        dropdown->SetValue(index);
    }
    // Listeners of the new value may have destroyed the dropdown, hence the check.
    if (dropdown) dropdown->picked.Raise(index);
    for (int i = 0; i < std::ssize(toggles) && toggles[i]; ++i) dropdown->rowShown.Raise(*toggles[i], i);
}

// As wide as the button and at most as high as the template has it; above the button if there is no room below.
void DropdownList::PlaceDrawer(const RectTransform& button) {
    // The rows were only just added; their total height is needed below.
    Layout::RebuildNow(GetObject());
    // A viewport of 400 around 250 of rows makes the drawer 150 lower; longer content leaves it as
    // it is and scrolls.
    const float spare = std::max(rows->GetViewport().GetSize().y - rows->content->GetSize().y, 0.0f);
    drawer->SetSize({button.GetSize().x, drawer->GetSize().y - spare});

    const Rect bounds = button.GetLocalRect();
    const Vec3 below(bounds.GetCenter().x, bounds.min.y - gapToButton, 0);
    const Vec3 above(bounds.GetCenter().x, bounds.GetMax().y + gapToButton, 0);
    const bool fitsBelow = LocalToScreenPoint(button.GetObject(), below).value().y - drawer->GetSize().y >= footRoom;
    // The pivot is the edge next to the button, so the drawer extends, and unfolds, away from it.
    drawer->SetPivot({0.5f, fitsBelow ? 1 : 0});
    drawer->GetTransform().SetPosition(button.GetTransform().TransformPoint(fitsBelow ? below : above));
}

Routine DropdownList::Unfold() {
    for (float left = 1; left > 0;) {
        // `left` runs from 1 to 0 in real time, and the square slows the end: halfway through, the
        // height is already 0.75. The clamp makes the last scale exactly 1.
        left = std::max(left - World::GetClock().GetRealFrameTime() / unfoldSeconds, 0.0f);
        drawer->GetTransform().SetLocalScale({1, 1 - left * left, 1});
        co_await NextFrame();
    }
}
