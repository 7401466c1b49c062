#pragma once

#include <functional>
#include <string>

/// The language that labels speak, set by the game: `WorldService<TextLanguage>().Set("ja", LookUp)`.
/// It chooses their fallback fonts and translates the keys that templates give them.
class TextLanguage {
public:
    using Translator = std::function<std::string(const std::string& key)>;

    /// `code` is a language tag such as "ko" or "zh-TW". Call it again whenever the translator's answers change.
    void Set(std::string code, Translator translator);
    const std::string& GetCode() const { return code; }
    bool HasTranslator() const { return translator != nullptr; }
    /// A key begins with "!!", blanks aside. Any other text comes back as it is.
    std::string Translate(const std::string& text) const;

private:
    std::string code = "en";
    Translator translator;
};
