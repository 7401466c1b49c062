#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class FontFace;
struct FT_LibraryRec_;
struct _FcConfig;
struct _FcPattern;

struct FontChoice {
    const FontFace* face = nullptr;
    float thickening = 0;  ///< outward, as a share of the size

    bool operator==(const FontChoice&) const = default;
};

/// Knows the fonts that assets/text/fonts.json names and finds them among those installed. A character that a font
/// lacks comes from the language's fallbacks, then from the common ones, then from any installed font that has it.
class FontLibrary {
public:
    static FontLibrary& Instance();
    ~FontLibrary();

    FontChoice Choose(const std::string& font, bool bold, std::string_view language, char32_t character);

private:
    using Patterns = std::vector<std::string>;

    struct Font {
        std::string regular;
        std::string bold;
        float fallbackThickening = 0;
    };

    FontLibrary();
    const FontFace* FindFallback(std::string_view language, char32_t character);
    const FontFace* FindIn(const Patterns& patterns, char32_t character);
    const FontFace* FindAnyWith(char32_t character);
    const FontFace& GetFace(const std::string& pattern);
    const FontFace& Match(_FcPattern* pattern);

    _FcConfig* installed = nullptr;
    FT_LibraryRec_* freeType = nullptr;
    std::map<std::string, Font> fonts;
    Patterns commonFallbacks;
    std::map<std::string, Patterns> fallbacksByLanguage;
    std::map<std::pair<std::string, int>, std::unique_ptr<FontFace>> facesByFile;
    std::map<std::string, const FontFace*> facesByPattern;
    std::map<char32_t, const FontFace*> facesByRareCharacter;
};
