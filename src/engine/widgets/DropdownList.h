#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/templates/TemplateRef.h"

class Dropdown;
class ScrollView;
class Toggle;

/// The open list of a `Dropdown`. It covers the screen, so that a tap beside its drawer closes it, as does the
/// back key.
class DropdownList : public Component, public ISelectHandler, public IClickHandler {
public:
    void Describe(Fields& f) override;

    void Open(Dropdown& dropdown);
    void Close() { Destroy(GetObject()); }

    void OnPointerClick(PointerEvent&) override { Close(); }
    void OnKeystroke(const Keystroke& keystroke) override;

private:
    void AddRow(Ref<Dropdown> dropdown, int index);
    void Pick(Ref<Dropdown> dropdown, int index);
    void PlaceDrawer(const RectTransform& button);
    Routine Unfold();

    Ref<RectTransform> drawer;
    Ref<ScrollView> rows;
    TemplateRef<Toggle> rowTemplate;
};
