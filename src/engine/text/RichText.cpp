/*
 * Turns UTF-8 source into UTF-16 characters, each with its source offset and an index into a list
 * of styles. One parser walks the source once: at each position it tries a noparse stretch, a tag
 * and a written line break, and takes a single character if none of them matches. A tag changes
 * the current style and appends a copy of it to the list, and characters refer to the newest
 * entry. Reading plainly takes the same path without the three attempts.
 */
#include "engine/text/RichText.h"

#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <charconv>
#include <utility>

#include "engine/templates/Theme.h"

namespace {

constexpr char32_t pictureCharacter = 0xFFFC;
constexpr float largestSize = 1000;
constexpr std::string_view plainStart = "<noparse>";
constexpr std::string_view plainEnd = "</noparse>";

// A quoted value ends at its closing quote, or with the tag if there is none. An unquoted one ends
// at the first space.
std::string_view Unquote(std::string_view value) {
    if (!value.starts_with('"')) return value.substr(0, value.find(' '));
    return value.substr(1, value.find('"', 1) - 1);
}

std::optional<Color> ReadColor(std::string_view value) {
    return value.starts_with('#') ? Color::FromHex(value) : Theme::FindColor(value);
}

// Steps and percentages refer to the label's size, not to an enclosing size tag. With a base of
// 20, "80%" gives 16, "+4" gives 24 and "-50%" gives -10 + 20 = 10. The plus sign is removed
// because from_chars does not accept one. Results of zero or less, or above the largest size, make
// the tag invalid, so it stays visible.
std::optional<float> ReadSize(std::string_view value, float baseSize) {
    const bool isStep = value.starts_with('+') || value.starts_with('-');
    if (value.starts_with('+')) value.remove_prefix(1);
    float size = 0;
    if (std::from_chars(value.data(), value.data() + value.size(), size).ec != std::errc()) return std::nullopt;
    if (value.ends_with('%')) size *= baseSize / 100;
    if (isStep) size += baseSize;
    return size > 0 && size <= largestSize ? std::optional(size) : std::nullopt;
}

class Parser {
public:
    Parser(std::string_view source, float size) : source(source), baseSize(size), style{.size = size} {
        // Entry 0 is the style without tags, so there is a style to refer to before the first tag.
        text.styles.push_back(style);
    }

    RichText Read(bool withTags) {
        while (position < source.size()) {
            if (withTags && (ReadPlainStretch() || ReadTag() || ReadLineBreak())) continue;
            ReadCharacter();
        }
        // The end has an origin too, so that a range reaching to the end of the text can look up
        // its source offset.
        text.origins.push_back({source.size(), text.styles.size() - 1});
        return std::move(text);
    }

private:
    void ReadCharacter() {
        size_t next = position;
        UChar32 character = 0;
        U8_NEXT_OR_FFFD(source.data(), next, source.size(), character);
        // Append records the present position as the character's origin, so the position may move
        // on only afterwards.
        Append(character);
        position = next;
    }

    bool ReadPlainStretch() {
        if (!source.substr(position).starts_with(plainStart)) return false;
        position += plainStart.size();
        // Without an end tag the stretch runs to the end of the source.
        const size_t end = std::min(source.find(plainEnd, position), source.size());
        while (position < end) ReadCharacter();
        position = std::min(end + plainEnd.size(), source.size());
        return true;
    }

    bool ReadLineBreak() {
        if (!source.substr(position).starts_with("\\n")) return false;
        Append('\n');
        position += 2;
        return true;
    }

    bool ReadTag() {
        if (source[position] != '<') return false;
        // A second "<" before any ">" means that the first one opens no tag. It is shown, and
        // reading resumes right after it, so a real tag that follows is still found.
        const size_t end = source.find_first_of("<>", position + 1);
        if (end == source.npos || source[end] != '>') return false;
        if (!Apply(source.substr(position + 1, end - position - 1))) return false;
        // After a sprite tag this entry also takes the picture away again, because the current
        // style never holds one.
        text.styles.push_back(style);
        position = end + 1;
        return true;
    }

    bool Apply(std::string_view tag) {
        if (tag.starts_with('#')) return PushColor(tag);
        const size_t equals = tag.find('=');
        if (equals == tag.npos) return ApplySwitch(tag);
        const std::string_view name = tag.substr(0, equals);
        const std::string_view value = Unquote(tag.substr(equals + 1));
        if (name == "color") return PushColor(value);
        if (name == "size") return PushSize(value);
        if (name == "alpha") return SetAlpha(value);
        if (name == "sprite" || name == "sprite name") return AppendSprite(value);
        return false;
    }

    bool ApplySwitch(std::string_view tag) {
        if (tag == "/color") return Pop(outerColors, style.color);
        if (tag == "/size") return Pop(outerSizes, style.size);
        if (tag == "/alpha") return SetAlpha("#ff");
        const bool opens = !tag.starts_with('/');
        if (!opens) tag.remove_prefix(1);
        if (tag == "b") return Nest(boldDepth, opens, style.bold);
        if (tag == "i") return Nest(italicDepth, opens, style.italic);
        if (tag == "nobr") return Nest(noBreakDepth, opens, style.noBreak);
        return false;
    }

    bool PushColor(std::string_view value) {
        const std::optional<Color> color = ReadColor(value);
        // The outer colour may be none, which brings back the label's own colour when the tag is
        // closed.
        if (color) outerColors.push_back(std::exchange(style.color, color));
        return color.has_value();
    }

    bool PushSize(std::string_view value) {
        const std::optional<float> size = ReadSize(value, baseSize);
        if (size) outerSizes.push_back(std::exchange(style.size, *size));
        return size.has_value();
    }

    // Takes exactly "#" and two hex digits: "#80" is read as the colour "#00000080", whose alpha
    // is 128/255. Alpha has no stack, so its end tag goes back to opaque.
    bool SetAlpha(std::string_view value) {
        if (value.size() != 3 || !value.starts_with('#')) return false;
        const std::optional<Color> color = Color::FromHex(fmt::format("#000000{}", value.substr(1)));
        if (color) style.alpha = color->a;
        return color.has_value();
    }

    bool AppendSprite(std::string_view name) {
        if (name.empty()) return false;
        // The picture gets a style entry of its own, and its origin is the "<" of the tag, since
        // the position has not moved yet.
        text.styles.push_back(style);
        text.styles.back().sprite = name;
        Append(pictureCharacter);
        return true;
    }

    template <class T>
    static bool Pop(std::vector<T>& outer, T& current) {
        // A surplus end tag changes nothing but still counts as a tag, so it is not shown.
        if (outer.empty()) return true;
        current = outer.back();
        outer.pop_back();
        return true;
    }

    static bool Nest(int& depth, bool opens, bool& isOn) {
        // Two opening tags need two end tags. Stopping at zero keeps a surplus end tag from
        // cancelling a later opening one.
        depth = std::max(0, depth + (opens ? 1 : -1));
        isOn = depth > 0;
        return true;
    }

    void Append(char32_t character) {
        if (U_IS_BMP(character)) {
            text.characters += char16_t(character);
        } else {
            text.characters += {U16_LEAD(character), U16_TRAIL(character)};
        }
        // Both halves of a surrogate pair get the same origin, which keeps one origin per UTF-16
        // unit.
        text.origins.resize(text.characters.size(), {position, text.styles.size() - 1});
    }

    std::string_view source;
    float baseSize;
    size_t position = 0;
    RichText text;
    CharacterStyle style;
    std::vector<std::optional<Color>> outerColors;
    std::vector<float> outerSizes;
    int boldDepth = 0;
    int italicDepth = 0;
    int noBreakDepth = 0;
};

}  // namespace

RichText RichText::Parse(std::string_view source, float size) {
    return Parser(source, size).Read(true);
}

RichText RichText::Plain(std::string_view source, float size) {
    return Parser(source, size).Read(false);
}

std::string RichText::Escape(std::string_view plain) {
    if (plain.empty()) return {};
    std::string escaped(plainStart);
    for (size_t i = 0; i < plain.size(); ++i) {
        escaped += plain[i];
        // An end tag and the mark of a text key are torn apart after their first character.
        const std::string_view rest = plain.substr(i);
        // "!!A" becomes one stretch with "!" and another with "!A": it looks the same once parsed,
        // but the raw text no longer contains the mark.
        if (rest.starts_with(plainEnd) || rest.starts_with("!!")) escaped.append(plainEnd).append(plainStart);
    }
    return escaped.append(plainEnd);
}
