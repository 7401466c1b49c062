/*
 * Holds one language's texts in a single state that is made, with the default language, when first
 * asked for. `Load` then replaces the whole map.
 */
#include "core/text/CurrentTexts.h"

#include "core/text/LanguageSheets.h"

namespace {

// Members are initialised in the order of declaration: the language needs the settings, and the
// texts need both, so the order must stay.
struct State {
    LocalizationSettings settings = LocalizationSettings::Load();
    LanguageCode language = settings.defaultLangCode;
    StringMap<std::string> texts = LanguageSheets::ReadTexts(language, settings.sheetTitles);
    void (*listener)() = nullptr;
};

State& GetState() {
    static State state;
    return state;
}

}  // namespace

void CurrentTexts::SetListener(void (*listener)()) {
    GetState().listener = listener;
}

LanguageCode CurrentTexts::GetLanguage() {
    return GetState().language;
}

void CurrentTexts::Load(LanguageCode language) {
    State& state = GetState();
    state.language = language;
    state.texts = LanguageSheets::ReadTexts(language, state.settings.sheetTitles);
    // Called last, so the listener already finds the new language and its texts.
    if (state.listener) state.listener();
}

const std::string* CurrentTexts::Find(std::string_view key) {
    const StringMap<std::string>& texts = GetState().texts;
    const auto found = texts.find(key);
    return found == texts.end() ? nullptr : &found->second;
}
