#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// Something that the player has done. The point methods of live events, missions and achievements count it.
struct Deed {
    /// "win", "block", "gacha". The methods that count it name it as their `CompletionCondition`.
    std::string_view condition;
    /// What it was done with, such as a piece, an item, a wrestler, or a fact: "difficulty:hard".
    std::vector<std::string> types = {};
    int count = 1;
    /// The length of a match on the board; 0 for everything else.
    int comboLength = 0;
};

// What a level's board has counted, as deeds.

using DeedListener = std::function<void(const Deed&)>;

/// Tells of pieces of one name.
void TellOfPieces(std::string_view name, int count, const DeedListener& tell);
/// Tells of the power of the wrestler with this id. Methods know a power by the id of his first move.
void TellOfPower(std::string_view wrestlerID, int count, const DeedListener& tell);
/// Tells of matches of one length.
void TellOfMatches(int length, int count, const DeedListener& tell);
