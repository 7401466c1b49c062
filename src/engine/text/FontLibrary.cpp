/*
 * Picks a face for a character by matching patterns with Fontconfig and opening the files found
 * with FreeType. The constructor reads the font list and starts both libraries; Choose then tries
 * the named font and lets FindFallback look further. Match does the actual search, and three maps
 * remember faces by file, by pattern and by rare character, so a face is opened once and pointers
 * to it stay valid as long as the library lives.
 */
#include "engine/text/FontLibrary.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/base/JsonView.h"
#include "engine/base/Log.h"
#include "engine/files/Assets.h"
#include "engine/text/FontFace.h"

namespace {

using Pattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;

Pattern ParsePattern(const std::string& text) {
    Pattern pattern(FcNameParse(reinterpret_cast<const FcChar8*>(text.c_str())), FcPatternDestroy);
    if (!pattern) Throw("\"{}\" does not describe a font", text);
    return pattern;
}

std::vector<std::string> ReadPatterns(JsonView list) {
    std::vector<std::string> patterns;
    for (JsonView pattern : list.GetElements()) patterns.emplace_back(pattern.AsText());
    return patterns;
}

/// "zh_TW" and "ZH-tw" are "zh-tw".
std::string Normalise(std::string_view language) {
    std::string tag;
    for (unsigned char letter : language) tag += letter == '_' ? '-' : char(std::tolower(letter));
    return tag;
}

}  // namespace

FontLibrary& FontLibrary::Instance() {
    static FontLibrary library;
    return library;
}

FontLibrary::FontLibrary() {
    const JsonDocument document = Assets::ReadJson("text/fonts.json");
    const JsonView list = document.GetRoot();
    for (const auto& [name, font] : list["fonts"].GetMembers()) {
        fonts[std::string(name)] = {std::string(font["regular"].AsText()), std::string(font["bold"].AsText()),
                                    font["fallbackThickening"].AsFloat()};
    }
    commonFallbacks = ReadPatterns(list["fallbacks"]);
    for (const auto& [language, patterns] : list["fallbacksByLanguage"].GetMembers()) {
        fallbacksByLanguage[Normalise(language)] = ReadPatterns(patterns);
    }
    installed = FcInitLoadConfigAndFonts();
    if (!installed || FT_Init_FreeType(&freeType)) Throw("The installed fonts cannot be read");
}

FontLibrary::~FontLibrary() {
    // The faces go first: they belong to the FreeType library that the next line closes.
    facesByFile.clear();
    FT_Done_FreeType(freeType);
    FcConfigDestroy(installed);
}

FontChoice FontLibrary::Choose(const std::string& name, bool bold, std::string_view language, char32_t character) {
    const auto entry = fonts.find(name);
    if (entry == fonts.end()) Throw("There is no font \"{}\"", name);
    const Font& font = entry->second;
    const FontFace& face = GetFace(bold ? font.bold : font.regular);
    // The font's own face is never thickened, even for bold, since `font.bold` names a face for
    // that.
    const FontFace* fallback = face.HasGlyph(character) ? nullptr : FindFallback(language, character);
    if (!fallback) return {&face};
    // Fallbacks have no heavier face. The listed share widens a stroke, so each of its sides gets half.
    constexpr float boldThickening = 0.025f;
    // With a listed share of 0.01, bold gives 0.025 / 2 = 0.0125 for each side, and regular 0.005.
    return {fallback, (bold ? std::max(boldThickening, font.fallbackThickening) : font.fallbackThickening) / 2};
}

const FontFace* FontLibrary::FindFallback(std::string_view language, char32_t character) {
    // Parts are dropped from the end until the tag is listed: "zh-hant-tw", "zh-hant", "zh". A
    // language without any entry goes on to the common fallbacks.
    std::string tag = Normalise(language);
    while (!fallbacksByLanguage.contains(tag) && tag.find('-') != tag.npos) tag.erase(tag.rfind('-'));
    const auto own = fallbacksByLanguage.find(tag);
    const FontFace* face = own == fallbacksByLanguage.end() ? nullptr : FindIn(own->second, character);
    if (!face) face = FindIn(commonFallbacks, character);
    return face ? face : FindAnyWith(character);
}

const FontFace* FontLibrary::FindIn(const Patterns& patterns, char32_t character) {
    for (const std::string& pattern : patterns) {
        const FontFace& face = GetFace(pattern);
        if (face.HasGlyph(character)) return &face;
    }
    return nullptr;
}

const FontFace* FontLibrary::FindAnyWith(char32_t character) {
    // A character that no font has stays in the map as null, so the search is not repeated for it.
    const auto [entry, isNew] = facesByRareCharacter.try_emplace(character);
    if (!isNew) return entry->second;
    const FontFace& face = Match(ParsePattern(fmt::format(":bold:color=false:charset={:x}", int(character))).get());
    // Fontconfig answers with the closest font even if that lacks the character, so the face
    // itself is asked.
    if (face.HasGlyph(character)) entry->second = &face;
    return entry->second;
}

const FontFace& FontLibrary::GetFace(const std::string& pattern) {
    // A new pattern gets a null entry, filled through this reference. Several patterns may share a
    // face, since Match keeps faces by file.
    const FontFace*& face = facesByPattern[pattern];
    if (!face) face = &Match(ParsePattern(pattern).get());
    return *face;
}

const FontFace& FontLibrary::Match(FcPattern* pattern) {
    FcPatternAddBool(pattern, FC_SCALABLE, FcTrue);
    // Fills in properties that the pattern leaves open, such as weight and slant, before they are
    // compared.
    FcDefaultSubstitute(pattern);
    FcResult result = FcResultNoMatch;
    const Pattern match(FcFontMatch(installed, pattern, &result), FcPatternDestroy);
    FcChar8* file = nullptr;
    if (!match || FcPatternGetString(match.get(), FC_FILE, 0, &file) != FcResultMatch) Throw("No font is installed");
    // A font collection holds several faces in one file, so the index is part of the key; 0 stands
    // if the match names none.
    int index = 0;
    FcPatternGetInteger(match.get(), FC_INDEX, 0, &index);

    const std::string path = reinterpret_cast<const char*>(file);
    std::unique_ptr<FontFace>& face = facesByFile[{path, index}];
    if (!face) face = std::make_unique<FontFace>(freeType, path, index);
    return *face;
}
