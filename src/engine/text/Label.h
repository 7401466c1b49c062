#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/canvas/Graphic.h"
#include "engine/layout/ILayoutElement.h"
#include "engine/text/TextLayout.h"

/// Shows a text in its object's rectangle, in any script and with the tags of `RichText`. A template's text that
/// begins with "!!" is shown in the current `TextLanguage`; text from code is shown as it is.
/// Setting what a label already has costs nothing.
class Label : public Graphic, public ILayoutElement {
public:
    Label();
    void Describe(Fields& f) override;

    /// Translated, with its tags.
    const std::string& GetText() const;
    void SetText(std::string_view value);
    /// As if a template had given it: a key is translated, now and whenever the language changes.
    void SetTemplateText(std::string_view value);
    /// Switch it off for whatever a player wrote: tags are then shown, not obeyed.
    bool IsRichText() const { return richText; }
    void SetRichText(bool value);

    /// The size before any shrinking.
    void SetFontSize(float value);
    void SetWrap(bool value);
    void SetOverflow(TextOverflow value);
    void SetAlignment(TextAlignment value);
    /// The ink edge as a share of the size; 0 for none.
    void SetEdge(float value);
    void SetInkColor(Color value);

    /// What the text needs at full size without wrapping.
    float GetPreferredWidth();
    /// What the text needs at the rectangle's present width.
    float GetPreferredHeight();
    float GetShownFontSize();
    int GetLineCount();
    /// Whether the text is too much for the rectangle even at its smallest size.
    bool IsOverflowing();

    /// The caret before a byte offset of the text, in the object's own space: no width, as high as its line.
    Rect GetCaret(size_t offset);
    /// The byte offset whose caret is nearest to a point in the object's own space.
    size_t FindCaret(Vec2 localPoint);

    LayoutSize GetLayoutSize(Axis axis) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override;
    void OnLanguageChanged();

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    template <class T>
    void Change(T& field, T value);
    void Invalidate();
    const ShapedText& GetShaped();
    const TextLayout& GetLayout();
    TextLayoutOptions GetLayoutOptions();
    std::shared_ptr<const ShapedText> Shape(std::string_view source) const;

    std::string text;
    bool localize = true;
    bool richText = true;
    bool allCaps = false;
    std::string font = "display";
    /// For a text in another language than the current one.
    std::string language;
    float fontSize = 20;
    float minFontSize = 15;
    /// Shrinks as far as `minFontSize` to fit the rectangle; see `TextLayout`.
    bool autoSize = true;
    bool wrap = false;
    TextOverflow overflow = TextOverflow::Spill;
    TextAlignment align = TextAlignment::Center;
    float lineSpacing = 1.2f;
    bool fixedDigits = false;
    Color inkColor;
    float edge = 0;
    float block = 0;
    /// In degrees.
    float slant = 0;

    mutable std::optional<std::string> translation;
    std::shared_ptr<const ShapedText> shaped;
    std::shared_ptr<const ShapedText> ellipsis;
    std::shared_ptr<const TextLayout> layout;
};
