#pragma once

#include <array>
#include <bitset>

#include "battle/board/rules/core/GemType.h"

/// Health, and then the damage that a gem of each class colour deals.
enum class WrestlerStat { None = -1, HP, ATK, PWR, AGI, TEC, RES, CHT, Count };

inline constexpr int wrestlerStatCount = static_cast<int>(WrestlerStat::Count);

/// The colours of ATK to CHT, in that order.
inline constexpr std::array statColors = {GemType::Black, GemType::Red,    GemType::Blue,
                                          GemType::Green, GemType::Yellow, GemType::Purple};

constexpr WrestlerStat GetStatOfGemType(GemType color) {
    return IsOneOf(color, GemType::Black, GemType::Purple) ? WrestlerStat(GetGemSlot(color) + 1) : WrestlerStat::None;
}

/// One value for each stat.
template <class Value>
struct PerStat {
    std::array<Value, wrestlerStatCount> values{};

    Value& operator[](WrestlerStat stat) { return values.at(static_cast<size_t>(stat)); }
    /// What is no stat gives an empty value.
    Value Get(WrestlerStat stat) const {
        const auto index = static_cast<size_t>(stat);
        return index < values.size() ? values[index] : Value{};
    }
};

/// Which slots of a gear tier are filled.
using FilledGearSlots = std::bitset<32>;
