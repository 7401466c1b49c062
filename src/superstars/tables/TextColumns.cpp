/*
 * Tells an absent column from one that is present without a number, and turns a picture's name
 * into a path.
 */
#include "superstars/tables/TextColumns.h"

#include "core/json/FieldReaders.h"
#include "core/json/FindField.h"

int LoadIntColumn(const JsonObject& row, std::string_view key, int fallback) {
    return QZUtils::FindField(row, key) ? QZUtils::TryLoadNullableInt(row, key).value_or(0) : fallback;
}

std::string PictureIn(std::string_view folder, std::string_view name) {
    // No separator is added, so the folder must end in one: "a/" and "b" give "a/b", while "c/d"
    // stays as it is.
    const bool isBareName = !name.empty() && name.find('/') == std::string_view::npos;
    return std::string(isBareName ? folder : "").append(name);
}
