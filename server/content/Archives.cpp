#include <fmt/core.h>

#include "core/codecs/ZipArchive.h"
#include "core/tables/ContentFolder.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "net/protocol/StartUpRecords.h"
#include "server/content/Files.h"
#include "server/frame/Handlers.h"
#include "server/frame/ServerConfig.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view variantPrefix = "blueprints_";
constexpr std::string_view languagePrefix = "localization_";
constexpr char textsTable[] = "db_Localization.json";

/// The tables with which the server does not count. It knows no variants: if one changed any other table, a player
/// could see one price and pay another.
constexpr std::string_view tablesOfVariants =
    "Achievements Ads AgeFeatures AnimationEvent BooPhotos CharacterProp Credits EventCarousel FactionWarTrophies "
    "FeatureGates Friends GemModifier Gems Narrative NarrativeScripts Obstacles ODLMisc PopupTips Powers Powerups "
    "Questions RequiredWrestlers SidebarLinks SpawnGems SSPreview Tiles Tips TutorialParams Tutorials VictoryAnim";

bool IsPlainName(std::string_view name) {
    return std::ranges::all_of(
        name, [](unsigned char letter) { return std::isalnum(letter) || letter == '_' || letter == '-'; });
}

/// The folder of content from which the archive is made, or none if there is no such archive.
std::optional<fs::path> FindSource(const fs::path& content, std::string_view archive) {
    if (!IsPlainName(archive) || archive.ends_with('_')) return std::nullopt;
    fs::path source;
    if (archive == "blueprints" || archive == "levels") source = content / archive;
    if (archive.starts_with(variantPrefix)) source = content / "variants" / archive.substr(variantPrefix.size());
    if (archive.starts_with(languagePrefix)) source = content / "texts" / archive.substr(languagePrefix.size());
    std::error_code absent;
    return fs::is_directory(source, absent) ? std::optional(source) : std::nullopt;
}

/// The table of texts with the sheets of one language.
std::string PackTexts(const fs::path& content, std::string_view language) {
    const JsonValue allSheets = ParseJson(ContentFolder(content).ReadTable(textsTable).value()).value();
    JsonArray sheets;
    for (const JsonValue& sheet : allSheets.as_array()) {
        const std::string_view id = sheet.at("ID").as_string();
        if (id.substr(0, id.rfind('_')) == language) sheets.push_back(sheet);
    }
    return WriteJson(sheets);
}

std::map<std::string, std::string> ReadVariant(const fs::path& folder) {
    std::map<std::string, std::string> files = Files::ReadFolder(folder, "blueprints/");
    const std::vector<std::string> allowed = Split(tablesOfVariants, ' ');
    std::erase_if(files, [&](const auto& file) {
        const std::string table = fs::path(file.first).stem();
        if (table.starts_with("db_") && std::ranges::count(allowed, table.substr(3)) > 0) return false;
        Log::Error("The variant {} cannot change {}, because the server counts with that table",
                   folder.filename().string(), table);
        return true;
    });
    return files;
}

std::optional<std::string> PackArchive(Files& files, const std::string& name) {
    const std::string archive = fs::path(name).stem();
    const std::optional<fs::path> source = FindSource(files.contentFolder, archive);
    if (!source || name != archive + ".zip") return std::nullopt;
    if (archive.starts_with(languagePrefix)) {
        const std::string texts = PackTexts(files.contentFolder, source->filename().string());
        return ZipArchive::Pack({{fmt::format("blueprints/{}", textsTable), texts}});
    }
    if (archive.starts_with(variantPrefix)) return ZipArchive::Pack(ReadVariant(*source));
    return ZipArchive::Pack(Files::ReadFolder(*source, archive == "levels" ? "" : "blueprints/"));
}
FILE_FOLDER("archives", PackArchive);

GetArchiveUrlRequest::Reply GetArchiveUrl(Call& call, const GetArchiveUrlRequest& request) {
    if (!FindSource(call.config.contentFolder, request.assetName)) return {};
    return {.url = call.config.GetUrl() + "files/archives/" + request.assetName + ".zip"};
}
HANDLER(GetArchiveUrl);

}  // namespace
