#pragma once

#include <functional>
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

// What a level's board has counted, as actions.

using ActionListener = std::function<void(const PlayerAction&)>;

/// Tells of pieces of one name.
void TellOfPieces(std::string_view name, int count, const ActionListener& tell);
/// Tells of the power of the wrestler with this id. Methods know a power by the id of his first move.
void TellOfPower(std::string_view wrestlerID, int count, const ActionListener& tell);
/// Tells of matches of one length.
void TellOfMatches(int length, int count, const ActionListener& tell);
