#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"

/// What the tags around a character say about it.
struct CharacterStyle {
    float size = 0;
    std::optional<Color> color;  ///< none: the label's own
    float alpha = 1;
    bool bold = false;
    bool italic = false;
    bool noBreak = false;
    std::string sprite;  ///< the picture that stands in place of the character
};

/// A text with its tags taken out and turned into styles: `<color=#rrggbb>`, `<color=gold>`, `<#rrggbb>`,
/// `<alpha=#80>`, `<size=24>`, `<size=80%>`, `<size=+4>`, `<b>`, `<i>`, `<nobr>`, `<noparse>` and `<sprite="name">`.
/// A backslash before an "n" breaks the line. Whatever is not a well-formed tag stays visible.
struct RichText {
    /// Where a UTF-16 unit of `characters` came from.
    struct Origin {
        size_t offset;  ///< in bytes of the source
        size_t style;
    };

    static RichText Parse(std::string_view source, float size);
    /// Takes every character as it stands.
    static RichText Plain(std::string_view source, float size);
    /// Wraps what a player has written, so that it shows as it stands inside a text with tags and keys.
    static std::string Escape(std::string_view plain);

    const CharacterStyle& GetStyleAt(size_t index) const { return styles[origins[index].style]; }

    std::u16string characters;
    std::vector<Origin> origins;  ///< one for each unit, and one for the end
    std::vector<CharacterStyle> styles;
};
