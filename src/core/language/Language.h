#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/text/LanguageCode.h"

/// The language that the game speaks. On first use it is the one that the player chose last, else the device's,
/// else the default. After each switch labels follow, and components with the action `ChangedLanguage` are called
/// with the language's code. Texts are looked up through `QelLocalization`.
class Language {
public:
    static LanguageCode CurrentLanguage();
    static const std::vector<LanguageCode>& GetLanguages();
    /// Its name in the current language.
    static std::string GetLanguageName(LanguageCode code);

    /// False, and nothing changes, for a language that is not available.
    static bool SwitchLanguage(LanguageCode code);
    /// Switches, and remembers the language as the player's own choice for later launches.
    static bool ChooseLanguage(LanguageCode code);
    /// Reads the current language's sheets again.
    static void ReloadLanguage();

    static bool Has(std::string_view key) { return Find(key) != nullptr; }
    /// Null for a key without a text. Good until the next switch.
    static const std::string* Find(std::string_view key);

    /// The one in which the next launch would start.
    static LanguageCode FindStartLanguage();
    /// The first of `wishes` that is among `available`, itself or as its usual regional variant; else the first
    /// that is available.
    static LanguageCode FindBestMatch(const std::vector<LanguageCode>& wishes,
                                      const std::vector<LanguageCode>& available);
};
