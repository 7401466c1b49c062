#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Dropdown;
class Toggle;

/// One row of a drop-down.
struct DropDownData {
    int index = 0;
    std::string key;
    std::string textA;
    std::string textB;
    bool isSelected = false;
    /// Shown in a badge.
    int stackCount = 0;
    bool showCheckbox = false;
};

/// Stands beside a `Dropdown` and fills it with rows that have keys, two texts and badges; one of them is chosen.
class DropDownControllerScript : public Component {
public:
    /// Both hear of every tap on a row.
    Event<int> onSelectIndex;
    Event<const std::string&> onSelectKey;

    void OnCreate() override;

    void ResetDropDownData();
    void DefineDropDownDataItem(DropDownData row);
    /// A position beyond the rows is ignored.
    void SetSelectedFlag(int position, bool isSelected);
    /// Chooses by position unless that is -1, and by key unless that is empty.
    void UpdateDropDownSelectionData(int newIndex, std::string_view newKey = {});
    virtual void UpdateButtonDisplay();
    void CloseDrawer();

protected:
    virtual void OnPicked(int position);
    void Report(int position);

    Ref<Dropdown> dropdown;
    std::vector<DropDownData> rows;

private:
    void ShowRows();
    void DressRow(Toggle& toggle, int position);
};

/// A drop-down of which any number of rows is chosen. It stays open; whoever hears `onSelectIndex` sets the row's flag.
class DropDownFilterControllerScript : public DropDownControllerScript {
public:
    void OnCreate() override;
    void UpdateButtonDisplay() override;
    std::vector<bool> GetFilters() const;

private:
    void OnPicked(int position) override;
};
