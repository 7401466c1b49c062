#pragma once

#include <string>
#include <vector>

#include "core/json/Json.h"

struct BlockTemplate;
struct TileTemplate;

/// Something about a piece or a tile that a level may set for each of them, such as how many hits it takes.
struct CellDetail {
    struct Choice {
        JsonValue value;
        std::string name;
    };

    std::string name;
    /// Of the cell's keys. The part after a "/" is the key in an object below the first one.
    std::string key;
    std::vector<Choice> choices;
    /// The choice that holds while the level does not say.
    int usualChoice = 0;

    /// Returns the place of the cell's value among the choices.
    int GetChoice(const JsonObject& cellKeys) const;
    void SetChoice(JsonObject& cellKeys, int choice) const;
};

namespace CellDetails {

/// A text with cells between commas, such as "A6,I6", which a missile launcher aims at.
inline constexpr std::string_view targetsKey = "_BlockObstacleMissiles_targetGridCells";

std::vector<CellDetail> List(const BlockTemplate& block);
std::vector<CellDetail> List(const TileTemplate& tile);
/// What a new piece needs to have, so that it works at all.
JsonObject MakeUsualKeys(const BlockTemplate& block);

}  // namespace CellDetails
