#pragma once

#include <optional>
#include <string_view>

namespace Analytics {

struct TipDismissal {
    int millisecondsOpen = 0;
    bool wasButtonUsed = false;
};

/// Reports that a popup tip is shown, or with `dismissal`, that it was closed. The first three are from its row.
void TrackTipsPopup(std::string_view tipId, std::string_view code, std::string_view description,
                    std::optional<TipDismissal> dismissal = {});

}  // namespace Analytics
