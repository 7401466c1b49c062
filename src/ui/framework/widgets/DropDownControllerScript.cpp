/*
 * Keeps the rows of a drop-down and pushes their captions, choice and badges into the `Dropdown`
 * beside it. Each change of the rows hands over the full list of captions again. A tap arrives at
 * the virtual `OnPicked`: the plain kind moves the choice and then reports it, while the filter
 * kind reports first and leaves the flags to its listeners. Rows are addressed by position, but
 * listeners get the row's own `index` and `key`.
 */
#include "ui/framework/widgets/DropDownControllerScript.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/Sprite.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/Plate.h"
#include "engine/widgets/Toggle.h"
#include "ui/framework/menus/StackBubble.h"

COMPONENT(DropDownControllerScript);
COMPONENT(DropDownFilterControllerScript);

namespace {

std::string GetCaption(const DropDownData& row) {
    // A single text is handed on as it is; only a pair is translated here, because the joined
    // string is no key.
    if (row.textB.empty()) return row.textA;
    return fmt::format("{} · {}", QelLocalization::Get(row.textA), QelLocalization::Get(row.textB));
}

void ShowBadge(SceneObject& object, int count) {
    Ref<StackBubbleSpawner> badge = object.GetComponentInChildren<StackBubbleSpawner>();
    // A badge is created only for a count above 0, but an existing one also gets a 0, so that no
    // old number stays.
    if (!badge && count > 0) badge = Instantiate<StackBubbleSpawner>("ui/badge-spot", object);
    if (badge) badge->SetCount(count);
}

}  // namespace

void DropDownControllerScript::OnCreate() {
    dropdown = GetComponent<Dropdown>();
    dropdown->picked.Connect(this, &DropDownControllerScript::OnPicked);
    dropdown->rowShown.Connect(this, &DropDownControllerScript::DressRow);
}

void DropDownControllerScript::ResetDropDownData() {
    rows.clear();
    ShowRows();
}

void DropDownControllerScript::DefineDropDownDataItem(DropDownData row) {
    rows.push_back(std::move(row));
    ShowRows();
}

void DropDownControllerScript::ShowRows() {
    std::vector<std::string> captions;
    std::ranges::transform(rows, std::back_inserter(captions), GetCaption);
    dropdown->SetOptions(std::move(captions));
    // With one row or none there is nothing to choose, so the arrow is left out.
    GetComponentInChildren<Plate>()->SetIcon(rows.size() > 1 ? Sprite::Load("icons/down") : nullptr);
    UpdateButtonDisplay();
}

void DropDownControllerScript::SetSelectedFlag(int position, bool isSelected) {
    // Only the flag changes; the button is not redrawn until `UpdateButtonDisplay` runs.
    if (position >= 0 && position < std::ssize(rows)) rows[position].isSelected = isSelected;
}

void DropDownControllerScript::UpdateDropDownSelectionData(int newIndex, std::string_view newKey) {
    for (int i = 0; i < std::ssize(rows); ++i) {
        // With both arguments given, the key is applied last and decides. A position or key that
        // matches no row clears every flag; -1 with an empty key leaves them as they are.
        if (newIndex != -1) rows[i].isSelected = i == newIndex;
        if (!newKey.empty()) rows[i].isSelected = rows[i].key == newKey;
    }
    UpdateButtonDisplay();
}

void DropDownControllerScript::UpdateButtonDisplay() {
    for (int i = 0; i < std::ssize(rows); ++i) {
        // If several rows are flagged, the last one ends up on the button. If none is, the button
        // keeps what it showed.
        if (!rows[i].isSelected) continue;
        dropdown->SetValueWithoutNotify(i);
        ShowBadge(GetObject(), rows[i].stackCount);
    }
}

void DropDownControllerScript::CloseDrawer() {
    dropdown->Close();
}

void DropDownControllerScript::OnPicked(int position) {
    UpdateDropDownSelectionData(position);
    Report(position);
}

void DropDownControllerScript::Report(int position) {
    // A copy, because a listener of the first event may clear or refill `rows` before the second
    // is raised.
    const DropDownData row = rows[position];
    onSelectIndex.Raise(row.index);
    onSelectKey.Raise(row.key);
}

void DropDownControllerScript::DressRow(Toggle& toggle, int position) {
    const DropDownData& row = rows[position];
    // A checkbox row shows its choice by the icon below, so its toggle mark stays off.
    toggle.SetOnWithoutNotify(row.isSelected && !row.showCheckbox);
    ShowBadge(toggle.GetObject(), row.stackCount);
    if (!row.showCheckbox) return;
    toggle.GetComponentInChildren<Plate>()->SetIcon(Sprite::Load(row.isSelected ? "icons/box-checked" : "icons/box"));
}

void DropDownFilterControllerScript::OnCreate() {
    DropDownControllerScript::OnCreate();
    dropdown->staysOpen = true;
}

void DropDownFilterControllerScript::UpdateButtonDisplay() {
    const Ref<Plate> plate = GetComponentInChildren<Plate>();
    plate->SetCaption(QelLocalization::Get("!!WEAPON_FILTER", "FILTER"));
    // `ShowRows` sets the arrow before it calls this, so the icon chosen here is the one that
    // remains.
    if (std::ranges::any_of(rows, &DropDownData::isSelected)) return plate->SetIcon(Sprite::Load("icons/check"));
    plate->SetIcon(Sprite::Load("icons/down"));
}

std::vector<bool> DropDownFilterControllerScript::GetFilters() const {
    std::vector<bool> filters;
    std::ranges::transform(rows, std::back_inserter(filters), &DropDownData::isSelected);
    return filters;
}

void DropDownFilterControllerScript::OnPicked(int position) {
    // Listeners set the row's flag during the report, so the button must be redrawn after it.
    Report(position);
    UpdateButtonDisplay();
}
