/*
 * Shows a text in steps: GetShaped turns the text, translated if need be, into glyphs, GetLayout
 * arranges them in the label's rectangle, and BuildMesh paints that layout. Glyphs and layout are
 * made when first asked for and then kept. A changed text or style goes through Invalidate, which
 * drops both and marks the mesh and the surrounding layout as dirty; a changed rectangle drops
 * only the arrangement.
 */
#include "engine/text/Label.h"

#include <unicode/uchar.h>

#include "engine/layout/Layout.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"
#include "engine/templates/Theme.h"
#include "engine/text/ShapedText.h"
#include "engine/text/ShownKeys.h"
#include "engine/text/TextDress.h"
#include "engine/text/TextLanguage.h"

ENUM_NAMES(TextAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);
ENUM_NAMES(TextOverflow, Spill, Ellipsis);

namespace {

void WatchForKey(Label& label, std::string_view text) {
    if (text.find("!!") != text.npos) WorldService<ShownKeys>().Watch(label);
}

void BuildLabel(TemplateNode& node, JsonView text) {
    node.GetObject().GetRect();
    node.GetObject().AddComponent<Label>()->SetTemplateText(text.AsText());
}
TEMPLATE_WORD("label", BuildLabel);

}  // namespace

// Throws if the theme has no colour named "ink", so a label cannot be made without it.
Label::Label() : inkColor(Theme::GetColor("ink")) {
    SetRaycastTarget(false);
}

void Label::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, text, localize, richText, font, language, fontSize, minFontSize, autoSize, wrap, overflow, align);
    FIELDS(f, allCaps, lineSpacing, fixedDigits, inkColor, edge, block, slant);
}
COMPONENT(Label);

const std::string& Label::GetText() const {
    if (!localize) return text;
    // Translated on first use and kept until OnLanguageChanged drops it.
    if (!translation) translation = WorldService<TextLanguage>().Translate(text);
    return *translation;
}

void Label::SetText(std::string_view value) {
    // The same text still counts as a change if it was translated until now, since from here on it
    // is shown as it stands.
    if (!localize && text == value) return;
    text = value;
    localize = false;
    Invalidate();
}

void Label::SetTemplateText(std::string_view value) {
    if (localize && text == value) return;
    text = value;
    localize = true;
    // Invalidate alone would keep the old text's translation.
    OnLanguageChanged();
}

template <class T>
void Label::Change(T& field, T value) {
    if (std::exchange(field, value) != value) Invalidate();
}

void Label::SetRichText(bool value) {
    Change(richText, value);
}

void Label::SetFontSize(float value) {
    Change(fontSize, value);
}

void Label::SetWrap(bool value) {
    Change(wrap, value);
}

void Label::SetOverflow(TextOverflow value) {
    Change(overflow, value);
}

void Label::SetAlignment(TextAlignment value) {
    Change(align, value);
}

void Label::SetEdge(float value) {
    Change(edge, value);
}

void Label::SetInkColor(Color value) {
    Change(inkColor, value);
}

float Label::GetPreferredWidth() {
    const float width = TextLayout::Measure(GetShaped(), lineSpacing).x;
    // Adds the room that GetLayoutOptions takes off for the ink, so a label of this width still
    // fits its text. An empty text asks for none.
    return width > 0 ? width + edge * fontSize : 0;
}

float Label::GetPreferredHeight() {
    TextLayoutOptions options = GetLayoutOptions();
    options.box.size.y = 0;
    // A separate layout without the current height, because the height asked for must not depend
    // on the height given.
    const float fitted = TextLayout(GetShaped(), options).GetSize().y;
    return std::max(fitted, TextLayout::Measure(GetShaped(), lineSpacing).y);
}

float Label::GetShownFontSize() {
    return fontSize * GetLayout().GetScale();
}

int Label::GetLineCount() {
    return int(GetLayout().GetLines().size());
}

bool Label::IsOverflowing() {
    return GetLayout().IsOverflowing();
}

Rect Label::GetCaret(size_t offset) {
    return GetLayout().GetCaret(offset);
}

size_t Label::FindCaret(Vec2 localPoint) {
    return GetLayout().FindCaret(localPoint);
}

LayoutSize Label::GetLayoutSize(Axis axis) {
    return {.min = 0, .preferred = axis == Horizontal ? GetPreferredWidth() : GetPreferredHeight()};
}

void Label::OnEnable() {
    Graphic::OnEnable();
    WatchForKey(*this, text);
    Layout::MarkDirty(GetObject());
}

void Label::OnDisable() {
    Graphic::OnDisable();
    Layout::MarkDirty(GetObject());
}

void Label::OnRectChanged() {
    Graphic::OnRectChanged();
    // Shaping does not use the rectangle, so the glyphs are kept.
    layout.reset();
}

void Label::OnLanguageChanged() {
    translation.reset();
    Invalidate();
}

void Label::BuildMesh(CanvasMesh& mesh) {
    const TextDress dress{.face = GetOpaqueColor(), .ink = inkColor, .edge = edge, .block = block, .slant = slant};
    dress.Paint(GetLayout(), mesh);
}

void Label::Invalidate() {
    layout.reset();
    shaped.reset();
    ellipsis.reset();
    WatchForKey(*this, text);
    MarkMeshDirty();
    Layout::MarkDirty(GetObject());
}

const ShapedText& Label::GetShaped() {
    if (!shaped) shaped = Shape(GetText());
    return *shaped;
}

const TextLayout& Label::GetLayout() {
    const ShapedText& shapedText = GetShaped();
    if (layout) return *layout;
    TextLayoutOptions options = GetLayoutOptions();
    // Shaped only when this overflow mode needs it, and kept when the rectangle changes, as it
    // depends on the font and size but not on the box.
    if (overflow == TextOverflow::Ellipsis && !ellipsis) ellipsis = Shape("…");
    options.ellipsis = ellipsis.get();
    layout = std::make_shared<TextLayout>(shapedText, options);
    return *layout;
}

TextLayoutOptions Label::GetLayoutOptions() {
    Rect box = GetLocalRect();
    // An edge of 0.1 at size 40 takes 4 off the width, 2 on each side. A box 6 wide loses only
    // half of it, 3, so some room is left for the text.
    const float roomForInk = std::clamp(box.size.x / 2, 0.f, edge * fontSize);
    box.min.x += roomForInk / 2;
    box.size.x -= roomForInk;
    // With a smallest size of 12 and a size of 24 the text may shrink to 0.5; without `autoSize`
    // it stays at 1.
    const float smallestScale = autoSize && minFontSize < fontSize ? minFontSize / fontSize : 1;
    return {.box = box, .alignment = align, .wrap = wrap, .smallestScale = smallestScale, .lineSpacing = lineSpacing};
}

std::shared_ptr<const ShapedText> Label::Shape(std::string_view source) const {
    // A language set on the label itself goes before the general one.
    const std::string& code = language.empty() ? WorldService<TextLanguage>().GetCode() : language;
    RichText parsed = richText ? RichText::Parse(source, fontSize) : RichText::Plain(source, fontSize);
    // `u_toupper` gives exactly one character for each, so the count and positions stay the same;
    // "ß" is left as it is.
    if (allCaps) std::ranges::transform(parsed.characters, parsed.characters.begin(), u_toupper);
    return std::make_shared<ShapedText>(std::move(parsed), ShapingOptions{font, code, fixedDigits});
}
