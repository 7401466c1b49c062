#pragma once

#include "engine/templates/TemplateRef.h"
#include "engine/widgets/Selectable.h"

class DropdownList;
class Plate;
class Toggle;

/// Shows one of several options, and all of them in a list when it is tapped. Its action and its event get the
/// index of the new one.
class Dropdown : public Selectable, public IClickHandler {
public:
    void Describe(Fields& f) override;

    /// Options that begin with "!!" are translated.
    const std::vector<std::string>& GetOptions() const { return options; }
    void SetOptions(std::vector<std::string> texts);
    int GetValue() const { return value; }
    void SetValue(int index);
    void SetValueWithoutNotify(int index);

    void Close();

    /// For several choices: a tap on a row then neither closes the list nor sets the value.
    bool staysOpen = false;
    Event<int> onValueChanged;
    /// A row was tapped, also the chosen one.
    Event<int> picked;
    /// The moment to dress a row: when the list opens, and after each pick while it stays open.
    Event<Toggle&, int> rowShown;

    void OnCreate() override { SetValueWithoutNotify(value); }
    void OnDisable() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    std::vector<std::string> options;
    int value = 0;
    Ref<Plate> plate;
    TemplateRef<DropdownList> listTemplate;

    Ref<DropdownList> list;
};
