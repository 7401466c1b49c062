#pragma once

#include "battle/board/view/BoardGeometry.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"

/// The chequered ground of a board and the frame that follows its outline, around bays and holes too. It is hit
/// wherever a cell is.
class BoardFrame : public Graphic {
public:
    /// One stripe of the frame. The widest is listed first, and each covers the inner part of the one before.
    struct Band {
        float width = 0;
        Color color;
        /// Moves it up, so that it shows on upper edges only.
        float lift = 0;

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;
    void SetGeometry(const BoardGeometry& value);
    bool IsHitAt(Vec2 localPoint) const override { return geometry.FindCell(localPoint) != noCell; }

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    Rect GetSquare(CellIndex cell) const;
    bool IsOpen(CellIndex cell, Int2 side) const;
    Vec2 GetCorner(const Band& band, CellIndex cell, Int2 direction) const;
    void AddCorners(CanvasMesh& mesh, const Band& band, CellIndex cell) const;
    void AddEdges(CanvasMesh& mesh, const Band& band, CellIndex cell) const;

    std::vector<Band> bands;
    std::array<Color, 2> squareColors;
    /// A white disc, for the outer corners.
    SpritePtr disc;

    BoardGeometry geometry;
};
