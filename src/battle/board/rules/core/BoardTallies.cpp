/*
 * Keeps the counts that goals are measured by. Each destroyed piece goes into the level's tally
 * and the turn's, and `OnBeginTurn` moves the turn's on to the previous turn. Lookups may add up
 * several entries, by gem flags or by a name pattern.
 */
#include "battle/board/rules/core/BoardTallies.h"

#include <utility>

#include "core/util/Wildcard.h"

namespace {

bool IsKnown(ObstacleType type) {
    // As unsigned, a negative value becomes huge, so one comparison guards both ends of the array.
    return static_cast<unsigned>(type) < obstacleTypeCount;
}

std::string_view GetComboName(PowerEffectType effect) {
    switch (effect) {
    case PowerEffectType::ClearArea7x7: return "bomb+bomb";
    case PowerEffectType::ClearCross: return "rocket+rocket";
    case PowerEffectType::ClearCross3x3: return "bomb+rocket";
    case PowerEffectType::ColorIntoLineClear: return "blender+rocket";
    case PowerEffectType::ColorIntoAreaClear: return "blender+bomb";
    case PowerEffectType::ClearBoard: return "blender+blender";
    default: return {};
    }
}

}  // namespace

void BlockTally::Add(GemType gemType, ObstacleType obstacleType, int count) {
    if (gemType == GemType::None) return;
    gems[GetGemSlot(gemType)] += count;
    // An obstacle is counted twice, under its gem slot and under its kind, so it can be asked for
    // either way.
    if (gemType == GemType::Obstacle && IsKnown(obstacleType)) obstacles[static_cast<int>(obstacleType)] += count;
}

int BlockTally::Get(GemType gemType, ObstacleType obstacleType) const {
    if (gemType == GemType::Obstacle && obstacleType != ObstacleType::None) {
        return IsKnown(obstacleType) ? obstacles[static_cast<int>(obstacleType)] : 0;
    }
    // Rainbow gems count for each colour: 5 red and 2 rainbow give 7 for red.
    if (IsColoredGem(gemType)) return GetExactly(gemType) + gems[rainbowSlot];
    int count = 0;
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        if ((GetFlags(GetGemTypeOfSlot(slot)) & GetFlags(gemType)) == GetFlags(gemType)) count += gems[slot];
    }
    return count;
}

void BoardTallies::AddBlockTally(GemType gemType, ObstacleType obstacleType, int count) {
    destroyed.Add(gemType, obstacleType, count);
    destroyedThisTurn.Add(gemType, obstacleType, count);
}

void BoardTallies::AddTileTally(std::string_view tileName) {
    ++destroyedTiles[std::string(tileName)];
}

void BoardTallies::AddPowerCombo(PowerEffectType effect) {
    const std::string_view name = GetComboName(effect);
    // `exchange` sets the mark and returns the old one, so a second combination of the same kind
    // in a turn stops here.
    if (name.empty() || std::exchange(combosThisTurn[static_cast<int>(effect)], true)) return;
    ++powerCombos[std::string(name)];
}

int BoardTallies::GetDestroyedTileCount(std::string_view tileName) const {
    int count = 0;
    for (const auto& [name, destroyedCount] : destroyedTiles) {
        // Sums over all names that fit: with 3 of "ice1" and 2 of "ice2", "ice*" gives 5.
        if (WildcardMatch(name, tileName)) count += destroyedCount;
    }
    return count;
}

int BoardTallies::GetNumDistinctColors() const {
    int count = 0;
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        const GemType type = GetGemTypeOfSlot(slot);
        // The comparison adds 1 or 0. It reads what has spawned, so a colour still counts after
        // its gems are gone.
        count += DoBlockColorsMatch(type, GemType::Rainbow) && spawned.GetExactly(type) > 0;
    }
    return count;
}

void BoardTallies::OnBeginTurn() {
    // Must come before the reset, or the previous turn would be empty.
    destroyedPrevTurn = destroyedThisTurn;
    destroyedThisTurn = {};
    combosThisTurn = {};
}
