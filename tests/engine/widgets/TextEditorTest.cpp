/*
 * Edits a text without any widget and checks which characters get in and what the caret and
 * selection do. Insert and SetText both filter their input, and positions follow whole characters
 * and not bytes.
 */
#include "engine/widgets/TextEditor.h"

#include <gtest/gtest.h>

TEST(TextEditorTest, TheLimitCountsCharactersAndMakesRoomForWhatReplacesASelection) {
    TextEditor editor;
    editor.characterLimit = 4;
    editor.Insert("Жук\tи!");
    // The tab is dropped without using up the limit, and "!" would be the fifth character.
    EXPECT_EQ(editor.GetText(), "Жуки");
    editor.MoveLeft(true);
    editor.Insert("ab");
    // Replacing the selected и frees one place, so only the a fits.
    EXPECT_EQ(editor.GetText(), "Жукa");
}

TEST(TextEditorTest, TheValidatorChangesOrRefusesAndARefusalKeepsTheSelection) {
    TextEditor editor;
    editor.validator = [](std::string_view, size_t place, char32_t character) -> char32_t {
        // Returning 0 refuses the character; another value takes its place.
        if (character == U' ') return place == 0 ? 0 : U'_';
        return character;
    };
    editor.SetText(" a b");
    EXPECT_EQ(editor.GetText(), "a_b");
    editor.SelectAll();
    editor.Insert(" ");
    EXPECT_EQ(editor.GetSelection(), "a_b");
}

TEST(TextEditorTest, TheCaretTakesALetterWithItsMarksAndStaysInside) {
    TextEditor editor;
    editor.SetText("ae\u0301z");
    // The caret stands at the end after SetText, so this erases nothing. MoveLeft then passes z,
    // and EraseBackward takes e together with its accent.
    editor.EraseForward();
    editor.MoveLeft(false);
    editor.EraseBackward();
    EXPECT_EQ(editor.GetText(), "az");
    editor.MoveCaret(0, false);
    editor.EraseBackward();
    editor.EraseForward();
    EXPECT_EQ(editor.GetText(), "z");
}

TEST(TextEditorTest, BrokenBytesAndLineBreaksDoNotGetIntoOneLine) {
    TextEditor editor;
    editor.Insert("a\n\xff");
    EXPECT_EQ(editor.GetText(), "a\uFFFD");
    editor.multiLine = true;
    editor.SetText("a\r\nb");
    EXPECT_EQ(editor.GetText(), "a\nb");
}
