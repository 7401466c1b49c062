/*
 * Keeps a chosen index within its options, shows that option on the plate and opens at most one
 * list at a time. New options and disabling both close the list, whose rows refer to options by
 * index.
 */
#include "engine/widgets/Dropdown.h"

#include "engine/canvas/Canvas.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/DropdownList.h"
#include "engine/widgets/Plate.h"

void Dropdown::Describe(Fields& f) {
    Selectable::Describe(f);
    FIELDS(f, options, value, plate, listTemplate);
}
COMPONENT(Dropdown);

void Dropdown::SetOptions(std::vector<std::string> texts) {
    Close();
    options = std::move(texts);
    SetValueWithoutNotify(value);
}

void Dropdown::SetValue(int index) {
    const int before = value;
    SetValueWithoutNotify(index);
    // Compared after clamping: with three options and value 2, asking for 9 stays at 2 and tells
    // nobody.
    if (value == before) return;
    onValueChanged.Raise(value);
    CallAction(value);
}

void Dropdown::SetValueWithoutNotify(int index) {
    // Without options the upper bound is -1, and the outer `max` makes it 0.
    value = std::max(std::min(index, static_cast<int>(options.size()) - 1), 0);
    plate->SetCaption(options.empty() ? "" : options[value]);
}

void Dropdown::OnDisable() {
    Close();
    Selectable::OnDisable();
}

// The list lies on the canvas itself, above everything and outside of all masks.
void Dropdown::OnPointerClick(PointerEvent&) {
    if (!Accept() || list || options.empty()) return;
    list = listTemplate.Instantiate(Canvas::Of(GetObject())->GetObject());
    list->Open(*this);
}

void Dropdown::Close() {
    if (list) list->Close();
}
