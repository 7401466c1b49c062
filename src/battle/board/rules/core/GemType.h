#pragma once

#include <array>
#include <bit>
#include <cstdint>

#include "engine/base/EnumNames.h"

/// What a piece is. The values are flags, and level files and the server know them by number.
enum class GemType {
    None = 0,
    Black = 1,
    Red = 2,
    Blue = 4,
    Green = 8,
    Yellow = 16,
    Purple = 32,
    White = 64,
    Power_ClearVertical = 128,
    Power_ClearHorizontal = 256,
    Power_ClearLine = 384,
    Power_ClearArea = 512,
    Power_ClearBlack = 1024,
    Power_ClearRed = 2048,
    Power_ClearBlue = 4096,
    Power_ClearGreen = 8192,
    Power_ClearYellow = 16384,
    Power_ClearPurple = 32768,
    Power_ClearWhite = 65536,
    Obstacle = 131072,
    Loot = 262144,
    Rainbow = 262271,
    Item = 524288,
    Chest = 1048576,
};
ENUM_NAMES(GemType, None, Black, Red, Blue, Green, Yellow, Purple, White, Power_ClearVertical, Power_ClearHorizontal,
           Power_ClearLine, Power_ClearArea, Power_ClearBlack, Power_ClearRed, Power_ClearBlue, Power_ClearGreen,
           Power_ClearYellow, Power_ClearPurple, Power_ClearWhite, Obstacle, Loot, Rainbow, Item, Chest);

/// A mark that a move puts on a gem.
enum class GemModifier : uint8_t {
    None,
    Multiplier,
    Immobile,
    Reinforced,
    RandomColor,
    Directional_Horizontal,
    Directional_Vertical,
    Directional_Cross,
    Directional_X,
    Silenced,
    Injured,
    Blast,
    Charge,
    Strike,
    Block,
    Countdown,
    Trap,
    HealthSteal,
    Heal,
    Submission
};
ENUM_NAMES(GemModifier, None, Multiplier, Immobile, Reinforced, RandomColor, Directional_Horizontal,
           Directional_Vertical, Directional_Cross, Directional_X, Silenced, Injured, Blast, Charge, Strike, Block,
           Countdown, Trap, HealthSteal, Heal, Submission);

/// What a power gem, or several that were matched together, set off.
enum class PowerEffectType {
    None = -1,
    ClearVertical,
    ClearHorizontal,
    ClearArea3x3,
    ClearArea7x7,
    ClearCross,
    ClearCross3x3,
    ClearColor,
    ColorIntoLineClear,
    ColorIntoAreaClear,
    ClearBoard
};
inline constexpr int powerEffectCount = 10;

enum class BlockColorMatchType { MatchAny, MatchAll, ExactMatch };

inline constexpr std::array gemColors = {GemType::Black,  GemType::Red,    GemType::Blue, GemType::Green,
                                         GemType::Yellow, GemType::Purple, GemType::White};

constexpr unsigned GetFlags(GemType type) {
    return static_cast<unsigned>(type);
}

/// Whether `type` is one single flag from `first` to `last`.
constexpr bool IsOneOf(GemType type, GemType first, GemType last) {
    return type >= first && type <= last && (GetFlags(type) & (GetFlags(type) - 1)) == 0;
}
constexpr bool IsColoredGem(GemType type) {
    return IsOneOf(type, GemType::Black, GemType::White);
}
constexpr bool IsPowerGem(GemType type) {
    return IsOneOf(type, GemType::Power_ClearVertical, GemType::Power_ClearWhite);
}
constexpr bool IsLineGem(GemType type) {
    return type == GemType::Power_ClearVertical || type == GemType::Power_ClearHorizontal;
}
constexpr bool IsColorClearGem(GemType type) {
    return IsOneOf(type, GemType::Power_ClearBlack, GemType::Power_ClearWhite);
}
constexpr bool IsItemGem(GemType type) {
    return type == GemType::Item || type == GemType::Chest;
}

constexpr GemType GetColorClearPowerGemType(GemType color) {
    return IsColoredGem(color) ? GemType(GetFlags(color) * GetFlags(GemType::Power_ClearBlack)) : GemType::None;
}
/// The colour that a colour clear removes.
constexpr GemType GetClearedColor(GemType gem) {
    return IsColorClearGem(gem) ? GemType(GetFlags(gem) / GetFlags(GemType::Power_ClearBlack)) : GemType::None;
}

/// The colour test of the whole board. Obstacles match nothing; power gems match each other.
constexpr bool DoBlockColorsMatch(GemType blockColor, GemType tileColor,
                                  BlockColorMatchType matchType = BlockColorMatchType::MatchAny) {
    if (blockColor == GemType::Obstacle || tileColor == GemType::Obstacle) return false;
    if (matchType == BlockColorMatchType::ExactMatch) return blockColor == tileColor;
    const unsigned shared = GetFlags(blockColor) & GetFlags(tileColor);
    if (matchType == BlockColorMatchType::MatchAll ? shared == GetFlags(tileColor) : shared != 0) return true;
    return IsPowerGem(blockColor) && IsPowerGem(tileColor);
}

// A slot is the place of a gem type in flat arrays: one for each flag, then Rainbow, then None.
inline constexpr int rainbowSlot = 21;
inline constexpr int gemSlotCount = 23;

constexpr int GetGemSlot(GemType type) {
    if (type == GemType::Rainbow) return rainbowSlot;
    return std::countr_zero(GetFlags(type) | 1u << (gemSlotCount - 1));
}
constexpr GemType GetGemTypeOfSlot(int slot) {
    if (slot < rainbowSlot) return GemType(1 << slot);
    return slot == rainbowSlot ? GemType::Rainbow : GemType::None;
}
