#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Color.h"
#include "engine/base/JsonView.h"

/// The look, written once: the named "colors" and "styles" of all files in assets/theme/.
class Theme {
public:
    /// By its name, or written out as "#rrggbb".
    static std::optional<Color> FindColor(std::string_view name);
    /// Throws for an unknown name.
    static Color GetColor(std::string_view name);
    /// A set of keys for a template's node; absent for an unknown name.
    static JsonView FindStyle(std::string_view name);
};
