/*
 * Gathers the colours and styles of all theme files into two lookup tables. GetFiles reads the
 * files on the first request and keeps the result for the rest of the run, so later changes on
 * disk are not seen; the Theme functions then only look up names.
 */
#include "engine/templates/Theme.h"

#include <map>

#include "engine/base/Log.h"
#include "engine/files/Assets.h"

namespace {

struct ThemeFiles {
    using Section = std::map<std::string_view, JsonView>;

    ThemeFiles() {
        for (const std::string& path : Assets::List("theme", ".json")) {
            const std::optional<JsonDocument> document = Assets::TryReadJson(path);
            if (!document) continue;
            const JsonView file = documents.emplace_back(*document).GetRoot();
            Add(file["colors"], colors, path);
            Add(file["styles"], styles, path);
        }
    }

    static void Add(JsonView entries, Section& section, std::string_view path) {
        for (const auto& [name, value] : entries.GetMembers()) {
            // `emplace` keeps the first entry, so the file listed earlier wins and the later one
            // is only reported.
            if (!section.emplace(name, value).second) Log::Error("{}: the theme has \"{}\" already", path, name);
        }
    }

    // Must live as long as the sections, whose keys and values point into these documents.
    std::vector<JsonDocument> documents;
    Section colors;
    Section styles;
};

const ThemeFiles& GetFiles() {
    static const ThemeFiles files;
    return files;
}

JsonView Find(const ThemeFiles::Section& section, std::string_view name) {
    const auto found = section.find(name);
    return found == section.end() ? JsonView() : found->second;
}

}  // namespace

std::optional<Color> Theme::FindColor(std::string_view name) {
    return Color::FromHex(name.starts_with('#') ? name : Find(GetFiles().colors, name).AsText(""));
}

Color Theme::GetColor(std::string_view name) {
    const std::optional<Color> color = FindColor(name);
    if (!color) Throw("\"{}\" is no colour", name);
    return *color;
}

JsonView Theme::FindStyle(std::string_view name) {
    return Find(GetFiles().styles, name);
}
