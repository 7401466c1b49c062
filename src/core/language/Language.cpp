#include "core/language/Language.h"

#include <unicode/locid.h>

#include "core/text/CurrentTexts.h"
#include "core/text/LanguageSheets.h"
#include "core/text/QelLocalization.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Calls.h"
#include "engine/text/TextLanguage.h"

namespace {

constexpr const char* chosenLanguageKey = "chosenLanguage";

struct State {
    LocalizationSettings settings = LocalizationSettings::Load();
    std::vector<LanguageCode> available = LanguageSheets::FindAvailableLanguages();
    bool hasBegun = false;
};

bool Holds(const std::vector<LanguageCode>& languages, LanguageCode code) {
    return std::ranges::find(languages, code) != languages.end();
}

std::vector<LanguageCode> GetWishes(const LocalizationSettings& settings) {
    std::vector<LanguageCode> wishes;
    if (World::Exists() && Preferences::HasKey(chosenLanguageKey)) {
        wishes.push_back(LocalizationSettings::GetLanguageEnum(Preferences::GetString(chosenLanguageKey)));
    }
    if (settings.useSystemLanguagePerDefault) {
        wishes.push_back(LocalizationSettings::GetLanguageEnum(icu::Locale::getDefault().getLanguage()));
    }
    wishes.push_back(settings.defaultLangCode);
    return wishes;
}

LanguageCode FindStartLanguage(const State& state) {
    return Language::FindBestMatch(GetWishes(state.settings), state.available);
}

/// "PT_BR" gives "pt-BR".
std::string ToLanguageTag(std::string_view code) {
    const std::vector<std::string> parts = Split(code, '_');
    return ToLower(parts[0]) + (parts.size() > 1 ? "-" + parts[1] : "");
}

void TellScene() {
    if (!World::Exists()) return;
    const std::string name(GetEnumName(CurrentTexts::GetLanguage()));
    WorldService<TextLanguage>().Set(ToLanguageTag(name),
                                     [](const std::string& key) { return QelLocalization::Get(key); });
    BroadcastMessage("ChangedLanguage", name);
}

State& GetState() {
    static State state;
    if (!std::exchange(state.hasBegun, true)) {
        CurrentTexts::SetListener(TellScene);
        CurrentTexts::Load(FindStartLanguage(state));
    }
    return state;
}

}  // namespace

LanguageCode Language::CurrentLanguage() {
    GetState();
    return CurrentTexts::GetLanguage();
}

const std::vector<LanguageCode>& Language::GetLanguages() {
    return GetState().available;
}

std::string Language::GetLanguageName(LanguageCode code) {
    return QelLocalization::Get("!!LANG_NAME_" + std::string(GetEnumName(code)));
}

bool Language::SwitchLanguage(LanguageCode code) {
    if (!Holds(GetLanguages(), code)) return false;
    CurrentTexts::Load(code);
    return true;
}

bool Language::ChooseLanguage(LanguageCode code) {
    if (!SwitchLanguage(code)) return false;
    Preferences::SetString(chosenLanguageKey, GetEnumName(code));
    return true;
}

void Language::ReloadLanguage() {
    SwitchLanguage(CurrentLanguage());
}

const std::string* Language::Find(std::string_view key) {
    GetState();
    return CurrentTexts::Find(key);
}

LanguageCode Language::FindStartLanguage() {
    return ::FindStartLanguage(GetState());
}

LanguageCode Language::FindBestMatch(const std::vector<LanguageCode>& wishes,
                                     const std::vector<LanguageCode>& available) {
    using enum LanguageCode;
    for (const LanguageCode wish : wishes) {
        if (Holds(available, wish)) return wish;
        if (wish == EN && Holds(available, EN_GB)) return EN_GB;
        if (wish == PT && Holds(available, PT_BR)) return PT_BR;
    }
    return available.empty() ? N : available.front();
}
