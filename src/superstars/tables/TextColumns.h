#pragma once

#include <string>
#include <string_view>

#include "core/json/Json.h"

// These read the columns of the wrestlers' tables, whose values are mostly written as text.

/// An absent column gives `fallback`, and one that holds no number gives 0.
int LoadIntColumn(const JsonObject& row, std::string_view key, int fallback = 0);

/// The path of a picture. A bare name lies in the column's `folder`; a name with a "/" is a path already.
/// An empty name stays empty.
std::string PictureIn(std::string_view folder, std::string_view name);
