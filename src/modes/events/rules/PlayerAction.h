#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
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

/// Hands over all that a level's board has counted. `pieces` are by name, with "power_used" for the wrestler's power,
/// and `matches` by their length, written out.
void ForEachBoardAction(const std::map<std::string, int>& pieces, const std::map<std::string, int>& matches,
                        const std::function<void(const PlayerAction&)>& use);
