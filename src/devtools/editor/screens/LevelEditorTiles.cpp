/*
 * Fills the palette tiles and list rows of the level editor from plain item structs and passes
 * clicks back to the functions in them. Show has to run before a click can do anything, since the
 * handlers call what it stored; a click whose function is empty does nothing. The row also derives
 * from those functions which of its plates are visible.
 */
#include "devtools/editor/screens/LevelEditorTiles.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillBrushSample(EditorBrushTile& tile) {
    tile.Show({.picture = Sprite::Load("obstacles/duck"), .name = "Rubber duck large", .isChosen = true});
}

void FillFileSample(EditorBrushTile& tile) {
    tile.Show({.name = "51 dust storm"});
}

// Sets every function, if only to one that does nothing, because Show hides or disables what has
// no function. So the sample shows the whole row.
void FillRowSample(EditorRow& row) {
    row.Show({.picture = Sprite::Load("gems/red"),
              .name = "Red",
              .note = "can't be reached: 12 of 20",
              .isFaulty = true,
              .value = "20",
              .tapValue = [] {},
              .step = [](int) {},
              .change = [] {},
              .remove = [] {}});
}

}  // namespace

SCREEN("level_editor_brush", EditorBrushTile, FillBrushSample);
SCREEN("level_editor_file", EditorBrushTile, FillFileSample);
SCREEN("level_editor_row", EditorRow, FillRowSample);

// The null test on picture in Show goes with this. The label and the mark are used there without a
// test.
MAY_BE_LEFT_OUT(EditorBrushTile, picture);

void EditorBrushTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, picture, nameLabel, chosenMark);
    ACTIONS(f, OnClickBrush);
}

void EditorBrushTile::Show(const Item& item) {
    if (picture) picture->SetSprite(item.picture);
    nameLabel->SetText(item.name);
    chosenMark->SetActive(item.isChosen);
    choose = item.choose;
}

// Calls a copy, since the action may lead to another Show on this tile, which replaces choose
// while it is still running.
void EditorBrushTile::OnClickBrush() {
    if (const auto chosen = choose) chosen();
}

void EditorRow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, picture, nameLabel, note, value, valueButton, valueField, stepButtons, changeButton, removeButton,
           noteColor, faultColor);
    ACTIONS(f, OnClickValue, OnClickStep, OnClickChange, OnClickRemove);
}

void EditorRow::Show(const Item& newItem) {
    // Kept whole, because later clicks look up their functions here.
    item = newItem;
    picture->GetObject().SetActive(item.picture != nullptr);
    picture->SetSprite(item.picture);
    nameLabel->SetText(item.name);
    note->SetText(item.note);
    note->SetColor(item.isFaulty ? faultColor : noteColor);
    value->SetText(item.value);
    // A value without tapValue, say "20", stays visible as plain text: its button cannot be
    // pressed and valueField is hidden. An empty value hides the button too.
    valueButton->GetObject().SetActive(!item.value.empty());
    valueButton->SetInteractable(item.tapValue != nullptr);
    valueField->SetActive(item.tapValue != nullptr);
    for (const Ref<Button> button : stepButtons) button->GetObject().SetActive(item.step != nullptr);
    changeButton->GetObject().SetActive(item.change != nullptr);
    removeButton->GetObject().SetActive(item.remove != nullptr);
}

// The list may fill this row anew meanwhile.
void EditorRow::OnClickValue() {
    if (const auto tap = item.tapValue) tap();
}

void EditorRow::OnClickStep(int direction) {
    if (const auto step = item.step) step(direction);
}

void EditorRow::OnClickChange() {
    if (const auto change = item.change) change();
}

void EditorRow::OnClickRemove() {
    if (const auto remove = item.remove) remove();
}
