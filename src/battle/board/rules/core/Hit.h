#pragma once

#include "battle/board/rules/core/GemType.h"

class GemMatch;

enum class DestroyType {
    None,
    ColorMatch,
    LineOrAreaClear,
    ColorClear,
    ReachedBottom,
    AdjacentMatch_Orthogonal,
    AdjacentMatch_Diagonal,
    PowerGem,
    Ability,
    BonusStage,
    SpaceRocket,
    Blast
};
ENUM_NAMES(DestroyType, None, ColorMatch, LineOrAreaClear, ColorClear, ReachedBottom, AdjacentMatch_Orthogonal,
           AdjacentMatch_Diagonal, PowerGem, Ability, BonusStage, SpaceRocket, Blast);

/// One blow against a piece or a tile.
struct Hit {
    DestroyType type = DestroyType::None;
    /// The match that deals it, if any.
    GemMatch* match = nullptr;
    /// Of a colour match and its blows against neighbours: the gem that was matched.
    GemType matchGemType = GemType::None;
    /// Gives no points and is not tallied.
    bool silent = false;

    constexpr bool IsAdjacentMatch() const {
        return type == DestroyType::AdjacentMatch_Orthogonal || type == DestroyType::AdjacentMatch_Diagonal;
    }
};

/// Which blows hurt an obstacle or a tile. Templates set these under the same names.
struct Weaknesses {
    bool destroyedByPowerPieces = true;
    bool destroyedByAdjacentMatch_Orthogonal = false;
    bool destroyedByAdjacentMatch_Diagonal = false;
    bool destroyedByAbilities = true;
    bool destroyedBySpaceRocket = true;
    bool destroyWhenAtBottom = false;
    /// When set, only adjacent matches of this colour count.
    GemType adjacentMatchGemType = GemType::None;

    constexpr bool Allow(const Hit& hit) const {
        switch (hit.type) {
        case DestroyType::LineOrAreaClear:
        case DestroyType::ColorClear:
        case DestroyType::PowerGem: return destroyedByPowerPieces;
        case DestroyType::ReachedBottom: return destroyWhenAtBottom;
        case DestroyType::AdjacentMatch_Orthogonal: return destroyedByAdjacentMatch_Orthogonal && HasRightColor(hit);
        case DestroyType::AdjacentMatch_Diagonal: return destroyedByAdjacentMatch_Diagonal && HasRightColor(hit);
        case DestroyType::Ability: return destroyedByAbilities;
        case DestroyType::SpaceRocket: return destroyedBySpaceRocket;
        default: return false;
        }
    }

private:
    constexpr bool HasRightColor(const Hit& hit) const {
        return adjacentMatchGemType == GemType::None || DoBlockColorsMatch(adjacentMatchGemType, hit.matchGemType);
    }
};
