/*
 * Parses marked-up strings and checks the two results side by side: the characters that remain and
 * the style at each index into them. Sizes are worked out from the base size of 20 passed to the
 * parser. Escape is tested as the way to put a foreign name between tags without its own tags
 * taking effect.
 */
#include "engine/text/RichText.h"

#include "engine/text/ShownKeys.h"

TEST(RichText, TagsVanishAndAnythingElseStays) {
    const std::pair<const char*, std::u16string> cases[] = {
        {"<b>a</b><i>b</i><nobr>c</nobr>", u"abc"},
        {"<color=#f00>a</color></color></size></b>", u"a"},
        {"1 < 2 <b>> 0", u"1 < 2 > 0"},
        {"<u>a<color=nothing><size=nan><size=-99><alpha=#8><b", u"<u>a<color=nothing><size=nan><size=-99><alpha=#8><b"},
        {"a\\nb", u"a\nb"},
        {"<sprite=\"x\" index=0>!", u"\uFFFC!"},
        {"\xF0\x9F\x98\x80\xFF\xE3\x81", u"\U0001F600\uFFFD\uFFFD"},
    };
    // Closing tags without a partner vanish, while tags with unusable values stay as text. The
    // stray byte and the cut-off sequence in the last case give one U+FFFD each.
    for (const auto& [source, shown] : cases) EXPECT_EQ(RichText::Parse(source, 20).characters, shown) << source;
}

TEST(RichText, ClosingTagsGoBackToTheOuterStyle) {
    const RichText text =
        RichText::Parse("<#ff0000><size=50%>a<color=\"#00ff00\"><size=+4>b</size></color>c</color>d", 20);
    EXPECT_EQ(text.GetStyleAt(1).color, (Color{0, 1, 0}));
    // A signed size counts from the base and not from the surrounding style: 20 + 4 = 24, whereas
    // the enclosing 50% gives 10.
    EXPECT_EQ(text.GetStyleAt(1).size, 24);
    EXPECT_EQ(text.GetStyleAt(2).color, (Color{1, 0, 0}));
    EXPECT_EQ(text.GetStyleAt(2).size, 10);
    // The second closing tag leaves the outermost colour too, so d has none of its own.
    EXPECT_FALSE(text.GetStyleAt(3).color);
}

TEST(RichText, APictureIsOneCharacter) {
    for (const char* source : {"<sprite=\"a/b\" index=0>x", "<sprite=a/b>x", "<sprite name=\"a/b\">x"}) {
        const RichText text = RichText::Parse(source, 20);
        EXPECT_EQ(text.GetStyleAt(0).sprite, "a/b") << source;
        EXPECT_EQ(text.GetStyleAt(1).sprite, "") << source;
    }
}

TEST(RichText, PlainTextObeysNothing) {
    EXPECT_EQ(RichText::Plain("<size=999>a\\n", 20).characters, u"<size=999>a\\n");
}

TEST(RichText, AnEscapedNameShowsAsItStandsInsideTags) {
    for (const std::string name :
         {"<size=999>a\\n", "</noparse></b>x", "<</noparse>/noparse><noparse>", "<", "", "!!!OK"}) {
        const RichText text = RichText::Parse("<b>" + RichText::Escape(name) + "!</b>", 20);
        EXPECT_EQ(text.characters, RichText::Plain(name + "!", 20).characters) << name;
        // The names are plain ASCII, so their size in bytes is also the index of the "!" behind
        // them, which must still be bold.
        EXPECT_TRUE(text.GetStyleAt(name.size()).bold) << name;
        // Matters for "!!!OK", which would otherwise begin like a key.
        EXPECT_EQ(ShownKeys::FindKey(RichText::Escape(name)), "") << name;
    }
}
