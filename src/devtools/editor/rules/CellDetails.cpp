/*
 * Offers, for a piece or a tile, the settings that a level may change on its cell, each as a
 * closed list of JSON values with their labels. `List` picks them by the template's type and keys.
 * A `CellDetail` then finds the cell's present value among its choices, or writes a chosen one
 * back under its key. The cell's keys are the only state, so a value that is in no list reads as
 * the usual choice and stays in the keys until another is set.
 */
#include "devtools/editor/rules/CellDetails.h"

#include <algorithm>

#include "battle/board/rules/level/BlockTemplate.h"
#include "battle/board/rules/level/TileTemplate.h"
#include "core/json/FieldReaders.h"

namespace {

using Choice = CellDetail::Choice;

// The number at place i is `least` + i, so with `least` 1 a usual 3 becomes choice 2. `usual` has
// to lie within the range for that to hold.
CellDetail MakeNumberDetail(std::string name, std::string key, int least, int most, int usual) {
    CellDetail detail{.name = std::move(name), .key = std::move(key), .usualChoice = usual - least};
    for (int number = least; number <= most; ++number) detail.choices.push_back({number, std::to_string(number)});
    return detail;
}

// "any" comes first and is the usual choice, unless `usual` is one of `gemColors`.
CellDetail MakeColorDetail(std::string name, std::string key, GemType usual = GemType::None) {
    CellDetail detail{std::move(name), std::move(key), {{"None", "any"}}};
    for (const GemType color : gemColors) {
        // Taken before the colour is added, so the size is the place that it is about to get.
        if (color == usual) detail.usualChoice = static_cast<int>(detail.choices.size());
        const std::string colorName(GetEnumName(color));
        detail.choices.push_back({JsonValue(colorName), colorName});
    }
    return detail;
}

// "No" comes first, so a flag that the level leaves out reads as "No".
CellDetail MakeFlagDetail(std::string name, std::string key) {
    return {std::move(name), std::move(key), {{false, "No"}, {true, "Yes"}}};
}

// Keys count from 0 and labels from 1: "Colour 1" belongs to the key that ends in 0.
// `MakeUsualKeys` recognises these details by the label's "Colour " with its space.
std::vector<CellDetail> MakeColorDetails(std::string_view key, int count) {
    std::vector<CellDetail> details;
    for (int number = 0; number < count; ++number)
        details.push_back(MakeColorDetail(fmt::format("Colour {}", number + 1), fmt::format("{}{}", key, number)));
    return details;
}

// The highest number on offer for hits and wall groups. A wall's gems go up to three times as
// many, 27.
constexpr int mostHits = 9;

}  // namespace

// A key that is missing, an object that is missing above it and a value that matches no choice all
// give the usual choice. Without a "/", `slash` is `npos` and `slash + 1` wraps to 0, so the whole
// key is looked up.
int CellDetail::GetChoice(const JsonObject& cellKeys) const {
    const size_t slash = key.find('/');
    const JsonObject* keys = slash == key.npos ? &cellKeys : QZUtils::TryLoadDict(cellKeys, key.substr(0, slash));
    const JsonValue* value = keys ? keys->if_contains(key.substr(slash + 1)) : nullptr;
    const auto found =
        std::ranges::find_if(choices, [&](const Choice& choice) { return value && choice.value == *value; });
    return found == choices.end() ? usualChoice : static_cast<int>(found - choices.begin());
}

// `at` throws for a place outside the choices.
void CellDetail::SetChoice(JsonObject& cellKeys, int choice) const {
    const size_t slash = key.find('/');
    if (slash == key.npos) {
        cellKeys[key] = choices.at(choice).value;
        return;
    }
    JsonValue& below = cellKeys[key.substr(0, slash)];
    // `[]` has made a null if the key was missing. An object that is there already is kept, so
    // setting one colour leaves its neighbours in the same object alone.
    if (!below.is_object()) below = JsonObject();
    below.as_object()[key.substr(slash + 1)] = choices.at(choice).value;
}

std::vector<CellDetail> CellDetails::List(const BlockTemplate& block) {
    switch (block.obstacleType) {
    case ObstacleType::SpaceRocket:
        return {MakeColorDetail("Colour", "_rocketColor"),
                {"Flies", "_rocketDirection", {{"Up", "Up"}, {"Right", "Right"}, {"Down", "Down"}, {"Left", "Left"}}}};
    // Angles are matched by their plain value: -90 reads as "Right", but 270 is no choice and
    // falls back to "Up".
    case ObstacleType::RotatorPiece:
        return {MakeColorDetail("Colour", "_BlockObstacleRotatorPiece_adjacentMatchGemType"),
                {"Points",
                 "_BlockObstacleRotatorPiece_rotationAngle",
                 {{0, "Up"}, {-90, "Right"}, {180, "Down"}, {90, "Left"}}}};
    case ObstacleType::SodaBottles: return MakeColorDetails("_BlockObstacleSodaBottles_bottleColor", 4);
    case ObstacleType::Potion: {
        std::vector<CellDetail> details =
            MakeColorDetails("_BlockObstaclePotion_possibleGemColors/possibleGemColor", 2);
        // The label does not begin with "Colour ", so `MakeUsualKeys` leaves this one out.
        details.push_back(MakeColorDetail("First colour", "_BlockObstaclePotion_startingColor"));
        details.push_back(MakeFlagDetail("Love potion", "_BlockObstaclePotion_isLovePotion"));
        return details;
    }
    default: break;
    }
    // The types above have returned, so they get no hits. Easter eggs come through here and can
    // have both hits and colours.
    std::vector<CellDetail> details;
    if (block.blockType == BlockType::Obstacle && QZUtils::LoadInt(block.keys, "pictureHits", 1) > 1)
        details.push_back(MakeNumberDetail("Hits", "_Block_startingCounter", 1, mostHits,
                                           QZUtils::LoadInt(block.keys, "startingCounter", 1)));
    if (block.obstacleType == ObstacleType::EasterEgg) {
        std::ranges::move(MakeColorDetails("_BlockObstacleEasterEgg_possibleGemColors/possibleGemColor", 3),
                          std::back_inserter(details));
    }
    return details;
}

std::vector<CellDetail> CellDetails::List(const TileTemplate& tile) {
    const int most = QZUtils::LoadInt(tile.keys, "maxCounter", 0);
    if (tile.name == "GridCell_Wall") {
        return {MakeNumberDetail("Gems", "_startingCounter", 1, 3 * mostHits, 1),
                MakeColorDetail("Colour", "_WallTile_wallColor", GemType::Red),
                MakeNumberDetail("Falls with", "_WallTile_wallGroup", 0, mostHits, 0),
                MakeFlagDetail("Has the fuse", "_WallTile_showHealthBar")};
    }
    // With a single layer there is nothing to choose. Walls have returned before this, whatever
    // their `maxCounter`.
    if (most <= 1) return {};
    return {MakeNumberDetail("Layers", "_startingCounter", 1, most, 1)};
}

JsonObject CellDetails::MakeUsualKeys(const BlockTemplate& block) {
    constexpr std::array usual{GemType::Red, GemType::Blue, GemType::Yellow, GemType::Purple};
    JsonObject keys;
    int color = 0;
    for (const CellDetail& detail : List(block)) {
        // The space matters: it lets the numbered colours in and keeps out the plain "Colour" of
        // rockets and rotator pieces, which may stay at "any".
        if (!detail.name.starts_with("Colour ")) continue;
        // Four bottles get red, blue, yellow and purple in turn, and a fifth colour would start
        // again at red. The search relies on `MakeColorDetail` using the enum's name as the label;
        // if none matched, `SetChoice` would throw.
        const auto choice =
            std::ranges::find(detail.choices, GetEnumName(usual[color++ % usual.size()]), &Choice::name);
        detail.SetChoice(keys, static_cast<int>(choice - detail.choices.begin()));
    }
    return keys;
}
