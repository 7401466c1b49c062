#pragma once

#include <string>
#include <vector>

#include "core/text/LanguageCode.h"
#include "core/util/Strings.h"

/// What assets/languages/LocalizationSettings.json says.
struct LocalizationSettings {
    /// The sheets that every language begins with, in this order.
    std::vector<std::string> sheetTitles;
    bool useSystemLanguagePerDefault = true;
    LanguageCode defaultLangCode = LanguageCode::EN;

    static LocalizationSettings Load();
    /// Takes a code in any letter case, and gives `EN` for a text that is none.
    static LanguageCode GetLanguageEnum(std::string_view code);
};

/// Finds and reads the sheets of a language. A sheet is XML with one `<entry name="!!KEY">text</entry>` for each
/// text. It comes from the table of texts, or else from the program's own assets/languages/<code>_<title>.xml.
class LanguageSheets {
public:
    /// The languages whose sheet "Startup" is built into the program.
    static std::vector<LanguageCode> FindAvailableLanguages();

    /// Reads the sheets that are named, then the language's other sheets in the table. A key that comes again takes
    /// the later text. A malformed sheet is reported and passed over.
    static StringMap<std::string> ReadTexts(LanguageCode language, std::vector<std::string> sheetTitles);
};
