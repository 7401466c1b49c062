#pragma once

#include <string_view>
#include <vector>

#include "battle/board/rules/core/GemType.h"
#include "core/json/Json.h"

class BoardContent;
struct BlockTemplate;
struct TileTemplate;

/// Readers for the keys that several kinds of obstacle have.
namespace ObstacleKeys {

/// Names between commas, as templates and spawners give them. "None" and what names no gem type are left out.
std::vector<GemType> ParseColors(std::string_view names);
/// A level's object with the keys "possibleGemColor0" and so on. What names no gem type stays as `None`.
std::vector<GemType> LoadPossibleGemColors(const JsonObject& keys, std::string_view key);

/// Null when the key is absent. Throws for a name that no template has.
const BlockTemplate* LoadBlockTemplate(const JsonObject& keys, std::string_view key, const BoardContent& content);
const TileTemplate* LoadTileTemplate(const JsonObject& keys, std::string_view key, const BoardContent& content);

}  // namespace ObstacleKeys
