#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Shows tips that pop up once. The list of those that the player has seen is part of his save.
class PopupTipsController {
public:
    /// On the list once the player's first battle has been launched.
    static constexpr std::string_view FIRST_TIME_TAG = "first";

    static const std::vector<std::string>& ViewedList();
    static bool IsViewed(std::string_view id);
    /// Also saves the profile.
    static void ViewPopupTip(std::string_view id);
    /// All tips come again.
    static void ClearSave();
    /// Queues the first tip of this event, unless the player has seen it. It counts as seen once it is closed.
    static void TipEvent(std::string_view code, int value);
};
