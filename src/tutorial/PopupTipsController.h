#pragma once

#include <string>
#include <vector>

/// Keeps the list of the popup tips that the player has seen, which is part of his save.
class PopupTipsController {
public:
    /// On the list once the player's first battle has been launched.
    static constexpr std::string_view FIRST_TIME_TAG = "first";

    static const std::vector<std::string>& ViewedList();
    static bool IsViewed(std::string_view id);
    /// Also saves the profile.
    static void ViewPopupTip(std::string_view id);
};
