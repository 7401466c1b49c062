#pragma once

#include <array>

#include "battle/board/view/BoardGeometry.h"
#include "engine/canvas/Graphic.h"

/// Lies over a board's pieces: darkens each cell as much as it is told, and draws a line around a set of cells. With
/// nothing to show it switches its object off.
class CellVeil : public Graphic {
public:
    /// By cell: from 0, clear, to 1, all the veil's colour.
    using Darkness = std::array<float, cellIndexCount>;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// The darkness fades in, the line is there at once.
    void Show(const BoardGeometry& newGeometry, const Darkness& darkness, CellSet newOutlined);
    /// At once.
    void Clear();
    /// As it is seen now.
    float GetDarkness(CellIndex cell) const { return shown[cell]; }

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    void AddOutline(CanvasMesh& mesh, float width, Color lineColor) const;

    Color inkColor;
    Color outlineColor;

    BoardGeometry geometry;
    Darkness wanted{};
    Darkness shown{};
    CellSet outlined;
};
