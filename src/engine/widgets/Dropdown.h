#pragma once

#include "engine/templates/TemplateRef.h"
#include "engine/widgets/Selectable.h"

class DropdownList;
class Plate;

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

    Event<int> onValueChanged;

    void OnCreate() override { SetValueWithoutNotify(value); }
    void OnDisable() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    void Close();

    std::vector<std::string> options;
    int value = 0;
    Ref<Plate> plate;
    TemplateRef<DropdownList> listTemplate;

    Ref<DropdownList> list;
};
