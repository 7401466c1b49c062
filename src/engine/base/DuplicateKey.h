#pragma once

#include <optional>
#include <string_view>

/// Finds the first key that stands twice in one object of a well-formed JSON text, which may hold comments. The
/// parser would keep the later value without a word. The result points into `json`.
std::optional<std::string_view> FindDuplicateKey(std::string_view json);
