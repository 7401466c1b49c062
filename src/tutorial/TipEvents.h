#pragma once

#include <optional>
#include <string_view>

namespace Analytics {

/// Reports that a popup tip is shown, or with `millisecondsOpen`, that it was closed. An id that is not in the table of
/// popup tips reports nothing.
void TrackTipsPopup(std::string_view tipId, std::optional<int> millisecondsOpen = {});

}  // namespace Analytics
