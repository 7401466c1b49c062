#pragma once

#include "engine/widgets/Selectable.h"
#include "engine/widgets/TextEditor.h"

class Label;
class TextCursor;

/// A place to type in. A tap begins the edit; Enter or a tap elsewhere ends it, the back key cancels it.
/// Its action gets the text when an edit ends that was not cancelled.
class InputField : public Selectable, public ISelectHandler, public IDragHandler {
public:
    enum class ContentType { Standard, IntegerNumber, Password };

    void Describe(Fields& f) override;

    const std::string& GetText() const { return text; }
    /// The limit and the validator apply as they do to typing.
    void SetText(std::string_view value);
    void SetTextWithoutNotify(std::string_view value);
    /// In characters; 0 for none.
    void SetCharacterLimit(int limit);
    void SetContentType(ContentType value);
    void SetPlaceholder(std::string_view value);
    bool IsFocused() const { return isFocused; }
    /// Begins an edit with all of the text selected.
    void Focus();

    TextEditor::Validator validator;
    Event<const std::string&> onValueChanged;
    /// With the text, and whether the edit was cancelled; the text is then the one from before it.
    Event<const std::string&, bool> onEndEdit;
    /// Enter was pressed; it follows the end of the edit.
    Event<const std::string&> onSubmit;

    void OnCreate() override;
    void OnDisable() override;
    void OnRectChanged() override { Show(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override { EndEdit(false); }
    void OnKeystroke(const Keystroke& keystroke) override;

protected:
    void Refresh() override;

private:
    TextEditor& GetEditor();
    void Edit(const Keystroke& keystroke);
    void CopySelection() const;
    void MoveCaretByLines(float lines, bool selecting);
    void MoveCaretTo(Vec2 labelPoint, bool selecting);
    /// Takes over what the editor holds.
    void Commit();
    void Submit();
    void EndEdit(bool cancelled);

    void Show();
    Rect GetCaretRect(size_t place) const;
    std::vector<Rect> GetSelectionRects() const;
    void BringIntoView(const Rect& rect);
    Routine Blink();

    std::string text;
    int characterLimit = 0;
    bool multiLine = false;
    ContentType contentType = ContentType::Standard;
    /// Covers its parent, and moves in it to keep the caret in view. It holds the next three.
    Ref<RectTransform> sheet;
    Ref<Label> textLabel;
    Ref<TextCursor> caret;
    Ref<TextCursor> selection;
    Ref<Label> placeholder;
    /// Shown during an edit.
    Ref<SceneObject> focusMark;

    TextEditor editor;
    /// For a password: the place in the text of each star, and of the end.
    std::vector<size_t> starPlaces;
    bool isFocused = false;
    std::string textBeforeEdit;
    RoutineHandle blinking;
};
ENUM_NAMES(InputField::ContentType, Standard, IntegerNumber, Password);
