#pragma once

#include <array>

#include "battle/board/rules/core/BoardRandom.h"

enum class ProtoGemEnum { None, Attack, Heal, Red, Blue, Green, Yellow, Purple };

/// A mock-up of a board, seven by seven, for scenes that only pretend to play. It neither matches nor drops.
class PrototypePuzzleBoard {
public:
    static constexpr int size = 7;
    using Triple = std::array<CellIndex, 3>;

    /// By row, then by column.
    std::array<std::array<ProtoGemEnum, size>, size> gems{};

    /// Three cells in a line around a random one of that type; `None` stands for any. Throws when only corners have it.
    Triple GetFakeMatch(ProtoGemEnum forceGemType, BoardRandom& random) const;
    /// Across, or up and down at the left and right edge.
    static Triple GetNeighborGems(CellIndex cell);
};
