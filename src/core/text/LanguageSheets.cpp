/*
 * Gathers the texts of one language from several XML sheets into a single map. Language and title
 * form an id, which leads to a row of the table or, when there is none, to a built-in file. What
 * is found is parsed, and its entries are written over those of earlier sheets, so the order of
 * the titles decides which text wins. The settings are read separately from JSON, with a default
 * for each missing value.
 */
#include "core/text/LanguageSheets.h"

#include "core/text/LocalizationData.h"
#include "core/util/XmlBypass.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/files/Assets.h"

namespace {

std::string GetSheetId(LanguageCode language, std::string_view title) {
    return fmt::format("{}_{}", GetEnumName(language), title);
}

std::string GetBuiltInPath(std::string_view sheetId) {
    return fmt::format("languages/{}.xml", sheetId);
}

std::string FetchSheet(std::string_view sheetId) {
    // A row wins even when its XML is empty; the built-in file is not tried then.
    if (const auto* row = LocalizationDataManager::Instance().GetData(sheetId, AllowNull)) return row->xmlString;
    const std::string path = GetBuiltInPath(sheetId);
    return Assets::Find(path) ? Assets::ReadText(path) : std::string();
}

/// Sheets may escape their markup twice, so the entities are decoded once more after the XML reader.
std::string Unescape(std::string text) {
    // The ampersand must come last, so that one call takes off one level only: "&amp;lt;" becomes
    // "&lt;" and not "<".
    constexpr std::pair<std::string_view, std::string_view> entities[] = {
        {"&apos;", "'"}, {"&quot;", "\""}, {"&gt;", ">"}, {"&lt;", "<"}, {"&amp;", "&"}};
    for (const auto& [entity, character] : entities) text = ReplaceAll(std::move(text), entity, character);
    return text;
}

void ReadSheet(const std::string& xml, StringMap<std::string>& texts) {
    // A sheet found in neither place arrives here as an empty text and adds nothing.
    if (xml.empty()) return;
    const pugi::xml_document document = XmlBypass::ParseString(xml);
    for (const pugi::xpath_node& found : document.select_nodes("//entry")) {
        const pugi::xml_node entry = found.node();
        // This only reports the nested tags. The entry is still stored below.
        if (entry.find_child([](pugi::xml_node child) { return child.type() == pugi::node_element; })) {
            Log::Error("The text {} loses its tags; write them as &lt;b&gt;", entry.first_attribute().value());
        }
        // The key is the first attribute, whatever its name.
        texts[entry.first_attribute().value()] = Unescape(std::string(Trim(XmlBypass::GetString(entry))));
    }
}

}  // namespace

LocalizationSettings LocalizationSettings::Load() {
    const JsonDocument document = Assets::ReadJson("languages/LocalizationSettings.json");
    const JsonView json = document.GetRoot();
    LocalizationSettings settings;
    for (const JsonView title : json["sheetTitles"].GetElements()) settings.sheetTitles.emplace_back(title.AsText());
    settings.useSystemLanguagePerDefault = json["useSystemLanguagePerDefault"].AsBool(true);
    settings.defaultLangCode = GetLanguageEnum(json["defaultLangCode"].AsText("EN"));
    return settings;
}

LanguageCode LocalizationSettings::GetLanguageEnum(std::string_view code) {
    // Devices name the two written forms of Norwegian.
    if (code == "nb" || code == "nn") return LanguageCode::NO;
    return ParseEnum<LanguageCode>(ToUpper(code)).value_or(LanguageCode::EN);
}

std::vector<LanguageCode> LanguageSheets::FindAvailableLanguages() {
    std::vector<LanguageCode> languages = GetEnumNames(LanguageCode::N).values;
    std::erase_if(languages,
                  [](LanguageCode code) { return !Assets::Find(GetBuiltInPath(GetSheetId(code, "Startup"))); });
    return languages;
}

StringMap<std::string> LanguageSheets::ReadTexts(LanguageCode language, std::vector<std::string> sheetTitles) {
    for (const LocalizationData* row : LocalizationDataManager::Instance().GetDatabase()) {
        // A title that is already listed keeps its earlier place and is not read a second time.
        const bool isListed = std::ranges::find(sheetTitles, row->sheetTitle) != sheetTitles.end();
        if (row->languageCode == GetEnumName(language) && !isListed) sheetTitles.push_back(row->sheetTitle);
    }

    StringMap<std::string> texts;
    for (const std::string& title : sheetTitles) {
        const std::string sheetId = GetSheetId(language, title);
        // The guard wraps one sheet at a time, fetching included, so a failure leaves the texts of
        // the other sheets in the map.
        Guarded(nullptr, "The sheet " + sheetId, [&] { ReadSheet(FetchSheet(sheetId), texts); });
    }
    return texts;
}
