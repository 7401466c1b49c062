#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// A text with a caret and a selection, as an input field edits it. Places are byte offsets into UTF-8; the caret
/// steps over whole letters with their marks.
class TextEditor {
public:
    /// Gets the text so far, the place and a character that is about to go there. Returns the character to put in
    /// its stead, or 0 to refuse it.
    using Validator = std::function<char32_t(std::string_view text, size_t place, char32_t character)>;

    Validator validator;
    /// In characters; 0 for none.
    int characterLimit = 0;
    bool multiLine = false;

    const std::string& GetText() const { return text; }
    /// Replaces everything, under the same rules as typing.
    void SetText(std::string newText);
    /// Replaces the selection with as much of `typed` as the validator and the limit let in.
    void Insert(std::string_view typed);
    void EraseSelection();
    /// These remove the selection, or without one the letter next to the caret.
    void EraseBackward();
    void EraseForward();

    /// The places at which the caret can stand, from 0 to the end.
    std::vector<size_t> GetLetterBoundaries() const;
    size_t GetCaret() const { return caret; }
    void MoveCaret(size_t place, bool selecting);
    void MoveLeft(bool selecting);
    void MoveRight(bool selecting);
    void SelectAll();
    size_t GetSelectionStart() const { return std::min(anchor, caret); }
    std::string_view GetSelection() const;

private:
    bool Admits(char32_t character) const;

    std::string text;
    size_t caret = 0;
    /// The other end of the selection.
    size_t anchor = 0;
};
