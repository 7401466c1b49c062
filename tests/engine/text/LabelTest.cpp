/*
 * Builds labels from JSON templates and checks what comes out at the far end: text, font size,
 * line count and the quads of the mesh. Language enters through a handler set in the world, and
 * labels that already exist must follow when it is replaced. The last test feeds random mixtures
 * of awkward text through the whole path and asks only for finite geometry and caret offsets
 * within the text.
 */
#include "engine/text/Label.h"

#include <random>

#include "engine/scene/RectTransform.h"
#include "engine/templates/Templates.h"
#include "engine/text/TextLanguage.h"
#include "support/SceneTest.h"

namespace {

class LabelTest : public SceneTest {
protected:
    static Ref<Label> BuildLabel(std::string_view node) { return Build(node)->GetComponent<Label>(); }

    static void Speak(const std::string& code) {
        // The handler puts the code before the key, so "!!WIN" under "de" reads "de!!WIN" and a
        // test can see which language answered. The code is captured by value because the handler
        // outlives this call.
        WorldService<TextLanguage>().Set(code, [code](const std::string& key) { return code + key; });
    }
};

}  // namespace

TEST_F(LabelTest, OnlyTheKeysOfTemplatesFollowTheLanguage) {
    Speak("de");
    // The spaces around the key must be gone before the lookup, and the label must follow the
    // language though it is inactive.
    const Ref<Label> key = BuildLabel(R"({"label": " !!WIN ", "active": false})");
    const Ref<Label> word = BuildLabel(R"({"label": "Win"})");
    const Ref<Label> exempt = BuildLabel(R"({"label": "!!WIN", "localize": false})");
    const Ref<Label> fromCode = BuildLabel(R"({"label": "!!WIN"})");
    // The same characters as in the template, but set from code they are plain text and stay
    // untranslated.
    fromCode->SetText("!!WIN");
    EXPECT_EQ(key->GetText(), "de!!WIN");
    const float widthBefore = key->GetPreferredWidth();
    // Copied while the text reads "de!!WIN": the later change to zh-TW shows that the copy took
    // over the key and not just the translated text.
    const Ref<Label> copy = Instantiate(*key);

    Speak("zh-TW");
    EXPECT_EQ(key->GetText(), "zh-TW!!WIN");
    EXPECT_GT(key->GetPreferredWidth(), widthBefore);
    EXPECT_EQ(copy->GetText(), "zh-TW!!WIN");
    EXPECT_EQ(word->GetText(), "Win");
    EXPECT_EQ(exempt->GetText(), "!!WIN");
    EXPECT_EQ(fromCode->GetText(), "!!WIN");
}

TEST_F(LabelTest, AChangeOfLanguageChangesTheFontOfWhatIsShown) {
    const Ref<Label> label = BuildLabel(R"({"label": "直", "box": [100, 100]})");
    const auto getGlyphIn = [&](const std::string& code) {
        Speak(code);
        // The text is no key, so only the font can change. The texture coordinates tell which
        // glyph is drawn, and going back to "ja" must find the first one again.
        return label->GetMesh().GetQuads().back().corners[0].uv;
    };
    const Vec2 japanese = getGlyphIn("ja");
    EXPECT_NE(getGlyphIn("zh-CN"), japanese);
    EXPECT_EQ(getGlyphIn("ja"), japanese);
}

TEST_F(LabelTest, TheSameTextLeavesTheScreenStill) {
    const Ref<Label> label = BuildLabel(R"({"label": ""})");
    label->SetText("12");
    // Builds the mesh before the revision is read, so that work left over from the first SetText
    // cannot pass for a change made by the second.
    label->GetMesh();
    const auto revision = label->GetObject().GetRevision();
    label->SetText("12");
    EXPECT_EQ(label->GetObject().GetRevision(), revision);
    label->SetText("123");
    EXPECT_NE(label->GetObject().GetRevision(), revision);
    EXPECT_EQ(label->GetMesh().GetQuads().size(), 3u);
}

TEST_F(LabelTest, AllInkLiesUnderAllFacesAndPicturesKeepTheirColours) {
    const Ref<Label> label =
        BuildLabel(R"({"label": "a <#00ff00>b<sprite=currency/coin><alpha=#00>c", "style": "show", "box": [600, 90]})");
    const std::span<const CanvasQuad> quads = label->GetMesh().GetQuads();
    // Four quads of ink, two for each of a and b, then three faces: a, b and the picture. The
    // space and the c with alpha 0 add none.
    ASSERT_EQ(quads.size(), 7u);
    for (const CanvasQuad& ink : quads.first(4)) {
        EXPECT_EQ(ink.corners[0].color, quads[0].corners[0].color);
        EXPECT_LT(ink.threshold, quads[4].threshold);
    }
    // Ink goes layer by layer, not letter by letter: quads 0 and 2 belong to different layers, and
    // the lower one is drawn first.
    EXPECT_LT(quads[0].corners[0].position.y, quads[2].corners[0].position.y);
    EXPECT_EQ(quads[4].corners[0].color, label->GetColor());
    EXPECT_EQ(quads[5].corners[0].color, (Color{0, 1, 0}));
    EXPECT_EQ(quads[6].corners[0].color, Color::White());
    EXPECT_EQ(quads[6].threshold, 0);
}

TEST_F(LabelTest, AllCapsSparesTheTags) {
    // Equal widths need both halves: ö has to become Ö, and the tag has to be recognised still and
    // take no room.
    EXPECT_EQ(BuildLabel(R"({"label": "<color=gold>kö</color>", "allCaps": true})")->GetPreferredWidth(),
              BuildLabel(R"({"label": "KÖ"})")->GetPreferredWidth());
}

TEST_F(LabelTest, ArabicStaysUpright) {
    for (const auto& [text, leans] : {std::pair{"W", true}, {"م", false}}) {
        const Ref<Label> label = BuildLabel(fmt::format(R"({{"label": "{}", "style": "title"}})", text));
        // Faces come after ink, so the last quad is the letter itself. Corner 1 lying to the right
        // of corner 0 means that it leans.
        const CanvasQuad& quad = label->GetMesh().GetQuads().back();
        EXPECT_EQ(quad.corners[1].position.x > quad.corners[0].position.x, leans) << text;
    }
}

TEST_F(LabelTest, FitsItsOwnPreferredSizeAndShrinksInLess) {
    const Ref<Label> label = BuildLabel(R"({"label": "Next level", "style": "title"})");
    RectTransform& rect = label->GetObject().GetRect();
    rect.SetSize({label->GetPreferredWidth(), 200});
    EXPECT_EQ(label->GetShownFontSize(), 32);
    rect.SetSize({label->GetPreferredWidth() * 0.6f, 200});
    // One line would need 32 * 0.6 = 19.2. Two lines allow 24, so the larger size wins.
    EXPECT_NEAR(label->GetShownFontSize(), 24, 0.2f);
    EXPECT_EQ(label->GetLineCount(), 2);
}

TEST_F(LabelTest, AColumnMakesRoomForNewLines) {
    const Ref<SceneObject> column = Build(R"({"box": [200, 400], "col": [{"label": "Short", "style": "sentence"}]})");
    const Ref<Label> label = column->GetComponentInChildren<Label>();
    // Lets the column settle around the short text first, so that the label has to grow afterwards
    // and not merely start out tall.
    RunFrames();
    label->SetText("A sentence that is much too long for one line of this column");
    RunFrames();
    EXPECT_GE(label->GetLineCount(), 3);
    EXPECT_EQ(label->GetShownFontSize(), 18);
    EXPECT_FALSE(label->IsOverflowing());
}

TEST_F(LabelTest, AnyJumbleIsDrawnAndHasCaretsInsideTheText) {
    const std::string_view pieces[] = {"a",        " ",       "\n",
                                       "\r",       "\t",      "م",
                                       "א",        "1",       "語",
                                       "ก",        "\u0301",  "\u200D",
                                       "\u2028",   "😀",       "\xE2\x80\xAE",
                                       "\xFF",     {"\0", 1}, "<b>",
                                       "<size=9>", "<",       "<sprite=gems/red>"};
    const Ref<Label> label = BuildLabel(R"({"label": "", "style": "title", "fixedDigits": true, "box": [50, 40]})");
    // The fixed seed gives the same 400 texts on each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 400; ++round) {
        std::string text;
        for (int i = random() % 12; i > 0; --i) text += pieces[random() % std::size(pieces)];
        label->SetText(text);
        label->SetWrap(random() % 2);
        label->SetOverflow(random() % 2 ? TextOverflow::Spill : TextOverflow::Ellipsis);
        EXPECT_TRUE(std::isfinite(label->GetMesh().GetBounds().size.x)) << text;
        // The added 1 admits the place behind the last byte and keeps the divisor above zero for
        // an empty text. Offsets may also fall inside a character of several bytes.
        const Vec2 caret = label->GetCaret(random() % (text.size() + 1)).GetCenter();
        EXPECT_TRUE(std::isfinite(caret.x)) << text;
        EXPECT_LE(label->FindCaret(caret), text.size()) << text;
    }
}
