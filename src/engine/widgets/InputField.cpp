/*
 * Turns presses and keystrokes into edits of a `TextEditor` and shows the result through a label,
 * a caret and selection rectangles. `editor` holds the working state and `text` the last committed
 * string: `Commit` copies one to the other, refreshes the view and reports a change. Focus begins
 * in `OnSelect` and ends in `EndEdit`, whether by key, by disabling or by loss of interactability.
 * Whatever changes the text, caret or focus must be followed by `Show`.
 */
#include "engine/widgets/InputField.h"

#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/input/InputModule.h"
#include "engine/input/SdlInput.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextCursor.h"

namespace {

constexpr float caretWidth = 2.5f;
constexpr double blinkSeconds = 0.5;

// Judges one character at its place: a minus only at the front, and nothing before a minus that is
// already there.
bool FitsInteger(std::string_view text, size_t place, char32_t character) {
    if (place == 0 && text.starts_with('-')) return false;
    return (character >= U'0' && character <= U'9') || (character == U'-' && place == 0);
}

}  // namespace

void InputField::Describe(Fields& f) {
    Selectable::Describe(f);
    FIELDS(f, text, characterLimit, multiLine, contentType, sheet, textLabel, caret, selection, placeholder, focusMark);
}
COMPONENT(InputField);

void InputField::SetText(std::string_view value) {
    if (value == text) return;
    GetEditor().SetText(std::string(value));
    Commit();
}

void InputField::SetTextWithoutNotify(std::string_view value) {
    GetEditor().SetText(std::string(value));
    text = editor.GetText();
    Show();
}

void InputField::SetCharacterLimit(int limit) {
    characterLimit = limit;
    // Runs the present text through the editor under the new limit; `Commit` tells the listeners
    // only if it came out different.
    GetEditor().SetText(text);
    Commit();
}

void InputField::SetContentType(ContentType value) {
    contentType = value;
    GetEditor().SetText(text);
    Commit();
}

void InputField::SetPlaceholder(std::string_view value) {
    placeholder->SetTemplateText(value);
}

void InputField::Focus() {
    GetInputModule().Select(GetObject());
}

void InputField::OnCreate() {
    textLabel->SetWrap(multiLine);
    if (multiLine) {
        textLabel->SetAlignment(TextAlignment::TopLeft);
        placeholder->SetAlignment(TextAlignment::TopLeft);
    }
    SetTextWithoutNotify(text);
}

void InputField::OnDisable() {
    EndEdit(false);
    Selectable::OnDisable();
}

void InputField::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!Accept()) return;
    // Selects everything if the field was not focused yet, so the caret must be moved after it.
    OnSelect();
    MoveCaretTo(ScreenToLocalPoint(textLabel->GetObject(), event.position), false);
    if (event.clickCount > 1) editor.SelectAll();
    Show();
}

void InputField::OnDrag(PointerEvent& event) {
    if (!isFocused) return;
    MoveCaretTo(ScreenToLocalPoint(textLabel->GetObject(), event.position), true);
    Show();
}

void InputField::OnSelect() {
    if (isFocused || !IsInteractable()) return;
    isFocused = true;
    textBeforeEdit = text;
    editor.SelectAll();
    Show();
}

void InputField::OnKeystroke(const Keystroke& keystroke) {
    if (!isFocused) return;
    // With nothing to take back, the back key closes the dialog around the field.
    if (keystroke.key != Key::Back || text != textBeforeEdit) GetInput().UseUpKey(keystroke.key);
    if (keystroke.key == Key::Back) return EndEdit(true);
    if (keystroke.key == Key::Tab) return EndEdit(false);
    // Shift with Enter makes a new line only in a multi-line field; elsewhere it submits too.
    if (keystroke.key == Key::Enter && !(multiLine && keystroke.shift)) return Submit();
    Edit(keystroke);
    Commit();
}

void InputField::Refresh() {
    if (!IsInteractable()) EndEdit(false);
    Selectable::Refresh();
}

// Copies the current rules into the editor, so go through it wherever text is inserted or set;
// plain caret moves and erasing use `editor` directly. The integer rule comes first, then the
// custom validator, which may replace the character; 0 refuses it.
TextEditor& InputField::GetEditor() {
    editor.characterLimit = characterLimit;
    editor.multiLine = multiLine;
    editor.validator = [this](std::string_view written, size_t place, char32_t character) -> char32_t {
        if (contentType == ContentType::IntegerNumber && !FitsInteger(written, place, character)) return 0;
        return validator ? validator(written, place, character) : character;
    };
    return editor;
}

void InputField::Edit(const Keystroke& keystroke) {
    switch (keystroke.key) {
    case Key::Enter: return GetEditor().Insert("\n");
    case Key::Backspace: return editor.EraseBackward();
    case Key::Delete: return editor.EraseForward();
    case Key::Left: return editor.MoveLeft(keystroke.shift);
    case Key::Right: return editor.MoveRight(keystroke.shift);
    case Key::Up: return MoveCaretByLines(1, keystroke.shift);
    case Key::Down: return MoveCaretByLines(-1, keystroke.shift);
    case Key::Home: return editor.MoveCaret(0, keystroke.shift);
    case Key::End: return editor.MoveCaret(text.size(), keystroke.shift);
    case Key::SelectAll: return editor.SelectAll();
    case Key::Copy: return CopySelection();
    case Key::Cut: CopySelection(); return editor.EraseSelection();
    case Key::Paste: return GetEditor().Insert(GetClipboardText());
    default: return GetEditor().Insert(keystroke.text);
    }
}

// A password is never copied, though a cut still erases its selection.
void InputField::CopySelection() const {
    if (contentType == ContentType::Password || editor.GetSelection().empty()) return;
    SetClipboardText(std::string(editor.GetSelection()));
}

// y grows upward, so Up passes 1. Aiming beyond the first or last line finds that line again.
void InputField::MoveCaretByLines(float lines, bool selecting) {
    const Rect from = GetCaretRect(editor.GetCaret());
    MoveCaretTo(from.GetCenter() + Vec2(0, from.size.y * lines), selecting);
}

void InputField::MoveCaretTo(Vec2 labelPoint, bool selecting) {
    const size_t shownPlace = textLabel->FindCaret(labelPoint);
    // Each star is one byte, so the label's offset is an index into `starPlaces`. With letters
    // starting at bytes 0 and 1 and ending at 3, place 2 becomes byte 3.
    editor.MoveCaret(starPlaces.empty() ? shownPlace : starPlaces[shownPlace], selecting);
}

void InputField::Commit() {
    const bool changed = std::exchange(text, editor.GetText()) != editor.GetText();
    Show();
    // The field is already up to date here, and listeners get a copy, so one that sets the text
    // again does not alter what the others receive.
    if (changed) onValueChanged.Raise(std::string(text));
}

void InputField::Submit() {
    // Copied because listeners of `EndEdit` may change `text` before `onSubmit` is raised.
    const std::string submitted = text;
    EndEdit(false);
    onSubmit.Raise(submitted);
}

void InputField::EndEdit(bool cancelled) {
    // Clearing the flag first makes any nested or repeated call return at once, so the end is
    // reported once for each edit.
    if (!std::exchange(isFocused, false)) return;
    if (GetInputModule().GetSelected() == &GetObject()) GetInputModule().Select(nullptr);
    Show();
    // Taking the text back raises `onValueChanged` if it differs, before `onEndEdit`.
    if (cancelled) SetText(textBeforeEdit);
    const std::string result = text;
    onEndEdit.Raise(result, cancelled);
    if (!cancelled) CallAction(result);
}

void InputField::Show() {
    // The order counts: `starPlaces` and the label's text must be set before any caret is
    // measured. The blinking restarts each time, so the caret stays visible right after an edit.
    starPlaces = contentType == ContentType::Password ? editor.GetLetterBoundaries() : std::vector<size_t>();
    textLabel->SetText(starPlaces.empty() ? text : std::string(starPlaces.size() - 1, '*'));
    placeholder->SetEnabled(text.empty());
    if (focusMark) focusMark->SetActive(isFocused);
    selection->SetRects(isFocused ? GetSelectionRects() : std::vector<Rect>());
    blinking.Stop();
    caret->SetEnabled(isFocused);
    if (!isFocused) return sheet->SetAnchoredPosition(Vec2(0));

    const Rect place = GetCaretRect(editor.GetCaret());
    caret->SetRects({place});
    BringIntoView(place);
    blinking = StartRoutine(Blink());
}

Rect InputField::GetCaretRect(size_t place) const {
    // The way back from bytes to stars: with boundaries 0, 1 and 3, byte 3 gives star place 2.
    if (!starPlaces.empty()) place = std::ranges::lower_bound(starPlaces, place) - starPlaces.begin();
    const Rect line = textLabel->GetCaret(place);
    return {line.min - Vec2(caretWidth / 2, 0), {caretWidth, line.size.y}};
}

// One rectangle for each line.
std::vector<Rect> InputField::GetSelectionRects() const {
    std::vector<Rect> rects;
    const size_t length = editor.GetSelection().size();
    // Joins the carets at every byte offset, the end included, and begins a new rectangle when the
    // caret's bottom changes.
    for (size_t i = 0; length > 0 && i <= length; ++i) {
        const Rect next = GetCaretRect(editor.GetSelectionStart() + i);
        if (rects.empty() || rects.back().min.y != next.min.y) rects.push_back(next);
        Rect& line = rects.back();
        line = Rect::FromCorners(glm::min(line.min, next.min), glm::max(line.GetMax(), next.GetMax()));
    }
    return rects;
}

// The sheet moves left and up only as far as the text reaches, and then as little as it takes to show `rect`.
void InputField::BringIntoView(const Rect& rect) {
    // For a view from 0 to 200 and text ending at 300, a shift of -150 first becomes -100, so no
    // gap opens on the right; the caret then moves it further only if hidden. The last line
    // returns text shorter than the view to 0.
    const Rect view = sheet->GetLocalRect();
    const Rect end = GetCaretRect(text.size());
    Vec2 shift = sheet->GetAnchoredPosition();
    if (multiLine) {
        shift.y = std::min(shift.y, view.min.y - end.min.y);
        shift.y = std::min(std::max(shift.y, view.min.y - rect.min.y), view.GetMax().y - rect.GetMax().y);
    } else {
        shift.x = std::max(shift.x, view.GetMax().x - end.GetMax().x);
        shift.x = std::max(std::min(shift.x, view.GetMax().x - rect.GetMax().x), view.min.x - rect.min.x);
    }
    sheet->SetAnchoredPosition({std::min(shift.x, 0.0f), std::max(shift.y, 0.0f)});
}

// Never ends by itself; `Show` stops it. It waits before the first toggle, so the caret starts
// visible.
Routine InputField::Blink() {
    while (true) {
        co_await RealSeconds(blinkSeconds);
        caret->SetEnabled(!caret->IsEnabled());
    }
}
