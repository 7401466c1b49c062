/*
 * Fetches the archives that the start-up needs and serves table texts out of them. The Load
 * routines go through Fetch, which asks the server for an address, takes the cached copy if the
 * server answers that it is current, and otherwise has Download get the file and store it. The
 * results land in the shared `archives`, from which the tables are read later. FetchRequired adds
 * a wait for the player where the game cannot do without the archive.
 */
#include <fmt/ranges.h>

#include "app/session/ArchiveCache.h"
#include "app/session/ContentArchives.h"
#include "app/session/SessionManager.h"
#include "core/language/Language.h"
#include "core/text/LanguageSheets.h"
#include "engine/base/Log.h"
#include "net/transport/JVServer.h"
#include "net/transport/WebFileServer.h"
#include "services/analytics/TechnicalEvents.h"
#include "services/segmentation/GameSegmentationManager.h"

namespace {

constexpr int notModified = 304;

std::string GetLocalizationName() {
    return fmt::format("localization_{}", GetEnumName(Language::CurrentLanguage()));
}

}  // namespace

Routine SessionManager::LoadBlueprints() {
    co_await FetchRequired(States::LOAD_BLUEPRINTS_DICT_URL, "blueprints", &archives->blueprints);
}

// Without any archive of texts, the sheets that are built into the program serve.
Routine SessionManager::LoadLocalizations() {
    co_await Fetch(States::LOAD_LOCALIZATIONS_URL, GetLocalizationName(), &archives->localization);
    // Fetch returns with an empty archive only when the server has none, so this is no sign of a
    // failed download.
    if (archives->localization) co_return;

    const LanguageCode defaultLanguage = LocalizationSettings::Load().defaultLangCode;
    if (Language::CurrentLanguage() == defaultLanguage) co_return;
    // The archive's name is built from the current language, so the switch must come before the
    // second Fetch. The game then stays in the default language, even if that archive is missing
    // too.
    Language::SwitchLanguage(defaultLanguage);
    co_await Fetch(States::LOAD_LOCALIZATIONS_URL, GetLocalizationName(), &archives->localization);
}

Routine SessionManager::LoadLevels() {
    co_await FetchRequired(States::LOAD_LEVELS_ZIP_URL, "levels", &archives->levels);
}

Routine SessionManager::LoadVariants() {
    Enter(States::LOAD_VARIANT_DICT_URL);
    Analytics::TrackStartupBPProcessing("pre_retrieve");
    // A copy, so that the loop does not depend on the manager's list while Fetch is suspended.
    const std::vector<std::string> wanted = GameSegmentationManager::Instance().BlueprintVariants;
    std::vector<std::string> loaded;
    for (const std::string& id : wanted) {
        Archive variant;
        co_await Fetch(States::LOAD_VARIANT_DICT_URL, "blueprints_" + id, &variant);
        // A variant that the server lacks is left out. If `a`, `b` and `c` are wanted and `b` is
        // missing, the id becomes "a,c".
        if (!variant) continue;
        // The order of the wanted list is kept, because ReadTable lets the later variant win.
        archives->variants.push_back(std::move(*variant));
        loaded.push_back(id);
    }
    if (!loaded.empty()) blueprintVariantId = fmt::to_string(fmt::join(loaded, ","));
    Enter(States::LOAD_VARIANT_DICT);
    Analytics::TrackStartupBPProcessing("retrieve");
}

Routine SessionManager::FetchRequired(States urlState, std::string assetName, Archive* archive) {
    while (true) {
        co_await Fetch(urlState, assetName, archive);
        if (*archive) co_return;
        // An archive that is missing at the server may be there at the next try, so the player can
        // ask again without a restart.
        co_await WaitForRetry(Failure::Download, "The game cannot start without the archive " + assetName);
    }
}

// The archive stays empty only if the server has none of that name. The state after `urlState` is its download.
// Each try asks for the address anew, because a server that was started again may listen elsewhere.
Routine SessionManager::Fetch(States urlState, std::string assetName, Archive* archive) {
    while (!*archive) {
        Enter(urlState);
        OpOf<GetArchiveUrlRequest> request;
        // Each try assigns its new request to `request`, so after Insist it is the one that was
        // answered.
        co_await Insist([&] { return request = JVServer::GetArchiveUrl(assetName); });
        // A copy that does not open leaves the archive empty, and the reply then decides below
        // whether there is something to download.
        if (request->status == notModified) {
            std::optional<ArchiveCache::Copy> cached = ArchiveCache(assetName).Open();
            if (cached) *archive = std::move(cached->archive);
        }
        if (*archive) co_return;
        if (!request->reply.HasArchive()) {
            Log::Warning("The server has no archive {}", assetName);
            co_return;
        }
        Enter(static_cast<States>(static_cast<int>(urlState) + 1));
        co_await Download(assetName, request->reply.url, archive);
    }
}

// A download that fails leaves the archive empty, and ends when the player asks for another try.
Routine SessionManager::Download(std::string assetName, std::string url, Archive* archive) {
    const ArchiveCache cache(assetName);
    std::optional<ArchiveCache::Copy> cached = cache.Open();
    auto file = std::make_shared<WebFile>(url, cached ? cached->entityTag : "");
    co_await WebFileServer::Get(file);
    // The second try goes without a tag, so it asks for the whole file. Without a cached copy the
    // first try had no tag either and is not repeated.
    if (file->result == WebFile::Result::Failed && cached) {
        // The stored tag may be damaged, and would then spoil every try.
        file = std::make_shared<WebFile>(url);
        co_await WebFileServer::Get(file);
    }
    if (file->result == WebFile::Result::NotModified && cached) {
        *archive = std::move(cached->archive);
        co_return;
    }
    try {
        // A failed transfer is thrown so that it ends in the same handler as bytes that Store
        // rejects.
        if (file->result != WebFile::Result::Done) Throw("{}", file->error);
        *archive = cache.Store(std::move(file->bytes), file->entityTag);
        // Archives that came out of the cache are not counted.
        ++downloadCount;
        co_return;
    } catch (const std::runtime_error& error) {
        file->error = fmt::format("The archive {} did not arrive. {}", assetName, error.what());
    }
    // A handler may not contain co_await, so the message is kept in `file` and the wait comes
    // after the catch block.
    co_await WaitForRetry(Failure::Download, file->error);
}

std::optional<std::string> SessionManager::GetJsonStringFromZip(std::string_view filePath) const {
    const std::vector<std::string> parts = Split(filePath, '/');
    // Only a path of exactly two parts passes: "Blueprints/db_A.json" asks ReadTable for
    // "db_A.json", while a deeper folder is reported and gives nothing.
    if (parts.size() != 2 || parts[0] != "Blueprints") {
        Analytics::ReportStartupTime(fmt::format("JSON ZIP ERROR 2 : {} : Invalid Blueprint Path", filePath));
        return std::nullopt;
    }
    std::optional<std::string> text = archives->ReadTable(parts[1]);
    if (!text) Analytics::ReportStartupTime(fmt::format("JSON ZIP ERROR 1 : blueprints/{}:result: -1", parts[1]));
    return text;
}

std::optional<JsonValue> SessionManager::GetJsonAssetFromZip(std::string_view filePath) const {
    const std::optional<std::string> text = GetJsonStringFromZip(filePath);
    return text ? ParseJson(*text) : std::nullopt;
}
