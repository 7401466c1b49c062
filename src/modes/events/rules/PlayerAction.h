#pragma once

#include <span>
#include <string_view>

/// Something that the player has done, as the point methods of live events see it.
struct PlayerAction {
    /// The `CompletionCondition` of the methods that count it: "win", "block", "gacha".
    std::string_view condition;
    int count = 1;
    /// What it was done with: the piece, the item, or facts such as "difficulty:hard".
    std::span<const std::string_view> types = {};
    /// The length of a match on the board; 0 for everything else.
    int comboLength = 0;
};
