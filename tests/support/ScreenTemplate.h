#pragma once

#include "engine/templates/Templates.h"

/// Gives a test's `SCREEN` line its template as text, in place of a file.
inline void AddScreenTemplate(std::string_view shortName, std::string text) {
    Templates::AddGenerator(fmt::format("screens/{}", shortName), [text] { return JsonDocument::Parse(text); });
}
