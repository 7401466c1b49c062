/*
 * Edits a UTF-8 string between two byte offsets, `anchor` and `caret`, which are equal when
 * nothing is selected. Changes to the text come down to `Insert` and `EraseSelection`, and both
 * leave the caret through `MoveCaret`, which keeps it inside the text and off the middle of a
 * character. Steps to the left and right ask ICU for letter boundaries, so a base character and
 * its combining marks are passed together.
 */
#include "engine/widgets/TextEditor.h"

#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <memory>

#include "engine/base/Log.h"

namespace {

enum class Side { Before, After };

size_t FindLetterBoundary(const std::string& text, size_t place, Side side) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::BreakIterator> letters(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    const icu::LocalUTextPointer view(utext_openUTF8(nullptr, text.data(), std::ssize(text), &status));
    if (U_FAILURE(status)) Throw("Cannot split a text into letters: {}", u_errorName(status));
    letters->setText(view.getAlias(), status);
    const auto from = static_cast<int32_t>(place);
    const int32_t found = side == Side::Before ? letters->preceding(from) : letters->following(from);
    // At either end of the text there is no further boundary, and the place comes back unchanged.
    return found == icu::BreakIterator::DONE ? place : found;
}

std::string ToUtf8(char32_t character) {
    std::string bytes;
    return icu::UnicodeString(static_cast<UChar32>(character)).toUTF8String(bytes);
}

// Counts code points, not letters: an `e` with a separate combining accent is 2 against the limit.
int CountCharacters(std::string_view text) {
    return static_cast<int>(std::ranges::count_if(text, [](char byte) { return !U8_IS_TRAIL(byte); }));
}

}  // namespace

void TextEditor::SetText(std::string newText) {
    SelectAll();
    EraseSelection();
    Insert(newText);
}

void TextEditor::Insert(std::string_view typed) {
    for (size_t next = 0; next < typed.size();) {
        UChar32 read = 0;
        U8_NEXT_OR_FFFD(typed.data(), next, typed.size(), read);
        if (!Admits(read)) continue;
        // The limit and the validator judge the text as it would be without the selection. The
        // real erasing waits until a character is accepted, so input that is wholly refused leaves
        // the selection alone.
        std::string rest = text;
        rest.erase(GetSelectionStart(), GetSelection().size());
        if (characterLimit > 0 && CountCharacters(rest) >= characterLimit) return;
        const char32_t character = validator ? validator(rest, GetSelectionStart(), read) : read;
        if (character == 0) continue;

        EraseSelection();
        const std::string bytes = ToUtf8(character);
        text.insert(caret, bytes);
        MoveCaret(caret + bytes.size(), false);
    }
}

void TextEditor::EraseBackward() {
    // Selects the neighbouring letter first, so that one erasing path serves both cases. At the
    // start of the text the selection stays empty and nothing goes.
    if (anchor == caret) MoveLeft(true);
    EraseSelection();
}

void TextEditor::EraseForward() {
    if (anchor == caret) MoveRight(true);
    EraseSelection();
}

std::vector<size_t> TextEditor::GetLetterBoundaries() const {
    std::vector<size_t> places{0};
    while (places.back() < text.size()) places.push_back(FindLetterBoundary(text, places.back(), Side::After));
    return places;
}

void TextEditor::MoveCaret(size_t place, bool selecting) {
    caret = std::min(place, text.size());
    while (caret > 0 && U8_IS_TRAIL(text[caret])) --caret;
    if (!selecting) anchor = caret;
}

void TextEditor::MoveLeft(bool selecting) {
    // With a selection, a plain step only collapses it to its near edge and passes no letter.
    const bool leavesSelection = !selecting && anchor != caret;
    MoveCaret(leavesSelection ? GetSelectionStart() : FindLetterBoundary(text, caret, Side::Before), selecting);
}

void TextEditor::MoveRight(bool selecting) {
    const bool leavesSelection = !selecting && anchor != caret;
    MoveCaret(leavesSelection ? std::max(anchor, caret) : FindLetterBoundary(text, caret, Side::After), selecting);
}

void TextEditor::SelectAll() {
    anchor = 0;
    caret = text.size();
}

std::string_view TextEditor::GetSelection() const {
    return std::string_view(text).substr(GetSelectionStart(), std::max(anchor, caret) - GetSelectionStart());
}

bool TextEditor::Admits(char32_t character) const {
    // A newline is itself a control character, so it needs its own test before the general one.
    return character == U'\n' ? multiLine : u_charType(static_cast<UChar32>(character)) != U_CONTROL_CHAR;
}

void TextEditor::EraseSelection() {
    text.erase(GetSelectionStart(), GetSelection().size());
    // The smaller offset is still valid after the erasing; the larger one may now lie past the
    // end.
    MoveCaret(GetSelectionStart(), false);
}
