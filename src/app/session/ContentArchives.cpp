/*
 * Looks up the text of a table or level in the archives that the start-up has filled in. A table
 * is sought in the user's folder first, then in the variants from last to first, and last in the
 * blueprints; the localization table skips the variants and has an archive of its own.
 */
#include "app/session/ContentArchives.h"

#include <ranges>

#include "engine/base/Log.h"
#include "engine/files/ReadFile.h"
#include "engine/storage/UserFolder.h"
#include "net/transport/PrivateServer.h"

namespace {

/// A developer tries a table out without a server's help by putting it here.
std::optional<std::string> ReadLocalJson(std::string_view fileName) {
    // Local tables count only where a private server exists; otherwise the folder is not even
    // read.
    if (!PrivateServer::Exists()) return std::nullopt;
    std::optional<std::string> text = ReadWholeFile(UserFolder::Locate("Blueprints") / fileName);
    if (text) Log::Info("{} is that of the user's folder", fileName);
    return text;
}

}  // namespace

std::optional<std::string> ContentArchives::ReadTable(std::string_view fileName) const {
    if (std::optional<std::string> local = ReadLocalJson(fileName)) return local;
    const std::string entry = "blueprints/" + std::string(fileName);
    if (fileName == "db_Localization.json") return localization ? localization->Read(entry) : std::nullopt;
    // If variants `a` and `b` both hold the table, `b` is asked first and its table is returned
    // whole, without merging.
    for (const ZipArchive& variant : variants | std::views::reverse) {
        if (variant.Contains(entry)) return variant.Read(entry);
    }
    return blueprints ? blueprints->Read(entry) : std::nullopt;
}

std::string ContentArchives::GetCachedLevelJson(std::string_view entryName) const {
    std::optional<std::string> text = levels ? levels->Read(entryName) : std::nullopt;
    if (!text) Log::Warning("Error deserializing level JSON '{}'", entryName);
    return std::move(text).value_or("");
}
