/*
 * Shapes a parsed text into clusters of glyphs in reading order. Line breaks are found first,
 * because each cluster copies the one at its end. The text is then cut into runs of equal font,
 * script, size and writing direction, paragraph by paragraph. HarfBuzz shapes the drawn runs,
 * while control characters and inline pictures become clusters without glyphs. Indices count
 * UTF-16 units of the whole text throughout, and the origins of the rich text turn them into byte
 * offsets of the source.
 */
#include "engine/text/ShapedText.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include <utility>

#include "engine/base/Log.h"
#include "engine/canvas/Sprite.h"
#include "engine/text/FontFace.h"
#include "engine/text/FontLibrary.h"

namespace {

/// Neighbouring characters that can be shaped in one go.
struct Run {
    int begin = 0;
    int end = 0;
    FontChoice font;
    hb_script_t script = HB_SCRIPT_COMMON;
    uint8_t level = 0;
    bool inRightToLeftParagraph = false;
    float size = 0;
    bool isDrawn = true;  ///< false for control characters and inline pictures

    // Undrawn characters never join, so each has a run of its own. Colour and slant are not
    // compared, so a change of colour inside a word leaves its kerning and ligatures intact. The
    // paragraph's direction needs no comparison, because a paragraph separator is undrawn and
    // keeps the runs on its two sides apart.
    bool Continues(const Run& before) const {
        return isDrawn && before.isDrawn && font == before.font && script == before.script && level == before.level &&
               size == before.size;
    }
};

bool IsLineEnd(char16_t character) {
    return character == u'\n' || character == u'\u2028' || character == u'\u2029';
}

// Not the same as a line end: U+2028 breaks the line but stays within its paragraph, while a
// carriage return ends the paragraph without forcing a break.
bool EndsParagraph(char16_t character) {
    return u_charDirection(character) == U_BLOCK_SEPARATOR;
}

bool IsDigit(char16_t character) {
    return character >= u'0' && character <= u'9';
}

bool IsHangul(char16_t character) {
    return ublock_getCode(character) == UBLOCK_HANGUL_SYLLABLES;
}

bool IsHiragana(char16_t character) {
    return ublock_getCode(character) == UBLOCK_HIRAGANA;
}

// Sees single UTF-16 units, so ideographs stored as surrogate pairs do not count.
bool IsKanjiOrKatakana(char16_t character) {
    return u_hasBinaryProperty(character, UCHAR_IDEOGRAPHIC) || ublock_getCode(character) == UBLOCK_KATAKANA;
}

// Combining marks and format characters, such as the zero-width joiner.
bool ClingsToPrevious(UChar32 character) {
    return (U_GET_GC_MASK(character) & (U_GC_M_MASK | U_GC_CF_MASK)) != 0;
}

class Shaper {
public:
    Shaper(const RichText& text, const ShapingOptions& options, ShapedText& result)
        : text(text), characters(text.characters), length(int(characters.size())), options(options), result(result) {}

    void Shape() {
        FindBreaks();
        for (const Run& run : SplitIntoRuns()) {
            if (run.isDrawn) {
                ShapeRun(run);
            } else {
                AddUndrawn(run);
            }
        }
    }

private:
    void FindBreaks() {
        // The finders are opened once and given a new text for each use. The same Japanese rules
        // serve all languages.
        static const icu::LocalUBreakIteratorPointer anywhere = OpenBreakFinder("ja@lb=strict");
        static const icu::LocalUBreakIteratorPointer betweenPhrases = OpenBreakFinder("ja@lb=strict;lw=phrase");
        breaks.assign(length + 1, ShapedText::Break::Never);
        // The first pass marks each possible break as the weaker kind. The second raises those
        // between phrases to their real kind, so whatever it passes over can still break when a
        // phrase has no room.
        ForEachBreak(*anywhere, [&](int at) {
            if (JudgeBreak(at) != ShapedText::Break::Never) breaks[at] = ShapedText::Break::InPhrase;
        });
        int phrase = 0;
        ForEachBreak(*betweenPhrases, [&](int at) {
            // The phrase start moves on even when a break is turned down, so the next phrase is
            // measured from the turned-down place.
            if (!IsInJapaneseWord(std::exchange(phrase, at), at)) breaks[at] = JudgeBreak(at);
        });
    }

    /// ICU takes some words apart: 倒|しました, クリア|する, しま|しょう, 見|張った, お|大事に, き|しみます, 見て|いる.
    /// Its phrase before `at` begins at `phrase`.
    bool IsInJapaneseWord(int phrase, int at) const {
        constexpr std::u16string_view prefixes = u"おご", particles = u"がでとにのはへを",
                                      neverLast = u"かけげせだっどねべまめ";
        if (at == length) return false;
        const char16_t before = characters[at - 1], after = characters[at];
        // Endings stay with their stem, as in 倒|しました and クリア|する, and a single leading character
        // stays with what follows, as in 見|張った.
        if (IsKanjiOrKatakana(before)) return IsHiragana(after) || at - phrase == 1;
        if (prefixes.find(before) != prefixes.npos) return true;
        if (!IsHiragana(before) || !IsHiragana(after)) return false;
        if (before == u'て' && after == u'い') return true;
        // A lone hiragana is taken for the start of a word, as in き|しみます, unless it is a particle,
        // after which a line may end.
        if (at - phrase == 1 && particles.find(before) == particles.npos) return true;
        // The last rule catches phrases cut before て or after a character that seldom ends one, as
        // in しま|しょう.
        return after == u'て' || neverLast.find(before) != neverLast.npos;
    }

    static icu::LocalUBreakIteratorPointer OpenBreakFinder(const char* locale) {
        UErrorCode status = U_ZERO_ERROR;
        icu::LocalUBreakIteratorPointer finder(ubrk_open(UBRK_LINE, locale, nullptr, 0, &status));
        CheckBreakFinder(status);
        return finder;
    }

    static void CheckBreakFinder(UErrorCode status) {
        if (U_FAILURE(status)) Throw("Line breaks cannot be found: {}", u_errorName(status));
    }

    void ForEachBreak(UBreakIterator& finder, const auto& visit) const {
        UErrorCode status = U_ZERO_ERROR;
        ubrk_setText(&finder, characters.data(), length, &status);
        CheckBreakFinder(status);
        // The first boundary visited lies after the first character, so visitors can look at the
        // character before it. The last one is the end of the text.
        for (int at = ubrk_next(&finder); at != UBRK_DONE; at = ubrk_next(&finder)) visit(at);
    }

    ShapedText::Break JudgeBreak(int at) const {
        // A line end comes first, so it breaks even inside a stretch without breaks. The end of
        // the text comes next, because there is no character after it to compare.
        if (IsLineEnd(characters[at - 1])) return ShapedText::Break::Forced;
        if (at == length) return ShapedText::Break::Allowed;
        // Both sides must forbid the break, so a line can still break at the edge of such a
        // stretch. Korean breaks at its spaces, not between syllables.
        const bool isGlued = text.GetStyleAt(at - 1).noBreak && text.GetStyleAt(at).noBreak;
        const bool isInKoreanWord = IsHangul(characters[at - 1]) && IsHangul(characters[at]);
        return isGlued || isInKoreanWord ? ShapedText::Break::Never : ShapedText::Break::Allowed;
    }

    // ICU is given one paragraph at a time, because it searches its list of paragraphs anew for each character.
    std::vector<Run> SplitIntoRuns() const {
        const icu::LocalUBiDiPointer directions(ubidi_open());
        std::vector<Run> runs;
        for (int begin = 0; begin < length; begin = runs.back().end) {
            // The search stops short of the last character, so a text without a final separator
            // still yields its last paragraph.
            const auto last = std::find_if(characters.begin() + begin, characters.end() - 1, EndsParagraph);
            AddRunsOfParagraph(begin, int(last - characters.begin()) + 1, directions.getAlias(), runs);
        }
        return runs;
    }

    void AddRunsOfParagraph(int begin, int end, UBiDi* directions, std::vector<Run>& runs) const {
        UErrorCode status = U_ZERO_ERROR;
        // The first character with a strong direction decides the paragraph's direction; without
        // one it is left to right.
        ubidi_setPara(directions, characters.data() + begin, end - begin, UBIDI_DEFAULT_LTR, nullptr, &status);
        for (int at = begin; at < end; at = runs.back().end) {
            // The character is described with the run before it in view, from which it may take
            // its font and script.
            Run run = DescribeCharacter(at, runs.empty() ? Run() : runs.back());
            run.level = ubidi_getLevelAt(directions, at - begin);
            run.inRightToLeftParagraph = ubidi_getParaLevel(directions) % 2 == 1;
            if (!runs.empty() && run.Continues(runs.back())) {
                runs.back().end = run.end;
            } else {
                runs.push_back(run);
            }
        }
    }

    Run DescribeCharacter(int at, const Run& before) const {
        const CharacterStyle& style = text.GetStyleAt(at);
        Run run{.begin = at, .end = at, .size = style.size};
        UChar32 character = 0;
        // Moves the end by one unit, or by two for a surrogate pair.
        U16_NEXT(characters.data(), run.end, length, character);
        run.isDrawn = style.sprite.empty() && u_charType(character) != U_CONTROL_CHAR && !IsLineEnd(characters[at]);
        if (!run.isDrawn) return run;

        // A mark in another font would land in another run and lose its place on its letter.
        // Default-ignorable characters, such as joiners, stay even if the face has no glyph for
        // them, as they need none.
        const bool staysInFace = ClingsToPrevious(character) && before.font.face &&
                                 (before.font.face->HasGlyph(character) ||
                                  u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT));
        run.font = staysInFace ? before.font
                               : FontLibrary::Instance().Choose(options.font, style.bold, options.language, character);
        run.script = hb_unicode_script(hb_unicode_funcs_get_default(), character);
        // Spaces, punctuation and digits take the script before them, so "ab, cd" remains one
        // Latin run.
        if (run.script == HB_SCRIPT_COMMON || run.script == HB_SCRIPT_INHERITED) run.script = before.script;
        return run;
    }

    void ShapeRun(const Run& run) {
        static const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> shared(hb_buffer_create(),
                                                                                       hb_buffer_destroy);
        hb_buffer_t* buffer = shared.get();
        const bool isRightToLeft = run.level % 2 == 1;
        hb_buffer_clear_contents(buffer);
        // HarfBuzz gets the whole text and the run's place in it. It can then join Arabic letters
        // across the edges of runs, and its cluster values are indices into the whole text.
        hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(characters.data()), length, run.begin,
                            run.end - run.begin);
        hb_buffer_set_direction(buffer, isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_set_script(buffer, run.script);
        hb_buffer_set_language(buffer, hb_language_from_string(options.language.c_str(), -1));
        const hb_feature_t digits{HB_TAG('t', 'n', 'u', 'm'), options.fixedDigits, 0, HB_FEATURE_GLOBAL_END};
        hb_shape(run.font.face->GetShaper(), buffer, &digits, 1);
        // Right-to-left glyphs come out in visual order. Reversing whole clusters restores reading
        // order, which the next step needs to find where a cluster ends, and keeps the order of
        // glyphs inside each one.
        if (isRightToLeft) hb_buffer_reverse_clusters(buffer);
        AddClusters(run, buffer);
    }

    void AddClusters(const Run& run, hb_buffer_t* buffer) {
        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
        // From font units to canvas units: at size 20 with 1000 units per em, an advance of 600
        // becomes 12.
        const float scale = run.size / run.font.face->GetUnitsPerEm();
        for (unsigned first = 0, next = 0; first < count; first = next) {
            while (next < count && glyphs[next].cluster == glyphs[first].cluster) ++next;
            // A cluster reaches to the start of the next one or to the end of its run. A ligature
            // of two letters is thus one cluster, and a break between its letters is lost.
            ShapedText::Cluster& cluster =
                AddCluster(run, glyphs[first].cluster, next < count ? int(glyphs[next].cluster) : run.end);
            cluster.glyphCount = next - first;
            for (unsigned i = first; i < next; ++i) {
                const Vec2 offset = Vec2(places[i].x_offset, places[i].y_offset) * scale;
                result.glyphs.push_back({glyphs[i].codepoint, Vec2(cluster.advance, 0) + offset});
                cluster.advance += places[i].x_advance * scale;
            }
            // Must follow the loop, since it replaces the summed advance and moves a glyph that
            // has to be in the list already.
            if (options.fixedDigits && IsDigit(characters[glyphs[first].cluster])) CentreInDigitCell(cluster, scale);
        }
    }

    /// Even the tabular digits of some faces differ in width or are kerned.
    void CentreInDigitCell(ShapedText::Cluster& cluster, float scale) {
        hb_font_t* font = cluster.face->GetShaper();
        hb_codepoint_t zero = 0;
        hb_font_get_nominal_glyph(font, '0', &zero);
        // The cell is as wide as the face's zero. With a zero of 12 and a digit of 10 units, the
        // digit moves right by 1.
        cluster.advance = hb_font_get_glyph_h_advance(font, zero) * scale;
        ShapedText::Glyph& digit = result.glyphs[cluster.firstGlyph];
        digit.offset.x = (cluster.advance - hb_font_get_glyph_h_advance(font, digit.id) * scale) / 2;
    }

    // Line ends and most other control characters get no width, but their clusters still carry
    // their source range and break. A tab is as wide as the size, and a picture at size 20 is 25
    // wide.
    void AddUndrawn(const Run& run) {
        ShapedText::Cluster& cluster = AddCluster(run, run.begin, run.end);
        if (const std::string& picture = text.GetStyleAt(run.begin).sprite; !picture.empty()) {
            cluster.picture = Sprite::Load(picture);
            cluster.advance = run.size * ShapedText::pictureSize;
        }
        if (characters[run.begin] == u'\t') cluster.advance = run.size;
    }

    // Call it before adding the cluster's glyphs, because it takes their first index from the
    // present length of the list. The returned reference holds only until the next cluster is
    // added. Tags between two characters fall into the source range of the earlier one.
    ShapedText::Cluster& AddCluster(const Run& run, int begin, int end) {
        return result.clusters.emplace_back(ShapedText::Cluster{
            .sourceBegin = text.origins[begin].offset,
            .sourceEnd = text.origins[end].offset,
            .firstGlyph = result.glyphs.size(),
            .style = text.origins[begin].style,
            .face = run.font.face,
            .thickening = run.font.thickening,
            .level = run.level,
            .inRightToLeftParagraph = run.inRightToLeftParagraph,
            .isSpace = u_isWhitespace(characters[begin]) != 0,
            .isFullStop = characters[begin] == u'.' || characters[begin] == u'。',
            .breakAfter = breaks[end],
        });
    }

    const RichText& text;
    const std::u16string& characters;
    const int length;
    const ShapingOptions& options;
    ShapedText& result;
    std::vector<ShapedText::Break> breaks;  ///< before each character
};

}  // namespace

ShapedText::ShapedText(RichText text, const ShapingOptions& options) {
    Shaper(text, options, *this).Shape();
    // Only now may the styles be moved out, because the shaper reads them through the text.
    // Clusters refer to them by index.
    styles = std::move(text.styles);
}
