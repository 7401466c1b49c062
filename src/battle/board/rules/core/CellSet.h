#pragma once

#include <bit>
#include <concepts>
#include <cstdint>

/// The place of a cell: ten times its row plus its column, whatever the size of the board. Row 0 is the top row.
/// No board is ten wide, so a step to the side never wraps into another row.
using CellIndex = int;

inline constexpr CellIndex noCell = -1;
inline constexpr int minGridSize = 3;
inline constexpr int maxGridSize = 9;
inline constexpr int rowStride = 10;
inline constexpr int cellIndexCount = maxGridSize * rowStride;

/// `noCell` for a place that no board has.
constexpr CellIndex CellAt(int column, int row) {
    if (column < 0 || column >= maxGridSize || row < 0 || row >= maxGridSize) return noCell;
    return row * rowStride + column;
}
constexpr int GetColumn(CellIndex cell) {
    return cell % rowStride;
}
constexpr int GetRow(CellIndex cell) {
    return cell / rowStride;
}
constexpr CellIndex OffsetCell(CellIndex cell, int columns, int rows) {
    return CellAt(GetColumn(cell) + columns, GetRow(cell) + rows);
}
constexpr int GetDistanceSquared(CellIndex a, CellIndex b) {
    const int columns = GetColumn(a) - GetColumn(b);
    const int rows = GetRow(a) - GetRow(b);
    return columns * columns + rows * rows;
}

/// A set of cells as bits. A loop visits them row by row from the top left. What is shifted or spread may reach
/// past the board: intersect it with a set of the board before use.
class CellSet {
    using Bits = unsigned __int128;

public:
    class Iterator {
    public:
        explicit constexpr Iterator(Bits bits) : bits(bits) {}
        constexpr CellIndex operator*() const { return CellSet(bits).GetFirst(); }
        constexpr void operator++() { bits &= bits - 1; }
        bool operator==(const Iterator&) const = default;

    private:
        Bits bits;
    };

    constexpr CellSet() = default;
    /// Empty for `noCell`.
    static constexpr CellSet Of(CellIndex cell) { return CellSet(cell < 0 ? 0 : Bits(1) << cell); }
    /// The part of the rectangle that lies on the largest board.
    static constexpr CellSet OfArea(int column, int row, int width, int height) {
        CellSet area;
        for (int y = row; y < row + height; ++y) {
            for (int x = column; x < column + width; ++x) area |= Of(CellAt(x, y));
        }
        return area;
    }

    constexpr bool IsEmpty() const { return bits == 0; }
    constexpr bool Contains(CellIndex cell) const { return cell >= 0 && (bits >> cell & 1) != 0; }
    constexpr bool Contains(CellSet other) const { return (other.bits & ~bits) == 0; }
    constexpr bool Overlaps(CellSet other) const { return (bits & other.bits) != 0; }
    constexpr int GetCount() const { return std::popcount(GetLow()) + std::popcount(GetHigh()); }
    /// `noCell` when the set is empty.
    constexpr CellIndex GetFirst() const {
        if (GetLow() != 0) return std::countr_zero(GetLow());
        return GetHigh() != 0 ? 64 + std::countr_zero(GetHigh()) : noCell;
    }
    /// `noCell` when the set is empty.
    constexpr CellIndex GetLast() const {
        return GetHigh() != 0 ? 127 - std::countl_zero(GetHigh()) : 63 - std::countl_zero(GetLow());
    }

    constexpr CellSet MovedLeft() const { return CellSet(bits >> 1); }
    constexpr CellSet MovedRight() const { return CellSet(bits << 1); }
    constexpr CellSet MovedUp() const { return CellSet(bits >> rowStride); }
    constexpr CellSet MovedDown() const { return CellSet(bits << rowStride); }
    /// A shape that starts in the top left corner, moved so that it starts at `cell`.
    constexpr CellSet MovedTo(CellIndex cell) const { return CellSet(bits << cell); }
    /// The cells that share an edge with one of these.
    constexpr CellSet GetNeighbors() const { return MovedLeft() | MovedRight() | MovedUp() | MovedDown(); }
    /// These cells and all that touch them, at corners too.
    constexpr CellSet GetSurroundings() const {
        const CellSet wide = *this | MovedLeft() | MovedRight();
        return wide | wide.MovedUp() | wide.MovedDown();
    }
    /// These cells and all of `within` that are joined to them edge to edge.
    constexpr CellSet Flood(CellSet within) const {
        CellSet reached = *this;
        for (CellSet edge = reached; !edge.IsEmpty(); reached |= edge) edge = (edge.GetNeighbors() & within) - reached;
        return reached;
    }

    template <std::predicate<CellIndex> Test>
    constexpr CellSet Where(Test test) const {
        CellSet passed;
        for (const CellIndex cell : *this) {
            if (test(cell)) passed |= Of(cell);
        }
        return passed;
    }

    constexpr CellSet operator|(CellSet other) const { return CellSet(bits | other.bits); }
    constexpr CellSet operator&(CellSet other) const { return CellSet(bits & other.bits); }
    constexpr CellSet operator-(CellSet other) const { return CellSet(bits & ~other.bits); }
    constexpr CellSet& operator|=(CellSet other) { return *this = *this | other; }
    constexpr CellSet& operator&=(CellSet other) { return *this = *this & other; }
    constexpr CellSet& operator-=(CellSet other) { return *this = *this - other; }
    constexpr CellSet& operator^=(CellSet other) { return *this = CellSet(bits ^ other.bits); }
    bool operator==(const CellSet&) const = default;

    constexpr Iterator begin() const { return Iterator(bits); }
    constexpr Iterator end() const { return Iterator(0); }

private:
    explicit constexpr CellSet(Bits bits) : bits(bits) {}
    constexpr uint64_t GetLow() const { return static_cast<uint64_t>(bits); }
    constexpr uint64_t GetHigh() const { return static_cast<uint64_t>(bits >> 64); }

    Bits bits = 0;
};

inline constexpr CellSet firstColumn = CellSet::OfArea(0, 0, 1, maxGridSize);
inline constexpr CellSet firstRow = CellSet::OfArea(0, 0, maxGridSize, 1);
constexpr CellSet GetColumnCells(int column) {
    return firstColumn.MovedTo(column);
}
constexpr CellSet GetRowCells(int row) {
    return firstRow.MovedTo(row * rowStride);
}
