/*
 * Serves tables from a folder: the JSON files pass through unchanged, while the table of texts is
 * packed anew from its XML sheets at each request.
 */
#include "core/tables/ContentFolder.h"

#include <set>

#include "core/json/Json.h"
#include "engine/files/Assets.h"
#include "engine/files/ReadFile.h"

namespace fs = std::filesystem;

ContentFolder ContentFolder::Demo() {
    return ContentFolder(Assets::GetProjectFolder() / "content");
}

std::optional<std::string> ContentFolder::ReadTable(std::string_view fileName) const {
    if (fileName == "db_Localization.json") return PackTexts();
    return ReadWholeFile(root / "blueprints" / fileName);
}

std::string ContentFolder::PackTexts() const {
    // The set sorts the paths, so the rows do not depend on the order in which the directory is
    // walked.
    std::set<fs::path> sheets;
    std::error_code absent;
    // With an error code, a missing "texts" folder yields no files, and the result is an empty
    // array instead of an exception.
    for (const fs::path& file : fs::recursive_directory_iterator(root / "texts", absent)) {
        if (file.extension() == ".xml") sheets.insert(file);
    }

    JsonArray rows;
    for (const fs::path& sheet : sheets) {
        // The sheet "texts/en/Shop.xml" gets the ID "en_Shop".
        const std::string id = sheet.parent_path().filename().string() + "_" + sheet.stem().string();
        rows.push_back(JsonObject{{"ID", id}, {"XMLString", ReadWholeFile(sheet).value()}});
    }
    return WriteJson(rows);
}
