#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

#include "battle/board/rules/core/CellSet.h"

/// The random numbers of one board: the same seed gives the same game on every machine. Only rules draw from it,
/// never pictures.
class BoardRandom {
public:
    explicit BoardRandom(uint64_t seed) : state(seed) {}

    /// From 0 to `count` - 1; 0 when there is nothing to choose from.
    int GetRandomIndex(int count) { return static_cast<int>(uint64_t{Draw()} * static_cast<unsigned>(count) >> 32); }
    bool FlipCoin() { return GetRandomIndex(2) == 0; }
    bool RollPercent(float percent) { return Draw() * 0x1p-32 * 100 < percent; }

    /// The list must not be empty.
    template <class List>
    auto& Pick(List& list) {
        return list[GetRandomIndex(static_cast<int>(std::size(list)))];
    }

    /// `noCell` when the set is empty.
    CellIndex PickCell(CellSet cells) {
        int skipped = GetRandomIndex(cells.GetCount());
        for (const CellIndex cell : cells) {
            if (skipped-- == 0) return cell;
        }
        return noCell;
    }

    template <class List>
    void Shuffle(List& list) {
        for (int left = static_cast<int>(std::size(list)); left > 1; --left) {
            std::swap(list[left - 1], list[GetRandomIndex(left)]);
        }
    }

private:
    // SplitMix64: eight bytes of state, so that a copy of the board stays cheap.
    uint32_t Draw() {
        uint64_t mixed = state += 0x9E3779B97F4A7C15;
        mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
        return static_cast<uint32_t>(mixed >> 32);
    }

    uint64_t state;
};
