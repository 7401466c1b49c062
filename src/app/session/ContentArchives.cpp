#include "app/session/ContentArchives.h"

#include <ranges>

#include "engine/base/Log.h"

std::optional<std::string> ContentArchives::ReadTable(std::string_view fileName) const {
    const std::string entry = "blueprints/" + std::string(fileName);
    if (fileName == "db_Localization.json") return localization ? localization->Read(entry) : std::nullopt;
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
