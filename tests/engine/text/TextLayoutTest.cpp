/*
 * Follows text through two stages: ShapedText turns parsed characters into clusters and glyphs
 * with a face for each script, and TextLayout breaks, scales, orders and aligns those clusters in
 * a box. Widths are measured with the same code instead of being written down, so most
 * expectations are shares of a measured width. Clusters keep their byte range in the source, which
 * ties lines and carets back to the original string.
 */
#include "engine/text/TextLayout.h"

#include "engine/text/FontFace.h"
#include "engine/text/ShapedText.h"

namespace {

using testing::ElementsAre;

constexpr float size = 40;

ShapedText Shape(std::string_view source, const char* language = "en", bool fixedDigits = false) {
    return ShapedText(RichText::Parse(source, size), {"display", language, fixedDigits});
}

float WidthOf(std::string_view source, bool fixedDigits = false) {
    return TextLayout::Measure(Shape(source, "en", fixedDigits), 1).x;
}

// Returns the source text of each line, tags included, since a tag belongs to the byte range of
// the cluster before it. The box has no height, yet without an ellipsis no line is dropped.
std::vector<std::string> Wrap(const std::string& source, float width) {
    const ShapedText text = Shape(source);
    const TextLayout layout(text, {.box = {{0, 0}, {width, 0}}, .wrap = true});
    std::vector<std::string> lines;
    for (const TextLayout::Line& line : layout.GetLines()) {
        std::string& shown = lines.emplace_back();
        for (size_t i = line.begin; i < line.end; ++i) {
            shown +=
                source.substr(text.clusters[i].sourceBegin, text.clusters[i].sourceEnd - text.clusters[i].sourceBegin);
        }
    }
    return lines;
}

}  // namespace

TEST(ShapedText, EachScriptFindsItsFace) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"Я", "ja", "Inter Display"},     {"直", "ja", "Noto Sans CJK JP"},    {"直", "zh_TW", "Noto Sans CJK TC"},
        {"直", "en", "Noto Sans CJK SC"}, {"한", "ko-KR", "Noto Sans CJK KR"}, {"ก", "en", "Noto Sans Thai"},
        {"م", "en", "Noto Sans Arabic"},  {"क", "en", "Noto Sans Devanagari"},
    };
    for (const auto& [source, language, family] : cases) {
        const ShapedText text = Shape(source, language);
        // Both "zh_TW" and "ko-KR" must be understood, whichever separator they use. The same Han
        // character goes to a different face for each language, and to the simplified Chinese one
        // under "en".
        EXPECT_THAT(text.clusters.at(0).face->GetFamily(), testing::StartsWith(family)) << source << language;
        // Glyph 0 is what a font shows for a character it lacks.
        EXPECT_NE(text.glyphs.at(0).id, 0u) << source;
    }
}

TEST(ShapedText, ArabicLettersJoinEvenAcrossAColour) {
    const ShapedText joined = Shape("ع<#f00>ع");
    // The letter standing alone has another glyph, which proves that the comparison below can
    // fail.
    EXPECT_NE(joined.glyphs.front().id, Shape("ع").glyphs.front().id);
    EXPECT_EQ(joined.glyphs.front().id, Shape("عع").glyphs.front().id);
}

TEST(ShapedText, FixedDigitsAreEquallyWide) {
    // Shows that the digits differ in width by nature; without this the equality below would prove
    // nothing.
    EXPECT_LT(WidthOf("111"), WidthOf("000"));
    EXPECT_FLOAT_EQ(WidthOf("111", true), WidthOf("000", true));
}

TEST(TextLayout, LinesBreakWhereTheScriptAllows) {
    // The space at the end of a line takes no room, so "one two " fits in the width of "one two".
    EXPECT_THAT(Wrap("one two six", WidthOf("one two")), ElementsAre("one two ", "six"));
    EXPECT_THAT(Wrap("one <nobr>two six", WidthOf("one two")), ElementsAre("one <nobr>", "two six"));
    // With no width at all a line still takes one cluster, and the last line feed opens an empty
    // line.
    EXPECT_THAT(Wrap("a\n\nb\n", 0), ElementsAre("a\n", "\n", "b\n", ""));
    EXPECT_THAT(Wrap("mmmmm", WidthOf("mmm") + 5), ElementsAre("mmm", "mm"));
    // Three characters fit, but the full stop may not begin a line, so it pulls the character
    // before it down.
    EXPECT_THAT(Wrap("勝った。", WidthOf("勝った")), ElementsAre("勝っ", "た。"));
    EXPECT_THAT(Wrap("キッド・コメット", WidthOf("キッド・コメッ")), ElementsAre("キッド・", "コメット"));
    EXPECT_THAT(Wrap("다음 경기로", WidthOf("다음 경기")), ElementsAre("다음 ", "경기로"));
    EXPECT_THAT(Wrap("ภาษาไทย", WidthOf("ภาษาไท")), ElementsAre("ภาษา", "ไทย"));
    EXPECT_THAT(Wrap("", 10), ElementsAre(""));
}

TEST(TextLayout, JapaneseWordsStayWhole) {
    // The width holds all but the last two characters, as in the cases below. Breaking wherever
    // room ends would split a word, so the line must end earlier, at the start of the last phrase.
    EXPECT_THAT(Wrap("ボスを倒しました。", WidthOf("ボスを倒しまし")), ElementsAre("ボスを", "倒しました。"));
    EXPECT_THAT(Wrap("全部クリアする。", WidthOf("全部クリアす")), ElementsAre("全部", "クリアする。"));
    EXPECT_THAT(Wrap("仲間にしましょう。", WidthOf("仲間にしましょ")), ElementsAre("仲間に", "しましょう。"));
    EXPECT_THAT(Wrap("ぐっすり見張った。", WidthOf("ぐっすり見張っ")), ElementsAre("ぐっすり", "見張った。"));
    EXPECT_THAT(Wrap("では、お大事に。", WidthOf("では、お大事")), ElementsAre("では、", "お大事に。"));
    EXPECT_THAT(Wrap("います。きしみます。", WidthOf("います。きしみま")), ElementsAre("います。", "きしみます。"));
    EXPECT_THAT(Wrap("ベルトを見ている。", WidthOf("ベルトを見てい")), ElementsAre("ベルトを", "見ている。"));
    EXPECT_THAT(Wrap("「星」がたまる。", WidthOf("「星」がたま")), ElementsAre("「星」が", "たまる。"));
}

TEST(TextLayout, NumbersInsideRightToLeftTextKeepTheirOrder) {
    const ShapedText text = Shape("אב 12 ג");
    const TextLayout layout(text, {});
    std::vector<size_t> leftToRight;
    for (const TextLayout::PlacedCluster& cluster : layout.GetClusters()) leftToRight.push_back(cluster.index);
    // Clusters come in the order they are seen. Read from the left, the last letter (6) comes
    // first and the first letter (0) last, while the digits 3 and 4 keep their own order.
    EXPECT_THAT(leftToRight, ElementsAre(6, 5, 3, 4, 2, 1, 0));
}

TEST(TextLayout, FirstShrinksThenTakesTwoLinesAndNeverCuts) {
    struct Case {
        float widthShare;
        float height;
        float scale;
        size_t lines;
        bool overflows;
    };
    // A line is 40 high at full scale, so a height of 32 gives 0.8. At a width of 0.7 one line
    // would need 0.7 while two can stand at 0.75, so two win if the height allows. At 0.1 the
    // scale stops at its lower limit of 0.4 and the text overflows.
    const Case cases[] = {
        {1, 40, 1, 1, false},       {0.8f, 200, 0.8f, 1, false}, {0.7f, 200, 0.75f, 2, false},
        {0.7f, 40, 0.7f, 1, false}, {2, 32, 0.8f, 1, false},     {0.1f, 40, 0.4f, 2, true},
    };
    const ShapedText text = Shape("Next level");
    for (const Case& c : cases) {
        SCOPED_TRACE(fmt::format("{} x {}", c.widthShare, c.height));
        const Rect box{{0, 0}, {WidthOf("Next level") * c.widthShare, c.height}};
        const TextLayout layout(text, {.box = box, .smallestScale = 0.4f});
        EXPECT_NEAR(layout.GetScale(), c.scale, 0.01f);
        EXPECT_EQ(layout.GetLines().size(), c.lines);
        EXPECT_EQ(layout.IsOverflowing(), c.overflows);
        // Even the overflowing case keeps all its clusters.
        EXPECT_EQ(layout.GetClusters().size(), text.clusters.size());
    }
}

TEST(TextLayout, WrappingTextShrinksRatherThanBreakAWord) {
    const ShapedText text = Shape("Weltmeister ist da");
    const Rect box{{0, 0}, {WidthOf("Weltmeister") * 0.9f, 500}};
    // Breaking inside the long word would allow full size; a scale of 0.9 is what makes it fit
    // whole.
    EXPECT_NEAR(TextLayout(text, {.box = box, .wrap = true, .smallestScale = 0.5f}).GetScale(), 0.9f, 0.01f);
}

TEST(TextLayout, AnEllipsisEndsWhatHasNoRoom) {
    const ShapedText text = Shape("one two three four five six seven");
    const ShapedText ellipsis = Shape("…");
    for (bool wrap : {false, true}) {
        const TextLayout layout(text, {.box = {{0, 0}, {150, 100}}, .wrap = wrap, .ellipsis = &ellipsis});
        EXPECT_EQ(layout.GetLines().size(), wrap ? 2u : 1u);
        EXPECT_LE(layout.GetSize().x, 150);
        // A placed cluster points to the ShapedText it came from, so the address tells that the
        // last one belongs to the ellipsis, which has to outlive the layout.
        EXPECT_EQ(layout.GetClusters().back().text, &ellipsis);
    }
}

TEST(TextLayout, AnEllipsisTakesThePlaceOfAFullStop) {
    const ShapedText ellipsis = Shape("…");
    for (const std::string sentence : {"Go.", "行。"}) {
        const ShapedText text = Shape(sentence + " Further");
        const TextLayout layout(text, {.box = {{0, 0}, {WidthOf(sentence + "…"), 100}}, .ellipsis = &ellipsis});
        // The box has room for the sentence, its full stop and the ellipsis together, yet the stop
        // is left out: "Go." has three clusters and the line ends at 2.
        EXPECT_EQ(layout.GetLines()[0].end, Shape(sentence).clusters.size() - 1) << sentence;
    }
}

TEST(TextLayout, AlignsInItsBox) {
    const ShapedText text = Shape("Hi ");
    // Measured without the space, which must not count towards the alignment.
    const float room = 200 - WidthOf("Hi");
    // The y axis points up and a line is 40 high. The box reaches from 20 to 120, so the middle of
    // the caret is at 120 - 20 = 100 at the top, 70 in the centre and 20 + 20 = 40 at the bottom.
    const std::pair<TextAlignment, Vec2> cases[] = {{TextAlignment::TopLeft, {10, 100}},
                                                    {TextAlignment::Center, {10 + room / 2, 70}},
                                                    {TextAlignment::BottomRight, {10 + room, 40}}};
    for (const auto& [alignment, start] : cases) {
        const TextLayout layout(text, {.box = {{10, 20}, {200, 100}}, .alignment = alignment, .lineSpacing = 1});
        EXPECT_LT(glm::distance(layout.GetCaret(0).GetCenter(), start), 0.01f);
    }
}

TEST(TextLayout, EveryCaretIsFoundAgainAtItsPlace) {
    const std::pair<const char*, std::vector<size_t>> cases[] = {
        {"", {0}}, {"aé語 ", {0, 1, 3, 6, 7}}, {"a\nb\n", {0, 1, 2, 3, 4}}, {"אבג", {0, 2, 4, 6}}};
    for (const auto& [source, offsets] : cases) {
        const ShapedText text = Shape(source);
        const TextLayout layout(text, {});
        for (size_t offset : offsets)
            EXPECT_EQ(layout.FindCaret(layout.GetCaret(offset).GetCenter()), offset) << source;
    }
    const ShapedText hebrew = Shape("אבג");
    // Hebrew begins on the right, so the caret before the first letter lies to the right of the
    // one after the last.
    EXPECT_GT(TextLayout(hebrew, {}).GetCaret(0).min.x, TextLayout(hebrew, {}).GetCaret(6).min.x);
}

TEST(TextLayout, TimeGrowsWithTheNumberOfLinesAndNotWithItsSquare) {
    const ShapedText ellipsis = Shape("…");
    const auto measure = [&](size_t lineFeeds) {
        const std::clock_t start = std::clock();
        const ShapedText text = Shape(std::string(lineFeeds, '\n'));
        const TextLayout layout(text, {.box = {{0, 0}, {150, 100}}, .wrap = true, .ellipsis = &ellipsis});
        EXPECT_EQ(layout.GetLines().size(), 2u);
        return std::clock() - start;
    };
    // Twenty times the lines should take about 20 times as long, and would take about 400 times if
    // the cost were quadratic. The limit of 100 lies well between, and std::clock counts processor
    // time, so waiting does not disturb it.
    EXPECT_LT(measure(100'000), 100 * measure(5'000));
}
